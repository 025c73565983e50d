/*
 * Switches between two views by whether `email` holds a text: without one it offers the button
 * that generates a draft, with one it shows the result and adds a button for pasting it. The panel
 * keeps no state, so clearing the drafts from within the result brings the offer back.
 */
import { ClipboardPaste, Sparkles } from 'lucide-react'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { EmailDraftResult } from './EmailDraftResult'
import type { EmailDrafting } from './useEmailDrafts'

interface Props {
  email: EmailDrafting
  /**
   * Only blocks the button. The panel never sees the note, so `onGenerate` has to fetch the text
   * itself.
   */
  canGenerate: boolean
  onGenerate: () => unknown
  /**
   * Gets the same text that the result has on show.
   */
  onPaste: (text: string) => void
  setAiToast: SetToast
}

/** The part of the note editor that turns the note's text into an e-mail. */
export function EmailDraftPanel({ email, canGenerate, onGenerate, onPaste, setAiToast }: Props) {
  const { t } = useText('notes')
  const { text, isGenerating } = email

  return (
    <section aria-label={t('mailTitle')} className="border-b px-4 py-3">
      {text ? (
        <EmailDraftResult email={email} setAiToast={setAiToast}>
          <Button icon={ClipboardPaste} onClick={() => onPaste(text)}>
            {t('editorPasteNote')}
          </Button>
        </EmailDraftResult>
      ) : (
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2 narrow:*:grow">
          <p className="flex-1 basis-56 text-sm text-muted">{t('editorConvertEmail')}</p>
          <Button icon={Sparkles} busy={isGenerating} disabled={!canGenerate} onClick={onGenerate}>
            {t('editorCreateVersions')}
          </Button>
        </div>
      )}
    </section>
  )
}
