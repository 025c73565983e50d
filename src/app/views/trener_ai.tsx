import { auth } from '@/platform/accounts'
import { TrenerAI } from '@/trainer/TrenerAI'
import { analyzeTextForCalendar, saveCallSummaryToLead } from '../handlers/captureHandlers'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

/** His card may be the one from which the trainer was opened. */
function returnToLead({ trail, goBack, navigateToLead }: Root, leadId: string) {
  return leadId === trail.at(-2)?.leadId ? goBack() : navigateToLead(leadId)
}

/** `KeptTrainer` draws it, so that it outlives a move to another view. */
export default function Trainer({ root }: BinderProps) {
  const { user, isGhostMode, trenerAiContext, setTrenerAiContext, setTrainerHears, requestConfirm } = root
  const actions = useActions(root, { analyzeTextForCalendar, returnToLead, saveCallSummaryToLead })
  return (
    <TrenerAI
      uid={isGhostMode ? '' : user.uid}
      // Not from the root: there the profile, which everybody writes himself, lies over the account.
      isPresenter={auth.currentUser?.isPresenter === true}
      leadContext={trenerAiContext}
      onClearLeadContext={() => setTrenerAiContext(null)}
      onReturnToLead={actions.returnToLead}
      onHearing={setTrainerHears}
      requestConfirm={requestConfirm}
      onSaveCallSummaryToLead={actions.saveCallSummaryToLead}
      onAnalyzeForCalendar={actions.analyzeTextForCalendar}
    />
  )
}
