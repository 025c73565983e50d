import { czyOsobowa } from '@/core/claims/claimKinds'
import { slowoRodzaju } from '@/core/claims/claimWording'
import { Banner } from '@/ui/Banner'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { ClaimKindChips } from '../ClaimKindChips'
import { EventDateField } from '../EventDateField'
import type { WizardStep } from './wizardStep'

/** What has happened, when, where and to whom. */
export function EventStep({ draft, change, facts: { osoby, osoba } }: WizardStep) {
  const { t } = useText()
  const personKey = draft.rodzaj ? slowoRodzaju('poszkodowany', draft.rodzaj) : 'szkody.kreator.poszkodowany'

  return (
    <>
      <PoleTekstowe
        etykieta={t('szkody.kreator.opis')}
        podpowiedz={t('szkody.kreator.opisPodpowiedz')}
        wiersze={4}
        value={draft.opis}
        onChange={(opis) => change({ opis })}
      />
      <FormGrid columns={3}>
        <EventDateField
          label={t('szkody.kreator.dataZdarzenia')}
          value={draft.dataZdarzenia}
          onChange={(dataZdarzenia) => change({ dataZdarzenia })}
        />
        <PoleTekstowe
          etykieta={t('szkody.kreator.miejsce')}
          tryb="krotkie"
          max={200}
          value={draft.miejsce}
          onChange={(miejsce) => change({ miejsce })}
        />
        {osoba && (
          <Field label={t(personKey)}>
            <Select
              options={osoby.map(({ klucz, imie, relacja }) => ({
                value: klucz,
                label: relacja ? `${imie} (${relacja})` : imie,
              }))}
              value={osoba.klucz}
              onChange={(poszkodowany) => change({ poszkodowany })}
            />
          </Field>
        )}
      </FormGrid>
      <ClaimKindChips
        label={t('szkody.kreator.rodzaj')}
        value={draft.rodzaj}
        onChange={(rodzaj) => change({ rodzaj })}
      />
      {czyOsobowa(draft.rodzaj) && <Banner>{t('szkody.kreator.osobowaInfo')}</Banner>}
    </>
  )
}
