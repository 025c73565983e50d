import { expect, test } from 'vitest'
import {
  type ApkUst,
  etykietaStanuApk,
  opisStanuApk,
  podsumowanieApk,
  sprzedazeDoUzupelnienia,
  tekstLicznikaApk,
  ustalStanApk,
  ustawieniaApkUzytkownika,
} from './needsState'
import type { Lead, NeedsSummary } from '../records/lead'

const watching: ApkUst = { zrodlo: 'biuro', pilnuj: true, uznajDrukTU: true, odKiedy: '2026-05-10' }
/** Sold just after midnight of 10 May in Warsaw, which is still 9 May in UTC. */
const sale = (analizaPotrzeb: NeedsSummary, more: Partial<Lead> = {}): Lead => ({
  id: 'a',
  status: 'Polisa sprzedana',
  soldAt: '2026-05-09T22:30:00Z',
  analizaPotrzeb,
  ...more,
})
const sent = { dataRozmowy: '2026-02-09', zatwierdzono: '2026-02-09T12:00:00Z', wyslano: 'tak' }
const notSent = { dataRozmowy: '2026-02-09', zatwierdzono: '2026-02-09T13:00:00Z' }
const drukTU = { data: '2026-05-17', kiedy: '', przez: '' }

test.each<[NeedsSummary, string]>([
  [sent, 'jest'],
  [{ ...sent, drukTU }, 'jest'],
  [{ ...sent, dataRozmowy: '2026-02-08' }, 'nieaktualna'],
  [{ ...sent, dataRozmowy: '2026-02-08', drukTU }, 'druk_tu'],
  [{ ...sent, dataRozmowy: '2026-05-10', zatwierdzono: '2026-05-10T22:30:00Z' }, 'spisana_po'],
  [{ dataRozmowy: '2026-05-10', zatwierdzono: '2026-05-10T12:00:00Z' }, 'niewyslana'],
  [{ dataRozmowy: '2026-05-11' }, 'po_sprzedazy'],
  [{}, 'brak'],
  // Corrected after the sale, or followed by the next talk.
  [{ ...sent, dataRozmowy: '2026-05-20', zatwierdzono: '2026-05-20T12:00:00Z', poprzednie: [sent] }, 'jest'],
  [{ dataRozmowy: '2026-05-20', zatwierdzono: '2026-05-20T12:00:00Z', poprzednie: [notSent] }, 'niewyslana'],
  [{ ...sent, dataRozmowy: '2026-05-20', zatwierdzono: '2026-05-20T12:00:00Z', poprzednie: [notSent] }, 'jest'],
  // The version before the one that he sold on had been sent; that one had not.
  [{ ...notSent, poprzednie: [sent] }, 'niewyslana'],
  [{ dataRozmowy: '2026-05-20', poprzednie: [{ ...sent, zatwierdzono: '2026-05-12T12:00:00Z' }] }, 'spisana_po'],
  [{ dataRozmowy: '2026-05-20', poprzednie: [{ ...sent, dataRozmowy: '2026-01-08' }] }, 'po_sprzedazy'],
])('%j is %s', (summary, state) => {
  expect(ustalStanApk(sale(summary), watching)).toBe(state)
})

test.each<[Partial<Lead>, Partial<ApkUst>, string | null]>([
  [{}, { uznajDrukTU: false }, 'brak'],
  [{}, { pilnuj: false }, null],
  [{}, { odKiedy: '2026-05-11' }, null],
  [{ deleted: true }, {}, null],
  [{ status: 'Kontakt' }, {}, null],
])("an insurer's mark on %j under %j gives %s", (lead, settings, state) => {
  expect(ustalStanApk(sale({ drukTU }, lead), { ...watching, ...settings })).toBe(state)
})

test('only somebody without an office follows his own settings', () => {
  const profil = { apk: { pilnuj: true } }
  expect(ustawieniaApkUzytkownika({ orgId: 'ind_1', profil })).toMatchObject({ zrodlo: 'konto', pilnuj: true })
  expect(ustawieniaApkUzytkownika({ orgId: 'biuro', orgData: null, profil })).toMatchObject({
    zrodlo: 'biuro',
    pilnuj: false,
  })
})

test('the weakest agent stands first, and his open sales before the others', () => {
  const sales = (agentEmail: string, ok: number, all: number) =>
    Array.from({ length: all }, (_, n) => sale(n < ok ? sent : {}, { agentEmail }))
  const leads = [...sales('a', 3, 4), ...sales('b', 1, 2), ...sales('c', 2, 4)]
  const { agenci, razem } = podsumowanieApk(leads, watching, { od: '2026-05-10', do: '2026-05-10' })
  expect(agenci.map(({ klucz, procent }) => `${klucz} ${procent}`)).toEqual(['c 50', 'b 50', 'a 75'])
  expect(agenci[1].klienci.map(({ stan }) => stan)).toEqual(['brak', 'jest'])
  expect(razem).toEqual({ sprzedaze: 10, ok: 6, uwaga: 0, brak: 4, procent: 60 })
  expect(podsumowanieApk(leads, watching, { od: '2026-05-11' }).razem.procent).toBeNull()
  expect(sprzedazeDoUzupelnienia(leads, watching)).toHaveLength(4)
})

test.each([
  [1, '1 sprzedaż wymaga'],
  [22, '22 sprzedaże wymagają'],
  [112, '112 sprzedaży wymaga'],
])('the counter of %i', (n, start) => {
  expect(tekstLicznikaApk(n)).toBe(`${start} analizy potrzeb`)
})

test('a stale analysis is named, and explained with the limit', () => {
  expect(etykietaStanuApk('nieaktualna')).toBe('APK nieaktualna')
  expect(opisStanuApk('nieaktualna')).toContain('sprzed ponad 90 dni')
})
