// From when until when everything was undone by the last restore of the data folder or of a dump.
import type { Documents } from '../database/contract'

const lastRestorePath = ['restores', 'last']

interface LostTime {
  since: string
  until: string
}

export function noteRestore(documents: Documents, lost: LostTime): Promise<void> {
  return documents.set(lastRestorePath, lost)
}

export async function wasUndone(documents: Documents, moment: string): Promise<boolean> {
  const lost = await documents.find<LostTime>(lastRestorePath)
  return !!lost && lost.since <= moment && moment <= lost.until
}
