/*
 * A sample meeting form that shows the kit's form controls side by side, with working values. One
 * state object holds all the fields; each control reads its own and reports a new value, which is
 * merged back in. Nothing is stored or sent.
 */
import { useState } from 'react'
import { Checkbox } from '@/ui/Checkbox'
import { Combobox } from '@/ui/Combobox'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { RadioGroup } from '@/ui/RadioGroup'
import { Select } from '@/ui/Select'
import { Switch } from '@/ui/Switch'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { clients, optionsOf } from './samples'

/**
 * The id is the value that the form keeps, while the name and phone are only for display.
 */
const clientOptions = clients.map(({ id, name, phone }) => ({ value: id, label: name, hint: phone }))
/**
 * The first kind and the first place are also the starting values below, so changing the order
 * changes what is chosen at the start.
 */
const kinds = optionsOf('Spotkanie u klienta', 'Spotkanie online', 'Telefon', 'Email/Oferta')
const places = optionsOf('U klienta', 'W biurze', 'Online')

export function MeetingFields() {
  // The phone starts with six digits, so its error is visible from the beginning. The premium is
  // kept as typed text with a decimal comma, and the start is a local time without a zone.
  const [meeting, setMeeting] = useState({
    client: clients[0].id,
    kind: kinds[0].value,
    start: '2026-09-17T16:15',
    phone: '604 771',
    premium: '350,00',
    place: places[0].value,
    note: '',
    shared: true,
    remind: true,
  })
  // Takes only the fields that change and keeps the others. It builds on the `meeting` of the
  // current render, so two calls within one event would lose the first change; here each handler
  // makes a single call.
  const change = (fields: Partial<typeof meeting>) => setMeeting({ ...meeting, ...fields })

  // The phone's check counts digits only, so "604 771 123" passes with nine, while a country code
  // in front makes it too long. When the number is right the expression gives `false`, not a
  // message.
  return (
    <FormGrid>
      <Field label="Klient" full>
        <Combobox options={clientOptions} value={meeting.client} onChange={(client) => change({ client })} />
      </Field>
      <Field label="Rodzaj">
        <Select options={kinds} value={meeting.kind} onChange={(kind) => change({ kind })} />
      </Field>
      <Field label="Termin">
        <DateInput withTime value={meeting.start} onChange={(start) => change({ start })} />
      </Field>
      <Field
        label="Telefon"
        required
        error={meeting.phone.replace(/\D/g, '').length !== 9 && 'Numer musi mieć 9 cyfr.'}
      >
        <TextInput type="tel" className="num" value={meeting.phone} onChange={(phone) => change({ phone })} />
      </Field>
      <Field label="Składka miesięczna" hint="Do prognozy lejka liczymy 12 składek.">
        <TextInput unit="PLN" className="num" value={meeting.premium} onChange={(premium) => change({ premium })} />
      </Field>
      <Field label="Miejsce" full>
        <RadioGroup options={places} value={meeting.place} onChange={(place) => change({ place })} />
      </Field>
      <Field label="Notatka" full>
        <Textarea autoGrow placeholder="Napisz notatkę..." value={meeting.note} onChange={(note) => change({ note })} />
      </Field>
      <Checkbox label="Pokaż w kalendarzu zespołu" checked={meeting.shared} onChange={(shared) => change({ shared })} />
      <Switch label="Przypomnij 15 min przed" checked={meeting.remind} onChange={(remind) => change({ remind })} />
    </FormGrid>
  )
}
