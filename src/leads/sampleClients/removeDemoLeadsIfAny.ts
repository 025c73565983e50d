import { where } from '@/core/database/documents'
import { leadPath, leadsCollection } from '@/core/database/paths'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { db, readList, runBatch } from '@/platform/database'

interface Deps {
  user: { uid: string }
  setAiToast: SetToast
}

/** The training clients go when the first real one has come. Never fails what it follows. */
export async function removeDemoLeadsIfAny({ user, setAiToast }: Deps): Promise<void> {
  try {
    const samples = await readList(
      db,
      [leadsCollection],
      [where('agentUid', '==', user.uid), where('isDemo', '==', true)],
    )
    if (samples.length === 0) return
    await runBatch(db, (batch) => samples.forEach(({ id }) => batch.delete(leadPath(id))))
    setAiToast({ type: 'success', message: translate('app.demoLeadsRemoved') })
  } catch (error) {
    console.warn('Usuwanie klientów demo nie powiodło się:', errorMessage(error))
  }
}
