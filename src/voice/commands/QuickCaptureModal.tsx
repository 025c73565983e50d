import { Mic, Sparkles, X } from 'lucide-react'
import { translate } from '@/core/texts/text'
import { shortestUtterance } from '@/core/ai/voiceCommands'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dialog } from '@/ui/Dialog'
import { IconButton } from '@/ui/IconButton'
import { isSendKey } from '@/ui/longText'
import { MicToggle } from '@/ui/dictation/MicToggle'
import { Textarea } from '@/ui/Textarea'
import { useBusy } from '@/ui/useBusy'
import { useDictatedText } from '@/ui/dictation/useDictatedText'
import { useText } from '@/ui/useText'
import type { VoiceRecognition } from '@/ui/dictation/useVoiceRecognition'

interface Props {
  isAiProcessing: boolean
  /** Closes the window once the command is done. Until then the text stays in it. */
  onCommand: (utterance: string) => Promise<void>
  onClose: () => void
}

/** Collects one free command, spoken or typed. */
export function QuickCaptureModal({ isAiProcessing, onCommand, onClose }: Props) {
  const { t } = useText('quickCapture')
  const said = useDictatedText({
    listeningText: translate('app.toastRecordingStart'),
  })
  const { text, type, voice, finish } = said
  const [isSending, run] = useBusy()
  const isBusy = isSending || isAiProcessing
  const hasWords = text.length >= shortestUtterance || voice.isListening || voice.isTranscribing

  function execute() {
    if (!hasWords || isBusy) return
    void run(async () => {
      const whole = await finish()
      if (whole) await onCommand(whole.text)
    })
  }

  return (
    <Dialog
      ignoresVeil
      crossDiscards
      draft={said}
      icon={Mic}
      title={t('centerTitle')}
      subtitle={voice.isListening ? t('listening') : t('subtitle')}
      onClose={isBusy ? undefined : onClose}
      footer={
        <Button
          data-zostaw-mikrofon
          variant="primary"
          size="lg"
          icon={Sparkles}
          busy={isBusy}
          disabled={!hasWords}
          onClick={execute}
        >
          {isBusy ? t('processing') : t('execute')}
        </Button>
      }
    >
      <BigMicrophone voice={voice} disabled={isBusy} />
      {/* The text grows into the room of the hints, so that the microphone stays under the finger. */}
      <div className="grid grid-cols-1 items-start *:col-start-1 *:row-start-1">
        <div>
          <Textarea
            autoGrow
            aria-label={t('centerTitle')}
            placeholder={t('textPlaceholder')}
            readOnly={isBusy}
            value={text}
            onChange={type}
            onKeyDown={(event) => isSendKey(event) && execute()}
            end={
              text && <IconButton size="sm" label={t('clear')} icon={X} disabled={isBusy} onClick={() => type('')} />
            }
          />
          {voice.interimText && <p className="mt-1 text-sm text-muted italic">{voice.interimText}</p>}
        </div>
        <Hints isShown={!text && !voice.isListening} />
      </div>
    </Dialog>
  )
}

function BigMicrophone({ voice, disabled }: { voice: VoiceRecognition; disabled: boolean }) {
  const { t } = useText()
  const pressToBegin = voice.sendsAgain ? t('sek.MicButton.wyslijPonownie') : t('quickCapture.clickToSpeak')

  return (
    <div className="flex flex-col items-center gap-3 pt-1">
      <div className="relative flex">
        {voice.isListening && <span className="absolute -inset-2 animate-pulse rounded-full bg-danger-soft" />}
        <MicToggle voice={voice} variant="primary" disabled={disabled} className="size-24! rounded-full *:size-9!" />
      </div>
      <p className="caption">{voice.isListening ? t('quickCapture.clickToStop') : pressToBegin}</p>
    </div>
  )
}

function Hints({ isShown }: { isShown: boolean }) {
  const { t } = useText('quickCapture')

  return (
    <div className={classes('pointer-events-none pt-26', !isShown && 'invisible')}>
      <p className="caption mb-2">{t('hintsLabel')}</p>
      <ul className="grid grid-cols-2 gap-2">
        {t('hints')
          .split('\n')
          .map((hint) => (
            <li key={hint} className="rounded-md bg-fill px-3 py-2 text-sm text-soft">
              {hint}
            </li>
          ))}
      </ul>
    </div>
  )
}
