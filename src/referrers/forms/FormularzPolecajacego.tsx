import { useState } from 'react'
import type { Replaced } from '@/core/merging/mergeForm'
import { domyslneWynagrodzenie, limityPol, walidujOsobe, walidujPolecajacego } from '@/core/referrers/referrers'
import type { WynagrodzeniePolecajacego } from '@/core/records/referrer'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { sendForm } from '@/ui/saveForm'
import { Select } from '@/ui/Select'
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

export function FormularzPolecajacego({ istniejacy, opiekunowie = [], zamknij, poZapisie }: Props) {
  const { T } = useEtykietyPolecajacych()
  const [opened] = useState({
    imie: istniejacy?.imie ?? '',
    nazwisko: istniejacy?.nazwisko ?? '',
    telefon: istniejacy?.telefon ?? '',
    email: istniejacy?.email ?? '',
    firma: istniejacy?.firma ?? '',
    nip: istniejacy?.nip ?? '',
  })
  const [person, setPerson] = useState(opened)
  const [terms, setTerms] = useState<WynagrodzeniePolecajacego>(domyslneWynagrodzenie)
  const [agentUid, setAgentUid] = useState('')
  const [errors, setErrors] = useState<BledyPol>({})
  const [failure, setFailure] = useState('')

  async function save() {
    setFailure('')
    const flags = istniejacy ? walidujOsobe(person) : walidujPolecajacego({ ...person, wynagrodzenie: terms })
    setErrors(errorTexts(flags, T))
    if (Object.keys(flags).length > 0) return
    try {
      const request = istniejacy
        ? { akcja: 'edytuj', polecajacyId: istniejacy.id, ...person, przed: opened }
        : { akcja: 'dodaj', ...person, wynagrodzenie: terms, ...(agentUid && { agentUid }) }
      const answer = await sendForm(
        (pokazane) => wywolajPolecajacyMenadzer<{ id?: string; zastapi?: Replaced[] }>({ ...request, pokazane }),
        ({ zastapi }) => zastapi,
      )
      if (answer) poZapisie(answer)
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
      onChange={(text) => setPerson((all) => ({ ...all, [name]: text }))}
    />
  )

  return (
    <Dialog
      title={T(istniejacy ? 'edytujPolecajacego' : 'dodajPolecajacego')}
      subtitle={T('polecajacy')}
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
        onWynik={(values) => setPerson((all) => ({ ...all, ...values }))}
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
            onChange={setAgentUid}
          />
        </Field>
      )}
      {!istniejacy && <PolaWynagrodzenia w={terms} setW={setTerms} bledy={errors} />}
      {failure && <Banner tone="danger">{failure}</Banner>}
    </Dialog>
  )
}
