import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { nazwaLubEmail } from '@/core/people/people'
import type { KnowledgeEntry } from '@/core/records/office'
import { translateStoredValue } from '@/core/texts/text'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import {
  createKnowledgeEntry,
  knowledgeCategories,
  knowledgeToEdit,
  updateKnowledgeEntry,
} from '@/secretariat/knowledgeEntries'
import { reportFailure } from '@/secretariat/reportFailure'
import { setAiToast } from '@/ui/aiToast'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

interface Props {
  user: OfficePerson
  orgId: string
  /** Missing for a new one. */
  entry?: Stored<KnowledgeEntry>
  onClose: () => void
}

export function KnowledgeForm({ user, orgId, entry, onClose }: Props) {
  const { t } = useText('sek.KnowledgePanel')
  const [opened] = useState(() => knowledgeToEdit(entry))
  const [form, setForm] = useState(opened)
  const change = (changes: Partial<typeof form>) => setForm((old) => ({ ...old, ...changes }))

  async function save() {
    if (!form.question.trim() || !form.answer.trim()) {
      return setAiToast({ type: 'error', message: t('potrzebneSaPytanieIGotowaOdpowiedz') })
    }
    try {
      if (entry) {
        if (!(await updateKnowledgeEntry(db, entry.id, { opened, edited: form }))) return
      } else await createKnowledgeEntry(db, { ...form, orgId, actorEmail: user.email, actorName: nazwaLubEmail(user) })
      onClose()
    } catch (error) {
      reportFailure('[Baza wiedzy]', error, t('nieUdaloSieZapisac'))
    }
  }

  return (
    <Dialog
      title={entry ? t('zmienOdpowiedz') : t('nowaOdpowiedz')}
      onClose={onClose}
      onSubmit={save}
      submitLabel={t('zapisz')}
    >
      <PoleTekstowe
        etykieta={t('oCoPytaKlient')}
        podpowiedz={t('npIleKosztujeWdrozenie')}
        value={form.question}
        onChange={(question) => change({ question })}
      />
      <PoleTekstowe
        etykieta={t('gotowaOdpowiedzTakJakMaPasc')}
        podpowiedz={t('pelneZdaniaGotoweDoPrzeczytaniaBez')}
        wiersze={3}
        value={form.answer}
        onChange={(answer) => change({ answer })}
      />
      <PoleTekstowe
        etykieta={t('kontekstCzegoNieMowicKiedyPrzekazac')}
        podpowiedz={t('npNieObiecujZnizkiNaSkladce')}
        wiersze={2}
        value={form.context}
        onChange={(context) => change({ context })}
      />
      <FormGrid>
        <Field label={t('kategoria')}>
          <Select
            options={knowledgeCategories.map((value) => ({ value: String(value), label: translateStoredValue(value) }))}
            value={form.category}
            onChange={(category) => change({ category })}
          />
        </Field>
        <Field label={t('slowaDoSzukaniaPoPrzecinku')}>
          <TextInput value={form.tags} onChange={(tags) => change({ tags })} />
        </Field>
      </FormGrid>
    </Dialog>
  )
}
