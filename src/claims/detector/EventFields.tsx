/*
 * Renders the form in which an event is described, without keeping any state of its own. The
 * current event comes in as a prop, and each edit goes out through `onChange` as a whole new
 * event: the description by way of `opisz`, everything else by way of `set` and `ustaw`. The
 * chosen kinds decide which further questions appear, so the form grows and shrinks as chips are
 * toggled.
 */
import { osobyKlienta } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import { przyczynaZdarzenia } from '@/terms/detector/zdarzenie'
import { ChipGroup } from '@/ui/ChipGroup'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { toggled } from '@/ui/option'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { EventDateField } from '../EventDateField'
import { type OpisZdarzenia, opisz, ustaw } from './eventForm'
import { nazwyPrzyczyn, nazwyRelacji, nazwyRodzajow } from './eventWording'

interface Props {
  lead: Lead
  event: OpisZdarzenia
  /**
   * Receives the complete next event, not a patch, so the parent can store it as it is.
   */
  onChange: (event: OpisZdarzenia) => void
}

/** What has happened, told in words or chosen. Only what matters for the chosen kinds is asked. */
export function EventFields({ lead, event, onChange }: Props) {
  const { t } = useText()
  // Takes just the changed fields and lets `ustaw` merge them into the event of this render. Its
  // type is read from `ustaw`, so the two can't drift apart.
  const set = (change: Parameters<typeof ustaw>[1]) => onChange(ustaw(event, change))
  // True when at least one chosen kind is in the list. It decides only what is shown and clears no
  // value itself. With `zlamanie` alone the cause and the percentage appear, but not the days in
  // hospital.
  const isOneOf = (...kinds: readonly string[]) => event.rodzaje.some((kind) => kinds.includes(kind))
  // The chips follow the order of the keys in the names object. `Object.keys` gives plain strings,
  // hence the cast back to the ids.
  const choices = <Id extends string>(names: Readonly<Record<Id, string>>) =>
    (Object.keys(names) as Id[]).map((value) => ({ value, label: t(names[value]) }))
  // Only `imie` is stored as the value; the relation is there to tell people apart in the list.
  const people = osobyKlienta(lead).map(({ imie, relacja }) => ({
    value: imie,
    label: relacja ? `${imie} (${relacja})` : imie,
  }))

  // The number fields filter while typing: days keep up to 3 digits, so `12 dni` becomes `12`, and
  // the percentage also keeps a dot or comma, so `12,5%` becomes `12,5`. The cause chip shows what
  // `przyczynaZdarzenia` gives but compares a click with `event.przyczyna`. So a cause that is
  // shown while that field is empty gets stored by the click, and picking a stored one again
  // clears it.
  return (
    <>
      <PoleTekstowe
        etykieta={t('szkody.wykrywacz.opis')}
        podpowiedz={t('szkody.wykrywacz.opisPodpowiedz')}
        hint={t('szkody.wykrywacz.prywatnosc')}
        wiersze={3}
        max={1500}
        value={event.opis}
        onChange={(text) => onChange(opisz(event, text))}
      />
      <Field label={t('szkody.wykrywacz.coSieStaloWiele')}>
        <ChipGroup
          options={choices(nazwyRodzajow)}
          value={event.rodzaje}
          onChange={(kind) => set({ rodzaje: toggled(event.rodzaje, kind) })}
        />
      </Field>
      {isOneOf('szpital', 'zgon', 'uraz', 'zlamanie', 'operacja', 'niezdolnosc') && (
        <Field label={t('szkody.wykrywacz.przyczyna')}>
          <ChipGroup
            options={choices(nazwyPrzyczyn)}
            value={przyczynaZdarzenia(event) || null}
            onChange={(cause) => set({ przyczyna: cause === event.przyczyna ? '' : cause })}
          />
        </Field>
      )}
      {event.rodzaje.length > 0 && (
        <Field label={t('szkody.wykrywacz.kogoDotyczy')}>
          <ChipGroup options={choices(nazwyRelacji)} value={event.relacja} onChange={(relacja) => set({ relacja })} />
        </Field>
      )}
      <FormGrid>
        <EventDateField label={t('szkody.wykrywacz.data')} value={event.data} onChange={(data) => set({ data })} />
        <Field label={t('szkody.wykrywacz.osoba')}>
          <Select options={people} value={event.osoba} onChange={(osoba) => set({ osoba })} />
        </Field>
        {isOneOf('szpital') && (
          <>
            <PoleTekstowe
              etykieta={t('szkody.wykrywacz.dni')}
              tryb="liczba"
              max={3}
              value={event.dni}
              onChange={(text) => set({ dni: text.replace(/\D/g, '').slice(0, 3) })}
            />
            <PoleTekstowe
              etykieta={t('szkody.wykrywacz.dniOIOM')}
              tryb="liczba"
              max={3}
              value={event.dniOIOM}
              onChange={(text) => set({ dniOIOM: text.replace(/\D/g, '').slice(0, 3) })}
            />
          </>
        )}
        {isOneOf('uraz', 'zlamanie') && (
          <PoleTekstowe
            etykieta={t('szkody.wykrywacz.procent')}
            tryb="liczba"
            max={5}
            value={event.procentUszczerbku}
            onChange={(text) => set({ procentUszczerbku: text.replace(/[^\d.,]/g, '').slice(0, 5) })}
          />
        )}
      </FormGrid>
    </>
  )
}
