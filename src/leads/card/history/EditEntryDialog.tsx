import { useState } from 'react'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'

interface Props {
  content: string
  /** Closes the window once the text is stored. */
  onSave: (content: string) => Promise<void>
  onClose: () => void
}

export function EditEntryDialog({ content, onSave, onClose }: Props) {
  const { t } = useText()
  const [text, setText] = useState(content)

  return (
    <Dialog
      title={t('app.editNoteTitle')}
      dirty={text !== content}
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
