import { useEffect, useEffectEvent } from 'react'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import type { VoiceRecognition } from '@/ui/dictation/useVoiceRecognition'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'

interface Props {
  /** One with a `subject`. */
  voice: Pick<VoiceRecognition, 'unsentCount' | 'isListening' | 'isTranscribing' | 'sendAgain' | 'dropUnsent'>
  className?: string
}

/** Says that a recording waits for the connection, and has it written out when that returns. */
export function UnsentRecording({ voice, className }: Props) {
  const { t } = useText('leadCard')
  const isOnline = useIsOnline()
  const writeOut = useEffectEvent(() => {
    if (voice.unsentCount > 0 && !voice.isListening && !voice.isTranscribing) void voice.sendAgain()
  })
  useEffect(() => {
    if (isOnline) writeOut()
  }, [isOnline])
  if (voice.unsentCount === 0) return null

  return (
    <Banner
      tone="warning"
      className={className}
      action={
        <div className="flex gap-3">
          <Button
            size="sm"
            variant="danger-quiet"
            disabled={voice.isListening}
            onClick={() => confirm(t('dropRecordingQuestion')) && voice.dropUnsent()}
          >
            {t('dropRecording')}
          </Button>
          <Button size="sm" busy={voice.isTranscribing} disabled={voice.isListening} onClick={voice.sendAgain}>
            {t('writeOutRecording')}
          </Button>
        </div>
      }
    >
      {t('recordingWaits')}
    </Banner>
  )
}
