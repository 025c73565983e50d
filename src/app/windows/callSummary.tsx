import { CallSummaryModal } from '@/leads/contact/CallSummaryModal'
import { noteSubject } from '@/leads/keptNotes'
import { closeCallPrompt, handleSaveCallPrompt } from '../handlers/captureHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function CallSummary({ root }: BinderProps) {
  const { user, callLeadInProgress: lead, callPromptMode } = root
  const actions = useActions(root, { handleSaveCallPrompt, closeCallPrompt })
  if (!lead) return null

  return (
    <CallSummaryModal
      key={lead.id}
      leadName={lead.name}
      mode={callPromptMode}
      subject={noteSubject(user.uid, lead.id, callPromptMode)}
      onSave={actions.handleSaveCallPrompt}
      onClose={actions.closeCallPrompt}
    />
  )
}
