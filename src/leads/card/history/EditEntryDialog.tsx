import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'

interface Props {
  /** The client's id, then the entry's. */
  entryName: string
  content: string
  /** Closes the window once the text is stored. */
  onSave: (content: string) => Promise<void>
  onClose: () => void
}

export function EditEntryDialog({ entryName, content, onSave, onClose }: Props) {
  const { t } = useText()
  const [text, setText, draft] = useDraft('correction', entryName, () => content)

  return (
    <Dialog
      title={t('app.editNoteTitle')}
      draft={draft}
      needsConnection
      submitLabel={t('sek.App.zapisz')}
      submitDisabled={!text.trim()}
      onSubmit={() => (text === content ? onClose() : onSave(text))}
      onClose={onClose}
    >
      <PoleTekstowe
        podpowiedz={t('leadCard.entryText')}
        wiersze={5}
        max={Math.max(5000, content.length)}
        value={text}
        onChange={setText}
      />
    </Dialog>
  )
}
