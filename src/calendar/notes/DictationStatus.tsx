/*
 * Shows one line about a running dictation, and renders nothing when there is nothing to tell.
 */
import { classes } from '@/ui/classes'
import { Spinner } from '@/ui/Spinner'
import type { NoteDictation } from '@/ui/dictation/useNoteDictation'
import { useText } from '@/ui/useText'

export function DictationStatus({ voice, className }: { voice: NoteDictation; className?: string }) {
  const { t } = useText('notes')
  // Transcribing comes before recording, and recording before the interim text, which is therefore
  // seen only while neither flag is set.
  const liveText = voice.isRecording ? t('statusRecording') : voice.interimText
  const status = voice.isTranscribing ? t('statusTranscribing') : liveText
  if (!status) return null

  return (
    <p className={classes('flex items-center gap-1.5 text-sm text-muted italic', className)}>
      {voice.isTranscribing && <Spinner size={14} />}
      {status}
    </p>
  )
}
