/** The two IndexedDB databases of an account. The queue's name is also that of its lock and of its tabs' channel. */
export function storageNames(storageName: string, uid: string): { copy: string; queue: string } {
  return { copy: `${storageName}:copy:${uid}`, queue: `${storageName}:queue:${uid}` }
}
