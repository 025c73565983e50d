import { expect, test } from 'vitest'
import type { Naliczenie, Polecenie } from '@/core/records/referrer'
import { csvWyplat, listaWyplat, sortujWyplaty } from './payouts'
import {
  type Polecajacy,
  rankingPolecajacych,
  statystykiPolecen,
  type ZapisanePolecenie,
  zakresOkresu,
} from './referralStatistics'

const now = new Date(2026, 4, 15, 12).getTime()
const [thisMonth, lastMonth] = [new Date(2026, 4, 2).toISOString(), new Date(2026, 3, 20).toISOString()]

let serial = 0
const referral = (changes: Partial<Polecenie> = {}) =>
  ({
    id: String(++serial),
    polecajacyId: 'jan',
    etapDlaPolecajacego: 'przyjete',
    utworzono: thisMonth,
    ...changes,
  }) as ZapisanePolecenie
const referrer = (id: string, nazwisko = id) =>
  ({ id, imie: 'Jan', nazwisko, status: 'aktywny', orgId: 'biuro' }) as Polecajacy
const accrual = (
  status: Naliczenie['status'],
  kwota: number | null = 10,
  kiedy = thisMonth,
): { naliczenie: Naliczenie } => ({
  naliczenie: { status, kwota, kiedy },
})
const sold = { etapDlaPolecajacego: 'sprzedane', skladka: '1 200,50' } as const

test('a sale counts in its own month, however old the referral is', () => {
  const polecenia = [
    referral({ ...sold, utworzono: lastMonth, sprzedanoKiedy: thisMonth }),
    referral({
      ...{ ...sold, utworzono: lastMonth, sprzedanoKiedy: lastMonth, skladka: 700 },
      sprzedaze: [
        { kiedy: lastMonth, skladka: 500 },
        { kiedy: thisMonth, skladka: 200 },
      ],
    }),
    referral(),
    referral({ znany: true, ...accrual('do_wyplaty', 99) }),
    referral({ utworzono: undefined }),
    referral({ ...accrual('wyplacone', 30, lastMonth) }),
  ]
  expect(statystykiPolecen({ polecenia, ...zakresOkresu('biezacy', now) })).toMatchObject({
    polecenia: 2,
    poleceniaRazem: 5,
    znane: 1,
    sprzedane: 0,
    konwersja: 0,
    sprzedazeWOkresie: 2,
    skladka: 1400.5,
    doWyplaty: 0,
    wyplacone: 30,
    wyplaconeWOkresie: 0,
  })
  expect(statystykiPolecen({ polecenia, ...zakresOkresu('wszystko', now) })).toMatchObject({
    polecenia: 4,
    konwersja: 50,
    skladka: 1900.5,
  })
  expect(statystykiPolecen({}).konwersja).toBeNull()

  // One that the office has typed in after the sale is no earlier referral.
  const late = [referral({ ...sold, sprzedanoKiedy: lastMonth })]
  expect(statystykiPolecen({ polecenia: late, ...zakresOkresu('poprzedni', now) })).toMatchObject({
    sprzedazeWOkresie: 1,
    sprzedazeZWczesniejszych: 0,
  })
})

test('referrers are ranked by sales, then by name in Polish order', () => {
  const polecajacy = [referrer('b', 'Łoś'), referrer('c', 'Lis'), referrer('a', 'Żak')]
  const ranking = rankingPolecajacych({ polecajacy, polecenia: [referral({ ...sold, polecajacyId: 'a' })] })
  expect(ranking.map(({ nazwa, miejsce }) => `${miejsce} ${nazwa}`)).toEqual(['1 Jan Żak', '2 Jan Lis', '3 Jan Łoś'])
})

test('the payout list begins with what waits, and its file holds no formula', () => {
  const polecenia = [
    referral(accrual('wyplacone', 12.5)),
    referral(accrual('do_zatwierdzenia', null)),
    referral(accrual('brak')),
    referral({ naliczenie: { status: 'do_wyplaty', kwota: 100, podstawa: '=1+1 "x"' } }),
  ]
  const rows = listaWyplat({ polecajacy: [referrer('jan', 'Nowak')], polecenia })
  expect(sortujWyplaty(rows).map(({ status }) => status)).toEqual(['do_zatwierdzenia', 'do_wyplaty', 'wyplacone'])
  const lines = csvWyplat(
    sortujWyplaty(rows),
    (key) => key,
    (status) => status,
  ).split('\r\n')
  expect(lines[0]).toBe(
    '\uFEFF"csvPolecajacy";"csvKlient";"csvAgent";"csvKwota";"csvStatus";"csvPodstawa";"csvPowod";"csvData"',
  )
  expect(lines[2]).toBe(`"Jan Nowak";"";"";"100";"do_wyplaty";"'=1+1 ""x""";"";"2.05.2026"`)
  expect(lines[3]).toContain('"12,5"')
})
