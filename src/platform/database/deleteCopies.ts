import { errorMessage } from '@/core/texts/userError'
import { resultOf } from './indexedDb'
import { OtherTabs } from './OtherTabs'
import { within } from './pacing'
import { copiesHere, storageNames } from './storageNames'

/** A frozen tab can hold a deletion up; the browser then finishes it later. */
const deletionPatienceMs = 2000

/** Of every account that has used this browser. Others' queues stay. */
export async function deleteCopies(storageName: string, uid: string | undefined, isQueueToo: boolean): Promise<void> {
  try {
    const names = new Set<string>()
    if (uid) {
      const { copy, queue } = storageNames(storageName, uid)
      names.add(copy)
      if (isQueueToo) names.add(queue)
      const tabs = new OtherTabs(queue)
      tabs.tell({ t: 'signedOut' })
      tabs.close()
    }
    for (const copy of await copiesHere(storageName)) names.add(copy)
    await within(deletionPatienceMs, Promise.all([...names].map((name) => resultOf(indexedDB.deleteDatabase(name)))))
  } catch (error) {
    console.warn('Nie udało się wyczyścić pamięci podręcznej bazy:', errorMessage(error))
  }
}
