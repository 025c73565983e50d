/*
 * Edits a candidate's name, address and phone in a dialog and sends them together with the values
 * it opened with. The form state starts as a copy of those values, and the fields are bound to it
 * by name. Saving closes the dialog on success; otherwise it stays open with the typed text and,
 * as a rule, a sentence on what went wrong.
 */
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Replaced } from '@/core/merging/mergeForm'
import type { Kandydat } from '@/core/records/recruitment'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { sendForm } from '@/ui/saveForm'
import { useText } from '@/ui/useText'
import { noConnection, tekstBleduRekrutacji, wyslijAkcjeRekrutacji } from '../recruitmentCalls'

/** Corrects who a candidate is and how he is reached. */
export function ContactEditor({ candidate, onClose }: { candidate: Stored<Kandydat>; onClose: () => void }) {
  const { t } = useText('sek.PanelRekrutacja')
  // The initializer runs once, so these values stay as they were at opening even if the candidate
  // prop changes meanwhile. They go out as przed, beside the edited form.
  const [opened] = useState(() => {
    const { imie = '', nazwisko = '', email = '', telefon = '' } = candidate
    return { imie, nazwisko, email, telefon }
  })
  const [form, setForm] = useState(opened)
  const [fault, setFault] = useState('')
  const names = { imie: t('imie2'), nazwisko: t('nazwisko2'), email: t('eMail'), telefon: t('telefon2') }
  const field = (name: keyof typeof form, maxLength: number) => ({
    etykieta: names[name],
    value: form[name],
    maxLength,
    // Builds on the previous state and not on the rendered one, so quick changes to two fields do
    // not overwrite each other.
    onChange: (value: string) => setForm((before) => ({ ...before, [name]: value })),
  })

  async function save() {
    setFault('')
    try {
      const request = { akcja: 'dane', kandydatId: candidate.id, ...form, przed: opened }
      type Refused = { pola: (keyof typeof form)[]; zastapi: Replaced[] }
      // The request is a function of pokazane so that sendForm can issue it with differing values;
      // the second function tells it where the answer lists zastapi.
      const result = await sendForm(
        (pokazane) => wyslijAkcjeRekrutacji<Refused>({ ...request, pokazane }),
        ({ j }) => j.zastapi,
      )
      // No result leaves the dialog open without a fault, and the typed text is kept.
      if (!result) return
      if (result.status === 200 && result.j.ok) return onClose()
      // Turns refused field names into their labels, so email and telefon are listed as the user
      // sees them. Without any, the general error text is used instead.
      const wrong = result.j.pola?.map((name) => names[name]).join(', ')
      setFault(wrong ? t('sprawdz', { a: wrong }) : tekstBleduRekrutacji(result, t('nieUdaloSieZapisacDanych')))
    } catch (error) {
      console.warn('[Kandydat] dane:', error)
      // Whatever is thrown on the way is shown as a lost connection; the real error is only in the
      // console.
      setFault(noConnection())
    }
  }

  return (
    <Dialog
      size="sm"
      title={t('poprawDane')}
      onClose={onClose}
      onSubmit={save}
      submitLabel={t('zapisz')}
      needsConnection
    >
      <PoleTekstowe {...field('imie', 60)} tryb="imie" required />
      <PoleTekstowe {...field('nazwisko', 80)} tryb="imie" required />
      <PoleTekstowe {...field('email', 120)} tryb="email" />
      <PoleTekstowe {...field('telefon', 24)} tryb="telefon" />
      {fault && <Banner tone="danger">{fault}</Banner>}
    </Dialog>
  )
}
