import { QuickCaptureModal } from '@/voice/commands/QuickCaptureModal'
import { runVoiceCommand } from '../handlers/voiceHandlers'
import type { BinderProps } from '../root'
import { useStartedFor } from '../state/useStartedFor'
import { useActions } from '../useActions'

export default function QuickCapture({ root }: BinderProps) {
  const { isAiProcessing, setIsQuickCaptureOpen } = root
  const actions = useActions(useStartedFor(root), { runVoiceCommand })
  return (
    <QuickCaptureModal
      isAiProcessing={isAiProcessing}
      onCommand={actions.runVoiceCommand}
      onClose={() => setIsQuickCaptureOpen(false)}
    />
  )
}
