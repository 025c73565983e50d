/*
 * Turns typed or dictated notes into e-mail drafts, in a dialog that shows the input until
 * email.text is set and the result from then on. Typing replaces source, while dictation merges
 * into it. Generating ends the dictation first and sends the text only afterwards.
 */
import { Mail, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { MicToggle } from '@/ui/dictation/MicToggle'
import { Textarea } from '@/ui/Textarea'
import { useNewest } from '@/ui/useNewest'
import { useNoteDictation } from '@/ui/dictation/useNoteDictation'
import { useText } from '@/ui/useText'
import { DictationStatus } from './DictationStatus'
import { EmailDraftResult } from './EmailDraftResult'
import { isEnoughForEmail } from './emailDrafts'
import { useEmailDrafts } from './useEmailDrafts'

interface Props {
  onClose: () => void
  setAiToast: SetToast
}

export function QuickEmailDraftModal({ onClose, setAiToast }: Props) {
  const { t } = useText()
  const [source, setSource] = useState('')
  // generate sees the source of the render it was made in, and speech may still be merged while it
  // waits for the dictation to end. Reading through this reference picks up those last words.
  const newestSource = useNewest(source)
  const email = useEmailDrafts('window', setAiToast)
  const listeningText = t('notes.mailListeningPlaceholder')
  // The updater form merges into the text as it stands when the speech arrives, so words typed in
  // the meantime are kept.
  const addSpoken = (spoken: string) => setSource((text) => mergeDictatedText(text, spoken))
  const voice = useNoteDictation(addSpoken, setAiToast, listeningText)

  async function generate() {
    // When finish gives false, nothing is sent and the input stays as it is.
    if (await voice.finish()) await email.generate(newestSource.current)
  }

  // Needs five characters after trimming, so " OC/A " with its four leaves the button disabled.
  const generateButton = (
    <Button
      data-zostaw-mikrofon
      size="lg"
      variant="primary"
      icon={Sparkles}
      disabled={!isEnoughForEmail(source)}
      onClick={generate}
    >
      {email.isGenerating ? t('notes.mailGenerating') : t('notes.mailGenerate')}
    </Button>
  )

  // Closing counts as a loss only before there is a result, when text has been entered or the
  // dictation still holds speech. Once drafts exist, the generate button goes too.
  return (
    <Dialog
      ignoresVeil
      icon={Mail}
      title={t('notes.mailTitle')}
      subtitle={t('sek.NotesView.kelvoDarorazorare')}
      dirty={!email.text && (source.trim() !== '' || voice.holdsSpeech)}
      footer={!email.text && generateButton}
      onClose={onClose}
    >
      {email.text ? (
        <EmailDraftResult email={email} setAiToast={setAiToast} />
      ) : (
        <Field label={t('notes.mailInputLabel')}>
          <Textarea
            autoGrow
            rows={6}
            value={source}
            onChange={setSource}
            placeholder={voice.isListening ? listeningText : t('notes.mailInputPlaceholder')}
            className={classes(voice.isListening && 'border-danger outline-danger')}
            end={
              <MicToggle
                voice={voice}
                size="sm"
                label={t('app.tooltipDictateVoice')}
                listeningLabel={t('app.tooltipDictateStop')}
              />
            }
          />
          <DictationStatus voice={voice} />
        </Field>
      )}
    </Dialog>
  )
}
