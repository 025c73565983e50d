import { TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import { limityPol, pelneImie, tematyPolecen } from '@/core/referrers/referrers'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Dialog } from '@/ui/Dialog'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { wywolajPolecajacyMenadzer } from '../callServer'
import type { Polecajacy } from '../figures/referralStatistics'
import { trybyDyktowaniaPol, useEtykietyPolecajacych } from '../useEtykietyPolecajacych'
import { type BledyPol, refusalOf } from './formErrors'

interface Props {
  polecajacy: Polecajacy
  zamknij: () => void
  poZapisie: () => void
}

const spokenFields: PoleMikrofonu[] = [
  { klucz: 'imie', opis: 'imię klienta', typ: 'imie' },
  { klucz: 'nazwisko', opis: 'nazwisko klienta', typ: 'imie' },
  { klucz: 'telefon', opis: 'telefon', typ: 'telefon' },
  { klucz: 'email', opis: 'e-mail', typ: 'email' },
  { klucz: 'miejscowosc', opis: 'miejscowość', typ: 'imie' },
  { klucz: 'temat', opis: 'temat rozmowy', typ: `lista:${tematyPolecen.join('|')}` },
  { klucz: 'notatka', opis: 'notatka (bez danych o zdrowiu)', typ: 'tekst' },
]

const emptyClient = {
  imie: '',
  nazwisko: '',
  telefon: '',
  email: '',
  miejscowosc: '',
  temat: 'Życie',
  notatka: '',
}

/** A contact that a referrer has passed on by phone. */
export function OknoDodaniaPolecenia({ polecajacy, zamknij, poZapisie }: Props) {
  const { T, temat } = useEtykietyPolecajacych()
  const [klient, setKlient] = useState(emptyClient)
  const [oswiadczenie, setOswiadczenie] = useState(false)
  const [errors, setErrors] = useState<BledyPol>({})
  const [failure, setFailure] = useState('')
  const [answer, setAnswer] = useState<{ znany?: boolean } | null>(null)

  async function add() {
    setFailure('')
    const wrong = {
      imie: klient.imie.trim().length < 2,
      nazwisko: klient.nazwisko.trim().length < 2,
      telefon: !normalizujTelefonPl(klient.telefon),
      oswiadczenie: !oswiadczenie,
    }
    const marks = Object.entries(wrong).flatMap(([name, isWrong]) => (isWrong ? [[name, T('poleBlad')]] : []))
    setErrors(Object.fromEntries(marks))
    if (marks.length > 0) return
    try {
      const request = { akcja: 'dodajPolecenie', polecajacyId: polecajacy.id, klient, oswiadczenie }
      setAnswer(await wywolajPolecajacyMenadzer<{ znany?: boolean }>(request))
      poZapisie()
    } catch (error) {
      const { message, pola } = refusalOf(error)
      if (pola) setErrors(pola)
      setFailure(message)
    }
  }

  const subtitle = T('odPolecajacego', { kto: pelneImie(polecajacy) })
  if (answer) {
    return (
      <Dialog
        key="result"
        size="sm"
        title={T(answer.znany ? 'kontaktZnany' : 'polecenieDodane')}
        subtitle={subtitle}
        onClose={zamknij}
        footer={
          <Button size="lg" variant="primary" onClick={zamknij}>
            {T('zamknij')}
          </Button>
        }
      >
        <p>{T(answer.znany ? 'znanyOpis' : 'dodaneOpis')}</p>
      </Dialog>
    )
  }

  const change = (changes: Partial<typeof klient>) => setKlient((all) => ({ ...all, ...changes }))
  const input = (name: keyof typeof trybyDyktowaniaPol & keyof typeof klient, labelKey: string) => (
    <PoleTekstowe
      etykieta={T(labelKey)}
      tryb={trybyDyktowaniaPol[name]}
      maxLength={limityPol[name]}
      error={errors[name]}
      value={klient[name]}
      onChange={(text) => change({ [name]: text })}
    />
  )

  return (
    <Dialog
      title={T('dodajPolecenie')}
      subtitle={subtitle}
      onClose={zamknij}
      onSubmit={add}
      submitLabel={T('dodajPolecenieBtn')}
      needsConnection
    >
      <p className="text-sm text-muted">{T('polecenieOpis')}</p>
      <GlownyMikrofon
        kontekst="dodawanie polecenia (kontaktu klienta od Polecającego)"
        pola={spokenFields}
        wartosci={klient}
        nadpisz={['temat']}
        onWynik={change}
      />
      <FormGrid>
        {input('imie', 'imieKlienta')}
        {input('nazwisko', 'nazwiskoKlienta')}
        {input('telefon', 'telefonKlienta')}
        {input('email', 'emailOpcjonalnie')}
        {input('miejscowosc', 'miejscowosc')}
        <Field label={T('tematRozmowy')}>
          <Select
            options={tematyPolecen.map((value) => ({ value, label: temat(value) }))}
            value={klient.temat}
            onChange={(value) => change({ temat: value })}
          />
        </Field>
        <PoleTekstowe
          full
          etykieta={`${T('notatka')} (${klient.notatka.length}/${limityPol.notatka})`}
          wiersze={3}
          maxLength={limityPol.notatka}
          hint={
            <span className="flex items-center gap-1 text-warning-text">
              <TriangleAlert size={14} />
              {T('bezZdrowia')}
            </span>
          }
          error={errors.notatka}
          value={klient.notatka}
          onChange={(notatka) => change({ notatka })}
        />
      </FormGrid>
      <Checkbox
        className={errors.oswiadczenie ? 'rounded-md bg-danger-soft p-3 ring ring-danger' : undefined}
        label={T('oswiadczenie')}
        invalid={Boolean(errors.oswiadczenie)}
        checked={oswiadczenie}
        onChange={setOswiadczenie}
      />
      {failure && <Banner tone="danger">{failure}</Banner>}
    </Dialog>
  )
}
