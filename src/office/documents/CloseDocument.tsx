import { useState } from 'react'
import { db } from '@/platform/database'
import { closeOfficeDocument } from '@/secretariat/officeDocuments'
import { reportFailure } from '@/secretariat/reportFailure'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'

interface Props {
  documentId: string
  result: 'signed' | 'rejected'
  user: { email: string }
  onClose: () => void
}

/** What the client answered. A refusal says why, for the next offer. */
export function CloseDocument({ documentId, result, user, onClose }: Props) {
  const { t } = useText('sek.DocumentsPanel')
  const [note, setNote] = useState('')
  const isSigned = result === 'signed'

  async function save() {
    try {
      await closeOfficeDocument(db, documentId, result, user.email, note)
      onClose()
    } catch (error) {
      reportFailure('[Podpisy]', error)
    }
  }

  return (
    <Dialog
      size="sm"
      title={isSigned ? t('dokumentPodpisany') : t('klientOdmowil')}
      onClose={onClose}
      onSubmit={save}
      submitLabel={t('zapiszIZamknij')}
    >
      <PoleTekstowe
        etykieta={isSigned ? t('uwagiOpcjonalnie') : t('dlaczegoWymagane')}
        podpowiedz={isSigned ? t('npOdeslalSkanOryginalPoczta') : t('zaDrogoWybralKogosInnegoOdlozyl')}
        wiersze={3}
        value={note}
        onChange={setNote}
      />
    </Dialog>
  )
}
