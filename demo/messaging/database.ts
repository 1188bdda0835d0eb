/** What the kit keeps on a device between two starts. */
interface Kept {
  /** When it last heard of everything. */
  since: number
  sessions: string[]
}
const STORE = 'kit'

const answerTo = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** Each account has a database of its own. It is closed after each use, so that anybody may delete it. */
async function use<T>(account: string, action: (store: IDBObjectStore) => IDBRequest<T>) {
  const opening = indexedDB.open(`nim-${account}`)
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE)
  const database = await answerTo(opening)
  try {
    return await answerTo(action(database.transaction(STORE, 'readwrite').objectStore(STORE)))
  } finally {
    database.close()
  }
}

/** As the kit does on iPhones, and where a browser has none. */
const hasNone = () => !globalThis.indexedDB || /iPhone|iPad/.test(navigator.userAgent)

export const databaseOf = (account: string, isWanted: boolean) =>
  !isWanted || hasNone()
    ? null
    : {
        read: () => use<Kept | undefined>(account, (store) => store.get(STORE)),
        write: (kept: Kept) => use(account, (store) => store.put(kept, STORE)),
      }
