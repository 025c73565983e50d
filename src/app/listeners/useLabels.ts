import { newId } from '@/core/database/ids'
import { leadPath, userPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { LeadLabel, SessionUser } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { arrayRemove, arrayUnion, db, updateDocument } from '@/platform/database'
import { useText } from '@/ui/useText'
import { useByValue } from '../state/useByValue'
import type { RootState } from '../state/useRootState'
import { useActions } from '../useActions'

const guideLabelId = '__guide_demo__'

interface Deps extends Pick<RootState, 'setLabelFilter' | 'guideDemo'> {
  user: SessionUser
  leads: readonly Lead[]
  openedLeads: Record<string, Lead>
  setAiToast: SetToast
}

/** The person's own labels for leads. They live on his profile. */
export function useLabels(deps: Deps) {
  const { t } = useText()
  const userLabels = useByValue(deps.user.labels ?? [])
  const guideLabel = { id: guideLabelId, name: t('sek.App.przyklad'), color: '#7c3aed' }
  return {
    userLabels,
    labelsForUi: deps.guideDemo.label ? [...userLabels, guideLabel] : userLabels,
    ...useActions(deps, { handleSaveLabel, handleDeleteLabel, handleToggleLeadLabel }),
  }
}

/** One that was deleted comes back under its id, and so on all leads that had it. */
function handleSaveLabel(
  deps: Deps,
  { id = newId(), name, color }: Omit<LeadLabel, 'id'> & Partial<LeadLabel>,
): Promise<boolean> {
  const label = { id, name: name.trim(), color }
  return reportFailure(deps, updateDocument(db, userPath(deps.user.uid), { labels: arrayUnion(label) }))
}

/** The id stays on the leads, where a label that is gone shows nothing. */
function handleDeleteLabel(deps: Deps, labelId: string): Promise<boolean> {
  const doomed = deps.user.labels?.filter(({ id }) => id === labelId) ?? []
  deps.setLabelFilter((ids) => ids.filter((id) => id !== labelId))
  return reportFailure(deps, updateDocument(db, userPath(deps.user.uid), { labels: arrayRemove(...doomed) }))
}

async function handleToggleLeadLabel(deps: Deps, leadId: string, labelId: string): Promise<void> {
  const lead = deps.openedLeads[leadId] ?? deps.leads.find(({ id }) => id === leadId)
  if (!lead || labelId === guideLabelId) return
  const toggle = lead.labelIds?.includes(labelId) ? arrayRemove : arrayUnion
  await reportFailure(deps, updateDocument(db, leadPath(leadId), { labelIds: toggle(labelId) }))
}

/** Whether it was written. */
function reportFailure({ setAiToast }: Deps, write: Promise<void>): Promise<boolean> {
  return write.then(
    () => true,
    (error: unknown) => {
      setAiToast({ type: 'error', message: translate('sek.App.bladZapisuZ', { blad: errorMessage(error) }) })
      return false
    },
  )
}
