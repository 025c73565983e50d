import type { ReactNode } from 'react'
import { normalizujTowarzystwo, toSamoTowarzystwo } from '@/core/policies/insurers'
import type { OwuPolisy, Policy } from '@/core/records/policy'
import { db } from '@/platform/database'
import { Combobox } from '@/ui/Combobox'
import { useText } from '@/ui/useText'
import { useKatalogOwuSzkody } from './catalogue'
import { grupujTowarzystwa } from './matchProduct'
import { maProduktOwu } from './policyTerms'
import { type Asker, useClaimsAssistance } from './useClaimsAssistance'

interface Props extends Asker {
  polisa: Policy
  onTowarzystwo: (name: string) => void
  /** Both may be called in a row, so the form must build on its newest state. */
  onOwu: (owu: OwuPolisy | null) => void
  /** The plain field, for whoever gets no list. */
  children: ReactNode
}

/** A policy's insurer, chosen under the name that the terms library gives him. */
export function WyborTowarzystwa({ polisa, onTowarzystwo, onOwu, children, ...asker }: Props) {
  const { t } = useText('szkody.sprzedaz')
  const { katalog } = useKatalogOwuSzkody(db, useClaimsAssistance(asker))
  const options = grupujTowarzystwa(katalog ?? []).map(({ klucz, nazwa, inne, szukaj }) => ({
    value: klucz,
    label: nazwa,
    hint: inne.join(', '),
    search: szukaj,
  }))
  if (options.length === 0) return children

  function change(name: string) {
    if (maProduktOwu(polisa) && !toSamoTowarzystwo(name, polisa.insurer)) onOwu(null)
    onTowarzystwo(name)
  }

  return (
    <Combobox
      dictated
      options={options}
      limit={60}
      value={normalizujTowarzystwo(polisa.insurer) || polisa.insurer}
      valueLabel={polisa.insurer}
      placeholder={t('szukajTu')}
      empty={t('brakWynikow')}
      onChange={(key) => change(options.find(({ value }) => value === key)?.label ?? '')}
      onCustom={change}
    />
  )
}
