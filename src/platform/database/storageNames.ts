/** What the names of the page's own begin with. */
export const pageStorage = 'kelvo'

/** The two IndexedDB databases of an account. The queue's name is also that of its lock and of its tabs' channel. */
export function storageNames(storageName: string, uid: string): { copy: string; queue: string } {
  return { copy: `${storageName}:copy:${uid}`, queue: `${storageName}:queue:${uid}` }
}

/** Of every account that has used this browser, since a support session leaves one too. */
export async function copiesHere(storageName: string): Promise<string[]> {
  const anyCopy = storageNames(storageName, '').copy
  const databases = (await indexedDB.databases?.()) ?? []
  return databases.flatMap(({ name }) => (name?.startsWith(anyCopy) ? name : []))
}
