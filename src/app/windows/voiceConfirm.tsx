import { VoiceConfirmDialog } from '@/voice/commands/VoiceConfirmDialog'
import { cancelVoiceActions, confirmVoiceActions } from '../handlers/voiceHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function VoiceConfirm({ root }: BinderProps) {
  const { pendingVoiceConfirm } = root
  const actions = useActions(root, { confirmVoiceActions, cancelVoiceActions })
  if (!pendingVoiceConfirm) return null

  return (
    <VoiceConfirmDialog
      actions={pendingVoiceConfirm.actions}
      onYes={actions.confirmVoiceActions}
      onNo={actions.cancelVoiceActions}
    />
  )
}
