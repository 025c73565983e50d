/*
 * Edits a text in a local draft that starts from the stored one, by typing or dictation, and hands
 * it over only when the button is pressed.
 */
import { appendDictation } from '@/core/ai/dictatedText'
import { Button } from '@/ui/Button'
import { DictationField } from '@/ui/dictation/DictationField'
import { Textarea } from '@/ui/Textarea'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'

interface Props {
  label: string
  /** As it is stored. */
  text: string
  /**
   * Gets the draft untrimmed and possibly empty. The caller has to close the editor itself.
   */
  onSave: (text: string) => void
}

/** Changes a text of the board in its place. */
export function TextEditor({ label, text, onSave }: Props) {
  const { t } = useText('common')
  const [edited, setEdited] = useDraft(null, '', text)
  return (
    <>
      <DictationField onTekst={(spoken) => setEdited((typed) => appendDictation(typed, spoken))}>
        <Textarea autoFocus autoGrow aria-label={label} value={edited} onChange={setEdited} />
      </DictationField>
      <Button variant="primary" className="self-end" onClick={() => onSave(edited)}>
        {t('save')}
      </Button>
    </>
  )
}
