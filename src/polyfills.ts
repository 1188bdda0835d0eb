// What web views of up to seven years ago lack and this app or its libraries use.
function add<T extends object>(prototype: T, name: string, value: unknown) {
  if (!(name in prototype))
    Object.defineProperty(prototype, name, { value, configurable: true, writable: true })
}

function at<T>(this: ArrayLike<T>, index: number): T | undefined {
  const place = Math.trunc(index) || 0
  return this[place < 0 ? place + this.length : place]
}
add(Array.prototype, 'at', at)
add(String.prototype, 'at', at)
add(String.prototype, 'replaceAll', function (this: string, text: string, by: string | (() => string)) {
  return this.split(text).join(typeof by === 'function' ? by() : by)
})
add(Object, 'hasOwn', (record: object, name: PropertyKey) =>
  Object.prototype.hasOwnProperty.call(record, name),
)
