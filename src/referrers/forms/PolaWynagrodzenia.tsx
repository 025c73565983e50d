import { zloty } from '@/core/amounts/formatAmounts'
import type { WynagrodzeniePolecajacego } from '@/core/records/referrer'
import { limityPol, typyWynagrodzenia, warunkiWyplaty } from '@/core/referrers/referrers'
import { pelneZdanieWynagrodzenia } from '@/core/referrers/referrerTerms'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Select } from '@/ui/Select'
import { useEtykietyPolecajacych } from '../useEtykietyPolecajacych'
import type { BledyPol } from './formErrors'

interface Props {
  w: WynagrodzeniePolecajacego
  setW: (terms: WynagrodzeniePolecajacego) => void
  bledy: BledyPol
}

/** How a referrer is rewarded, with the sentence that his agreement will hold. */
export function PolaWynagrodzenia({ w, setW, bledy }: Props) {
  const { T, typ, warunek } = useEtykietyPolecajacych()
  const isPercent = w.typ === 'procent_prowizji' || w.typ === 'procent_skladki'
  const change = (changes: Partial<WynagrodzeniePolecajacego>) => setW({ ...w, ...changes })

  return (
    <FormGrid>
      <Field full label={T('formaWynagrodzenia')} error={bledy.typ}>
        <Select
          options={typyWynagrodzenia.map((value) => ({ value, label: typ(value) }))}
          value={w.typ}
          onChange={(value) => change({ typ: value })}
        />
      </Field>
      {w.typ === 'indywidualne' ? (
        <PoleTekstowe
          full
          etykieta={T('opisWynagrodzenia')}
          hint={T('opisWynagrodzeniaPodp')}
          wiersze={3}
          maxLength={limityPol.opisWynagrodzenia}
          error={bledy.opis}
          value={w.opis}
          onChange={(opis) => change({ opis })}
        />
      ) : (
        <PoleTekstowe
          etykieta={`${T('wartosc')} (${isPercent ? '%' : zloty()})`}
          tryb="liczba"
          error={bledy.wartosc}
          value={String(w.wartosc)}
          onChange={(wartosc) => change({ wartosc })}
        />
      )}
      {w.typ !== 'kwota_za_kontakt' && (
        <Field label={T('warunekWyplaty')} full={w.typ === 'indywidualne'}>
          <Select
            options={warunkiWyplaty.map((value) => ({ value, label: warunek(value) }))}
            value={w.warunek || 'po_oplaceniu_1_skladki'}
            onChange={(value) => change({ warunek: value })}
          />
        </Field>
      )}
      <div className="col-span-full rounded-lg bg-fill p-3 text-sm" aria-live="polite">
        <p className="caption">{T('zdanieDoUmowy')}</p>
        <p>{pelneZdanieWynagrodzenia(w) || <span className="text-muted">{T('zdanieBrak')}</span>}</p>
      </div>
    </FormGrid>
  )
}
