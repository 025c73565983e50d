import type { PrzyczynaZdarzenia, RelacjaZdarzenia, RodzajZdarzenia } from '@/terms/detector/zdarzenie'

/** In the order in which they are offered. */
export const nazwyRodzajow: Readonly<Record<RodzajZdarzenia, string>> = {
  szpital: 'szkody.wykrywacz.zd.szpital',
  operacja: 'szkody.wykrywacz.zd.operacja',
  zlamanie: 'szkody.wykrywacz.zd.zlamanie',
  uraz: 'szkody.wykrywacz.zd.uraz',
  zachorowanie: 'szkody.wykrywacz.zd.zachorowanie',
  niezdolnosc: 'szkody.wykrywacz.zd.niezdolnosc',
  zgon: 'szkody.wykrywacz.zd.zgon',
  urodzenie: 'szkody.wykrywacz.zd.urodzenie',
}

export const nazwyPrzyczyn: Readonly<Record<PrzyczynaZdarzenia, string>> = {
  choroba: 'szkody.wykrywacz.prz.choroba',
  wypadek: 'szkody.wykrywacz.prz.wypadek',
  komunikacyjny: 'szkody.wykrywacz.prz.komunikacyjny',
}

export const nazwyRelacji: Readonly<Record<RelacjaZdarzenia, string>> = {
  ubezpieczony: 'szkody.wykrywacz.rel.ubezpieczony',
  malzonek: 'szkody.wykrywacz.rel.malzonek',
  dziecko: 'szkody.wykrywacz.rel.dziecko',
  rodzic: 'szkody.wykrywacz.rel.rodzic',
}
