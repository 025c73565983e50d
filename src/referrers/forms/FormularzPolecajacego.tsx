import { useState } from 'react'
import { referrersCollection } from '@/core/database/paths'
import type { Replaced } from '@/core/merging/mergeForm'
import { domyslneWynagrodzenie, limityPol, walidujOsobe, walidujPolecajacego } from '@/core/referrers/referrers'
import type { WynagrodzeniePolecajacego } from '@/core/records/referrer'
import { db, readDocument } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { sendForm } from '@/ui/saveForm'
import { Select } from '@/ui/Select'
import { useDraft } from '@/ui/useDraft'
import { wywolajPolecajacyMenadzer } from '../callServer'
import type { Polecajacy } from '../figures/referralStatistics'
import { trybyDyktowaniaPol, useEtykietyPolecajacych } from '../useEtykietyPolecajacych'
import { type BledyPol, errorTexts, refusalOf } from './formErrors'
import { PolaWynagrodzenia } from './PolaWynagrodzenia'

/** An agent to whom a manager can give a new referrer. */
export interface Opiekun {
  uid: string
  nazwa: string
}

interface Props {
  /** The referrer to edit; without one, a new one is added. */
  istniejacy?: Polecajacy
  opiekunowie?: readonly Opiekun[]
  zamknij: () => void
  poZapisie: (answer: { id?: string }) => void
}

const spokenFields: PoleMikrofonu[] = [
  { klucz: 'imie', opis: 'imię', typ: 'imie' },
  { klucz: 'nazwisko', opis: 'nazwisko', typ: 'imie' },
  { klucz: 'telefon', opis: 'telefon', typ: 'telefon' },
  { klucz: 'email', opis: 'e-mail', typ: 'email' },
  { klucz: 'firma', opis: 'firma', typ: 'imie' },
  { klucz: 'nip', opis: 'NIP', typ: 'nip' },
]

const samplePhone = '601 234 567'

const personOf = (referrer?: Polecajacy) => ({
  imie: referrer?.imie ?? '',
  nazwisko: referrer?.nazwisko ?? '',
  telefon: referrer?.telefon ?? '',
  email: referrer?.email ?? '',
  firma: referrer?.firma ?? '',
  nip: referrer?.nip ?? '',
})

type Person = ReturnType<typeof personOf>

interface Form {
  person: Person
  terms: WynagrodzeniePolecajacego
  /** Empty for whoever adds him. */
  agentUid: string
}

interface Answer {
  id?: string
  zastapi?: Replaced[]
  /** Another window has stored somebody else from this form. */
  zapisanoInnego?: boolean
}

export function FormularzPolecajacego({ istniejacy, opiekunowie = [], zamknij, poZapisie }: Props) {
  const { T } = useEtykietyPolecajacych()
  const opened = (): Form => ({ person: personOf(istniejacy), terms: domyslneWynagrodzenie, agentUid: '' })
  const [form, setForm, draft] = useDraft(istniejacy ? null : 'referrer', istniejacy?.id ?? '', opened, {
    findStored: (id) => readDocument(db, [referrersCollection, id]),
  })
  const { person, terms, agentUid } = form
  const change = (changes: Partial<Form>) => setForm((all) => ({ ...all, ...changes }))
  const changePerson = (changes: Partial<Person>) =>
    setForm((all) => ({ ...all, person: { ...all.person, ...changes } }))
  const [errors, setErrors] = useState<BledyPol>({})
  const [failure, setFailure] = useState('')

  async function save() {
    setFailure('')
    const flags = istniejacy ? walidujOsobe(person) : walidujPolecajacego({ ...person, wynagrodzenie: terms })
    setErrors(errorTexts(flags, T))
    if (Object.keys(flags).length > 0) return
    try {
      const request = istniejacy
        ? { akcja: 'edytuj', polecajacyId: istniejacy.id, ...person, przed: draft.opened.person }
        : { akcja: 'dodaj', id: draft.id, ...person, wynagrodzenie: terms, ...(agentUid && { agentUid }) }
      const answer = await sendForm(
        (pokazane) => wywolajPolecajacyMenadzer<Answer>({ ...request, pokazane }),
        ({ zastapi }) => zastapi,
      )
      if (answer?.zapisanoInnego) draft.goOnApart()
      else if (answer) poZapisie(answer)
    } catch (error) {
      const { message, pola } = refusalOf(error)
      setErrors(pola ?? {})
      setFailure(message)
    }
  }

  const input = (name: keyof typeof person, labelKey: string) => (
    <PoleTekstowe
      etykieta={T(labelKey)}
      tryb={trybyDyktowaniaPol[name]}
      maxLength={limityPol[name]}
      podpowiedz={name === 'telefon' ? samplePhone : undefined}
      error={errors[name]}
      value={person[name]}
      onChange={(text) => changePerson({ [name]: text })}
    />
  )

  return (
    <Dialog
      title={T(istniejacy ? 'edytujPolecajacego' : 'dodajPolecajacego')}
      subtitle={T('polecajacy')}
      draft={draft}
      onClose={zamknij}
      onSubmit={save}
      submitLabel={T(istniejacy ? 'zapisz' : 'dodaj')}
      needsConnection
    >
      {!istniejacy && <p className="text-sm text-muted">{T('dodajOpis')}</p>}
      <GlownyMikrofon
        kontekst="dodawanie Polecającego (osoby przekazującej kontakty do klientów)"
        pola={spokenFields}
        wartosci={person}
        onWynik={changePerson}
      />
      <FormGrid>
        {input('imie', 'imie')}
        {input('nazwisko', 'nazwisko')}
        {input('telefon', 'telefon')}
        {input('email', 'emailOpcjonalnie')}
        {input('firma', 'firmaOpcjonalnie')}
        {input('nip', 'nipOpcjonalnie')}
      </FormGrid>
      {!istniejacy && opiekunowie.length > 0 && (
        <Field label={T('opiekunPolecajacego')} hint={T('opiekunPodp')}>
          <Select
            options={[
              { value: '', label: T('opiekunJa') },
              ...opiekunowie.map(({ uid, nazwa }) => ({ value: uid, label: nazwa })),
            ]}
            value={agentUid}
            onChange={(uid) => change({ agentUid: uid })}
          />
        </Field>
      )}
      {!istniejacy && <PolaWynagrodzenia w={terms} setW={(changed) => change({ terms: changed })} bledy={errors} />}
      {failure && <Banner tone="danger">{failure}</Banner>}
    </Dialog>
  )
}
