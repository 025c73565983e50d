import { newId } from '@/core/database/ids'
import type { Stored } from '@/core/database/documents'
import { leadPath, userPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import type { LeadLabel, SessionUser, UserProfile } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { arrayRemove, arrayUnion, db, updateDocument } from '@/platform/database'
import { useText } from '@/ui/useText'
import { useByValue } from '../state/useByValue'
import { useOnChange } from '../state/useOnChange'
import type { RootState } from '../state/useRootState'
import { useActions } from '../useActions'

const guideLabelId = '__guide_demo__'

interface Deps extends Pick<RootState, 'setPendingUndo' | 'guideDemo'> {
  user: SessionUser
  actingAs: ActingAs | null
  crmUsers: readonly Stored<UserProfile>[]
  leads: readonly Lead[]
  openedLeads: Record<string, Lead>
  setAiToast: SetToast
}

/** A lead wears its adviser's labels, which live on his profile. An assistant gives those of whom she works for. */
export function useLabels(deps: Deps) {
  const { t } = useText()
  const userLabels = useByValue(labelsInUse(deps))
  useOnChange(deps.actingAs?.bossUid, () =>
    deps.setPendingUndo((offered) => (offered?.type === 'label_delete' ? null : offered)),
  )
  const guideLabel = { id: guideLabelId, name: t('sek.App.przyklad'), color: '#7c3aed' }
  return {
    userLabels,
    labelsForUi: deps.guideDemo.label ? [...userLabels, guideLabel] : userLabels,
    ...useActions(deps, { handleSaveLabel, handleDeleteLabel, handleToggleLeadLabel }),
  }
}

function labelsInUse({ user, actingAs, crmUsers }: Deps): LeadLabel[] {
  const holder = actingAs ? crmUsers.find(({ id }) => id === actingAs.bossUid) : user
  return holder?.labels ?? []
}

const holderPath = ({ user, actingAs }: Deps) => userPath(actingAs?.bossUid ?? user.uid)

/** One that was deleted comes back under its id, and so on all leads that had it. */
function handleSaveLabel(
  deps: Deps,
  { id = newId(), name, color }: Omit<LeadLabel, 'id'> & Partial<LeadLabel>,
): Promise<boolean> {
  const label = { id, name: name.trim(), color }
  return reportFailure(deps, updateDocument(db, holderPath(deps), { labels: arrayUnion(label) }))
}

/** The id stays on the leads, where a label that is gone shows nothing. */
function handleDeleteLabel(deps: Deps, labelId: string): Promise<boolean> {
  const doomed = labelsInUse(deps).filter(({ id }) => id === labelId)
  return reportFailure(deps, updateDocument(db, holderPath(deps), { labels: arrayRemove(...doomed) }))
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
