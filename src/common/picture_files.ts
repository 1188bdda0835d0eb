let input: HTMLInputElement | undefined

/**
 * Lets a browser's user choose pictures, or take one where the device has a camera. Phones turn photos that are in
 * none of the accepted formats into one that is.
 */
export function pickFiles(isSeveral: boolean, accept: string, onFiles: (files: File[]) => void) {
  input?.remove()
  const own = (input = document.createElement('input'))
  Object.assign(own, { type: 'file', accept, multiple: isSeveral, hidden: true })
  own.onchange = () => {
    own.remove()
    onFiles([...(own.files ?? [])])
  }
  // Some browsers answer only for a field that is on the page.
  document.body.append(own)
  own.click()
}

/** The picture as a data URL, no larger than given; lying or standing makes no difference. */
export async function shrink(file: Blob, width: number, height: number): Promise<string> {
  const address = URL.createObjectURL(file)
  try {
    const image = await load(address)
    const [short, long] = [image.naturalWidth, image.naturalHeight].sort((a, b) => a - b)
    const [mostShort, mostLong] = [width, height].sort((a, b) => a - b)
    const scale = Math.min(1, mostShort / short, mostLong / long)
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(image.naturalWidth * scale)
    canvas.height = Math.round(image.naturalHeight * scale)
    const context = canvas.getContext('2d')!
    // What is transparent would turn black.
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(image, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/jpeg', 0.8)
  } finally {
    URL.revokeObjectURL(address)
  }
}

const load = (address: string) =>
  new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = reject
    image.src = address
  })
