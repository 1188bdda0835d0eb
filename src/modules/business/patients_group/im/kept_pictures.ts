import { clear, createStore, del, get, set, type UseStore } from 'idb-keyval'

// In browsers, pictures that have not been sent yet: too large for the store that keeps the texts.

let store: UseStore | undefined
/** Some browsers keep nothing: then there is nothing to find either. */
async function use<T>(action: (store: UseStore) => Promise<T>) {
  try {
    return await action((store ??= createStore('unsent-pictures', 'pictures')))
  } catch {
    return undefined
  }
}

export const keepPicture = (id: string, dataUrl: string) => use((store) => set(id, dataUrl, store))
export const keptPicture = (id: string) => use((store) => get<string>(id, store))
export const forgetPicture = (id: string) => use((store) => del(id, store))
export const forgetPictures = () => use((store) => clear(store))
