import {
  type PoraProsby,
  type ProsbaKlienta,
  type StatusProsby,
  statusyProsby,
  type TypProsby,
} from '@/core/records/clientPanel'
import type { Translate } from '@/core/texts/text'

const statusKeys: Record<StatusProsby, string> = {
  nowa: 'panelKlienta.st.nowa',
  zobaczona: 'panelKlienta.st.zobaczona',
  w_przygotowaniu: 'panelKlienta.st.wPrzygotowaniu',
  gotowa: 'panelKlienta.st.gotowa',
  zalatwiona: 'panelKlienta.st.zalatwiona',
}

const typeKeys: Record<TypProsby, string> = {
  szkoda: 'panelKlienta.prosba.szkoda',
  kontakt: 'panelKlienta.prosba.kontakt',
  spotkanie: 'panelKlienta.prosba.spotkanie',
  zdarzenie: 'panelKlienta.prosba.zdarzenie',
  ocena: 'panelKlienta.prosba.ocena',
  potrzeba: 'panelKlienta.prosba.potrzeba',
  pytanie: 'panelKlienta.prosba.pytanie',
}

const timeKeys: Record<PoraProsby, string> = {
  rano: 'panelKlienta.pora.rano',
  poludnie: 'panelKlienta.pora.poludnie',
  popoludnie: 'panelKlienta.pora.popoludnie',
  dowolnie: 'panelKlienta.pora.dowolnie',
}

const labelIn = (keys: Record<string, string | undefined>, value: string, t: Translate) =>
  keys[value] ? t(keys[value]) : value

/** A new one was just sent by the client, so nobody can choose that. `t` takes full keys. */
export function clientRequestStatuses(t: Translate) {
  return statusyProsby.map((value) => ({ value, label: t(statusKeys[value]), disabled: value === 'nowa' }))
}

type Request = Omit<ProsbaKlienta, 'klient' | 'leadId'>

export function clientRequestTitle({ typ, nazwa, temat }: Request, t: Translate): string {
  const label = labelIn(typeKeys, typ, t)
  if (typ === 'potrzeba') return nazwa || label
  if (typ === 'pytanie') return `${label}: ${nazwa ?? ''}`
  return temat ? `${label}: ${temat.nazwa}` : label
}

export function clientRequestDetails({ pola, tekst, pora, polisa }: Request, t: Translate): string {
  return [
    ...Object.entries(pola ?? {}).map(([label, value]) => value && `${label}: ${value}`),
    tekst,
    pora && labelIn(timeKeys, pora, t),
    polisa && [polisa.towarzystwo, polisa.numer].filter(Boolean).join(' '),
  ]
    .filter(Boolean)
    .join(' · ')
}
