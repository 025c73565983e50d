import { ScanLine } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import type { SetToast } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { MicToggle } from '@/ui/dictation/MicToggle'
import { useBusy } from '@/ui/useBusy'
import { useFilePicker } from '@/ui/useFilePicker'
import { useText } from '@/ui/useText'
import { useVoiceRecognition } from '@/ui/dictation/useVoiceRecognition'
import { addLeadAnchors } from '../guideAnchors'
import { ensureCameraForCardScan } from './scanCard'

export interface AutofillActions {
  /** Gives the reason when nothing of it has reached the form. */
  onVoiceAutofill: (description: string) => Promise<string>
  onCardScan: (photo: File) => Promise<void>
  setAiToast: SetToast
}

/** The two ways to fill the form without typing: describe the client aloud, or photograph his business card. */
export function AutofillPanel({ onVoiceAutofill, onCardScan, setAiToast }: AutofillActions) {
  const { t } = useText()
  const [isAnalysing, analyse] = useBusy()
  const [isScanning, scan] = useBusy()
  const [unused, setUnused] = useState({ reason: '', words: '' })
  const said = useRef('')
  /** A recogniser may be stopped in the middle of a sentence and never finish it. */
  const unfinished = useRef('')

  const voice = useVoiceRecognition({
    onStart() {
      said.current = ''
      unfinished.current = ''
      setUnused({ reason: '', words: '' })
      setAiToast(t('app.toastDictateClient'))
    },
    onText(text) {
      said.current = mergeDictatedText(said.current, text)
      unfinished.current = ''
    },
    onStop(lastWords) {
      setAiToast(t('app.toastAiAnalyzing'))
      void analyse(() => lastWords.then(fill))
    },
  })

  async function fill() {
    const words = mergeDictatedText(said.current, unfinished.current)
    // He has been told that it waits for the connection.
    if (!words && voice.hasUnsent()) return
    setUnused({ reason: await onVoiceAutofill(words), words })
  }

  const { isListening, interimText } = voice

  useEffect(() => {
    if (interimText) unfinished.current = interimText
  }, [interimText])

  const { fileInput, openPicker } = useFilePicker({
    sends: true,
    accept: 'image/*',
    capture: 'environment',
    onFiles: ([photo]) => scan(() => onCardScan(photo)),
  })

  async function photographCard() {
    if (await ensureCameraForCardScan()) openPicker()
  }

  return (
    <>
      <div
        className={classes(
          'flex items-center gap-3 rounded-lg p-3 transition-colors',
          isListening ? 'bg-danger-soft' : 'bg-accent-soft',
        )}
      >
        <MicToggle
          id={addLeadAnchors.microphone}
          voice={voice}
          variant={isListening ? 'ghost' : 'primary'}
          label={t('sek.AddLeadView.rozpocznijDyktowanie')}
          listeningLabel={t('sek.AddLeadView.zatrzymaj')}
          busy={isAnalysing}
          disabled={isScanning}
          className="size-11 rounded-full"
        />
        <div className="min-w-0 flex-1">
          <p aria-live="polite" className="font-semibold">
            {isListening ? t('addLead.voiceRecording') : t('addLead.voiceTitle')}
          </p>
          <p className="text-sm text-muted">
            {isListening ? t('addLead.voiceStopHint') : `${t('addLead.voiceHint')} ${t('addLead.cardHint')}`}
          </p>
          {interimText && <p className="text-sm italic">{interimText}</p>}
        </div>
        <IconButton
          id={addLeadAnchors.businessCard}
          variant="secondary"
          icon={ScanLine}
          label={t('addLead.cardScan')}
          busy={isScanning}
          disabled={isListening}
          className="size-11 rounded-full"
          onClick={() => void photographCard()}
        />
        {fileInput}
      </div>
      {unused.reason && (
        <Banner tone="warning" onClose={() => setUnused({ reason: '', words: '' })}>
          {unused.reason}
          <q className="mt-1 block italic select-all">{unused.words}</q>
        </Banner>
      )}
    </>
  )
}
