import type { DodatekPolisy } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import { etykietaSwiadczenia } from './detectorWording'
import type { DodatkiTowarzystwa } from './matchProduct'
import { type DodatekZOwu, katalogDodatkow, nowyDodatekPolisy } from './policyRiders'

interface Sources {
  zBiblioteki: DodatkiTowarzystwa
  /** Of the product's own terms. */
  zParametrow: readonly DodatekZOwu[]
  naPolisie: readonly DodatekPolisy[]
  /** Also riders of other products, and those that insurers commonly have. */
  wszystkie: boolean
}

/** The riders to choose from. Each benefit is offered once, by the source that knows most of it. */
export function listaDodatkow({ zBiblioteki, zParametrow, naPolisie, wszystkie }: Sources): DodatekPolisy[] {
  const riders: DodatekPolisy[] = zBiblioteki.pasujace.map((produkt) => ({
    ...nowyDodatekPolisy({ produkt }),
    zrodlo: 'biblioteka',
  }))
  const codes = new Set(riders.map(({ kod }) => kod))
  const addUnknown = (kod: string, nazwa: string, zrodlo: DodatekPolisy['zrodlo']) => {
    if (codes.has(kod)) return
    codes.add(kod)
    riders.push({ ...nowyDodatekPolisy({ kod, nazwa }), zrodlo })
  }

  for (const { kod, nazwa } of zParametrow) addUnknown(kod, nazwa || translate(etykietaSwiadczenia(kod)), 'owu')
  if (wszystkie || riders.length === 0) {
    for (const produkt of zBiblioteki.inne) riders.push({ ...nowyDodatekPolisy({ produkt }), zrodlo: 'biblioteka' })
    for (const { kod, nazwaKey } of katalogDodatkow) addUnknown(kod, translate(nazwaKey), 'ogolny')
  }
  const ids = new Set(riders.map(({ id }) => id))
  return [
    ...riders,
    ...naPolisie.filter(({ id }) => !ids.has(id)).map((rider) => ({ ...rider, zrodlo: 'zapisany' as const })),
  ]
}
