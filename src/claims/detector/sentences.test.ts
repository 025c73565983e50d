import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { DaneParametrow } from '@/core/records/terms'
import { policzSwiadczenia } from '@/terms/detector/policzSwiadczenia'
import { nowyOpisZdarzenia, opisz, ustaw, zdarzenieZOpisu } from './eventForm'

const covers = (kod: string, more = {}) => ({ kod, status: 'objete' as const, ...more })
const field = (liczba: number) => ({ wpisy: [{ liczba }] })
const dane: DaneParametrow = {
  wersjaOwu: { kod: 'Ż/2024', dataOd: '2024-03-01' },
  zakresy: [
    covers('smierc', { procentSumy: 100 }),
    covers('smiercNw', { procentSumy: 100 }),
    covers('smiercMalzonka', { kwota: 20_000 }),
    covers('pobytWSzpitaluChoroba', { karencjaDni: 30 }),
    covers('pobytWSzpitaluNw'),
    covers('zlamaniaOparzenia', { karencjaDni: 30 }),
    covers('powazneZachorowanie', { kwota: 50_000, karencjaDni: 90 }),
    covers('operacje', { status: 'wylaczone' }),
  ],
  zycieZdrowie: {
    pola: { szpitalStawkaDzien: field(100), szpitalStawkaPoWypadku: field(200) },
    zlamaniaTabela: [
      { opis: 'Złamanie ręki', procent: 2 },
      { opis: 'Oparzenie II stopnia', procent: 3 },
    ],
  },
}

function answerTo(opis: string, policy: Partial<Policy> = {}, cause?: 'choroba') {
  const stored = { insurer: 'Modrzew', number: '1', startDate: '2025-01-01', sumInsured: '100 000', ...policy }
  const lead = { id: 'l', name: 'Jan Lis', policies: [stored] } as Lead
  const asked = { ...nowyOpisZdarzenia(lead), data: '2026-03-10' }
  const said = opisz(cause ? ustaw(asked, { przyczyna: cause }) : asked, opis)
  const terms = { produkt: { id: 'p', name: 'Życie', owuUrl: '' }, dane, stan: 'ok' as const }
  const [{ stan, pozycje, razem }] = policzSwiadczenia(lead, zdarzenieZOpisu(said), { 'p0:1': terms })
  const found = pozycje.map(({ kod, stan: state, kwota }) => `${kod} ${state} ${kwota.max}`)
  return found.length > 0 ? [...found, `${razem.min}–${razem.max}`] : [stan]
}

const newPolicy = { startDate: '2026-02-24' }
const wife = { members: [{ name: 'Jan Lis' }, { name: 'Ewa Lis', relation: 'Żona' }] }
const dead = ['smierc nalezne 100000', '100000–100000']

test.each<[string, string[], Partial<Policy>?]>([
  ['Klient zmarł, zostawił żonę i dwoje dzieci', dead],
  ['Zmarł nagle, żona pyta, co jej się należy', dead],
  ['Dzwoniła żona, że klient nie żyje', dead],
  ['Po śmierci klienta została żona z synem', dead],
  ['Klientowi zmarła żona', ['smiercMalzonka nalezne 20000', '20000–20000']],
  ['Klient zgłasza śmierć żony', ['smiercMalzonka nalezne 20000', '20000–20000']],
  ['Żona klienta leżała 10 dni w szpitalu', ['inna_osoba']],
  ['Żona klienta leżała 10 dni w szpitalu', ['pobytWSzpitaluChoroba nalezne 1000', '1000–1000'], wife],
  ['Syn złamał rękę', ['inna_osoba']],
  [
    'złamał rękę na nartach, 4 dni w szpitalu',
    [
      'zlamaniaOparzenia nalezne 2000',
      'pobytWSzpitaluNw nalezne 800',
      'pobytWSzpitaluChoroba do_sprawdzenia 400',
      '2800–2800',
    ],
    newPolicy,
  ],
  ['Oparzył się wrzątkiem', ['zlamaniaOparzenia nalezne 3000', '3000–3000'], newPolicy],
  ['Trafił na 5 dni do szpitala', ['pobytWSzpitaluChoroba do_sprawdzenia 500', '0–500'], newPolicy],
  ['Zapalenie płuc, 5 dni w szpitalu', ['pobytWSzpitaluChoroba karencja 0', '0–0'], newPolicy],
  ['Miał zawał', ['powazneZachorowanie karencja 0', '0–0'], newPolicy],
  ['Miał zawał', ['powazneZachorowanie nalezne 50000', '50000–50000']],
  ['Miał zawał', ['powazneZachorowanie do_sprawdzenia 50000', '0–50000'], { startDate: '2022-05-01' }],
  ['Operacja kolana', ['operacje do_sprawdzenia null', '0–0'], { startDate: '2022-05-01' }],
  ['Jest niezdolny do pracy', ['do_sprawdzenia'], { startDate: '2022-05-01' }],
  ['Jest niezdolny do pracy', ['nie_obejmuje']],
])('%s: %j', (sentence, answer, policy) => expect(answerTo(sentence, policy)).toEqual(answer))

test('what the agent says of the cause counts, and words that are gone leave nothing behind', () => {
  expect(answerTo('złamał rękę', newPolicy, 'choroba')).toEqual(['zlamaniaOparzenia karencja 0', '0–0'])
  const asked = nowyOpisZdarzenia({ id: 'l', name: 'Jan Lis' } as Lead)
  const corrected = opisz(opisz(asked, 'Żona po wypadku, 5 dni w szpitalu'), 'Klient w szpitalu')
  expect(corrected).toMatchObject({ relacja: 'ubezpieczony', przyczyna: '', dni: '' })
})
