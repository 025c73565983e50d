import { expect, test, vi } from 'vitest'
import { termsProductPath } from '@/core/paths'
import { polisyKlienta } from '@/core/policies/policies'
import type { FragmentOwu } from '@/core/records/terms'
import { readList } from '@/platform/database'
import type { ProduktKatalogu } from '@/terms/catalogue'
import { anonimizujOpis } from './anonimizujOpis'
import { sprawdzPokrycieSzkody } from './sprawdzPokrycieSzkody'
import { punktyFragmentu, slowaZapytania } from './szukajFragmentowOwu'

vi.mock('@/platform/database', async (original) => ({ ...(await original<object>()), readList: vi.fn() }))

test.each([
  ['Zadzwoń: +48 601-234-567 lub 61 852 12 34', 'Zadzwoń: [telefon] lub [telefon]'],
  ['PESEL 85010112345, a.lis@wp.pl', 'PESEL [PESEL], [e-mail]'],
  ['Zalało ul. Jana Pawła II 12a / 5, 60-101 Poznań', 'Zalało [adres], [kod pocztowy] Poznań'],
  ['Pani Kowalska-Lis, mama Anny, złamała rękę', 'Pani [osoba] mama [osoba] złamała rękę'],
  ['mieszka na ulicy Lipowej 12 mieszkania 4, po zawale', 'mieszka na [adres], po zawale'],
  ['ulica lipowa 12 m. 4, al. Gen. Andersa 5, w Alejach Jerozolimskich 12/3', '[adres], [adres], w [adres]'],
  ['na osiedlu Kopernika 7 lok. 2', 'na [adres]'],
  ['mieszka na Lipowej 12/4 i ma ciśnienie 180/120', 'mieszka na [adres] i ma ciśnienie 180/120'],
  ['mieszka przy Długiej 7, adres: Lipowa 12 m 4', 'mieszka przy [adres], adres: [adres]'],
  ['klientka ur. 12 marca 1980 upadła', 'klientka [data urodzenia] upadła'],
  ['u Gołębia na Lipowej 12 mieszkania 4, ul.Długa 3', 'u [osoba] na [adres], [adres]'],
])('"%s" leaves as "%s"', (description, sent) => {
  expect(anonimizujOpis(description, ['Anna Nowak', 'Jan Kowalski', 'Ewa Gołąb'])).toBe(sent)
})

test.each([
  'Na ulicy potrącił go samochód 12 maja o 14:30',
  'Upadł na ulicy około 12, na ulicy Lipowej 12 maja',
  'Mieszka w Krakowie 12 lat, na Lipowej od 2 lat',
  'Na ulicy Lipowej ukradli mu rower 2500 zł wart',
])('"%s" leaves as it is', (description) => {
  expect(anonimizujOpis(description)).toBe(description)
})

const query = 'zalanie kuchni  zgłoszenie obowiązki wyłączenia'
const duty: FragmentOwu = {
  text: 'O zalaniu należy zawiadomić ubezpieczyciela niezwłocznie, nie później niż w ciągu 3 dni.',
  anchors: ['obligations'],
  pageNumber: 7,
}
const exclusion: FragmentOwu = {
  text: 'Ubezpieczyciel nie odpowiada za szkody wyrządzone dziecku.',
  anchors: ['exclusions', 'definitions'],
  pageNumber: 9,
}

test('passages are found by what an event is called in terms, and ranked by how much they say of it', () => {
  const words = slowaZapytania(query)
  expect(words).toHaveLength(37)
  expect(words.slice(0, 12).join(' ')).toBe(
    'zgloszenie wylaczenia obowiazki instalacj niezwlocz zgloszen obowiazk wylaczen instalac zawiadom niezwloc powiadom',
  )
  expect([duty, exclusion].map((chunk) => punktyFragmentu(chunk, words, query))).toEqual([155, 31])
})

const catalogue = [{ id: 'home', name: 'Dom', company: 'PZU', symbol: 'D/1' }] as ProduktKatalogu[]
const polisy = polisyKlienta({
  policies: [
    { insurer: 'PZU', product: 'Dom', number: '1' },
    { insurer: 'Warta', product: 'Dom', number: '2' },
  ],
})

function check(answer: object | null, opis = 'Zalało kuchnię Anny') {
  const chunksPath = termsProductPath('home', 'chunks').join()
  vi.mocked(readList).mockImplementation(async (_db, path) =>
    path.join() === chunksPath
      ? [
          { ...duty, id: 'a' },
          { ...exclusion, id: 'b' },
        ]
      : [{ id: 'a' }],
  )
  const zapytajAI = vi.fn(async (_prompt: string) => answer && JSON.stringify(answer))
  const asked = { opis, osoby: ['Anna Lis'], rodzaj: '', polisy, biblioteka: catalogue }
  return { zapytajAI, result: sprawdzPokrycieSzkody({ db: {} as never, zapytajAI }, asked) }
}

test('a verdict stands on a passage of the terms', async () => {
  const cytat = 'zawiadomić ubezpieczyciela niezwłocznie'
  const { zapytajAI, result } = check({
    rodzaj: 'mieszkanie_dom',
    dniNaZgloszenie: 2.6,
    polisy: [{ klucz: 'p0:1', ocena: 'objete', cytat }],
  })
  expect(await result).toMatchObject({
    rodzaj: 'mieszkanie_dom',
    dniNaZgloszenie: 3,
    wyslanyOpis: 'Zalało kuchnię [osoba]',
    bezOdpowiedziAI: false,
    polisy: [
      { ocena: 'objete', owuProductId: 'home', cytat: { tekst: cytat, dokument: 'Dom (D/1)', strona: 7 } },
      { ocena: 'brak_owu', cytat: null },
    ],
  })
  const [prompt] = zapytajAI.mock.calls[0]
  expect(prompt).toContain(`### POLISA p0:1: PZU Dom\n[Dom (D/1), str. 7] ${duty.text}\n`)
  expect(prompt).not.toMatch(/Anny|Warta/)
})

test('what a model makes up does not count, and its silence is told', async () => {
  const invented = { ocena: 'objete', cytat: 'Ubezpieczyciel płaci zawsze i za wszystko bez żadnych warunków.' }
  const { result } = check({ rodzaj: 'pożar', dniNaZgloszenie: 400, polisy: [{ klucz: 'p0:1', ...invented }, null] })
  expect(await result).toMatchObject({
    rodzaj: '',
    dniNaZgloszenie: 0,
    polisy: [{ ocena: 'mozliwe', cytat: null }, {}],
  })
  expect(await check(null).result).toMatchObject({ bezOdpowiedziAI: true, polisy: [{ ocena: 'mozliwe' }, {}] })
})
