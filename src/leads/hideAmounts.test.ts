/*
 * Checks that the premium disappears from history entries while the rest of the text stays, for
 * sales, edited client data and changed policies.
 */
import { expect, test } from 'vitest'
import { changesEntry } from '@/core/leads/changesEntry'
import { withoutPremium } from './hideAmounts'
import { makeHistoryEntry } from '@/core/leads/leadHistory'

// The second text has hyphens of its own, and just the last part, ' - 600.00 PLN', goes. The third
// ends in a similar way but does not open with 'Polisa sprzedana: ', so it comes back whole.
test.each([
  [
    '🏆 SPRZEDAŻ: PZU - Dom. Składka: 100 PLN miesięcznie (rocznie: 1200.00 PLN). Czas: 1 lat(a).',
    '🏆 SPRZEDAŻ: PZU - Dom. Czas: 1 lat(a).',
  ],
  ['Polisa sprzedana: Warta Auto-Casco - Plus - 600.00 PLN', 'Polisa sprzedana: Warta Auto-Casco - Plus'],
  ['Zaciągnięto z pliku — klient ma już polisę (PZU - Dom)', 'Zaciągnięto z pliku — klient ma już polisę (PZU - Dom)'],
])('whoever may not see amounts reads of "%s" only "%s"', (content, shown) => {
  expect(withoutPremium(makeHistoryEntry('sold', content, 'ewa@biuro.pl')).content).toBe(shown)
})

test('nor does he read how a premium was changed', () => {
  const entry = changesEntry({ phone: '1', amount: '250' }, { phone: '2', amount: '300' }, 'ewa@biuro.pl')
  expect(withoutPremium(entry!).content).toBe('Zaktualizowano dane klienta.\nTelefon: „1” → „2”')
})

test('nor what a policy that somebody else has changed costs', () => {
  // Two premium lines stand in one entry, and both must go, not just the first.
  const text = 'Zmieniono polisę: PZU · Dom\nSkładka: 280 zł → 99 zł\nDodano polisę: PZU · OC\nSkładka: 500 zł'
  const entry = makeHistoryEntry('system', text, 'ewa@biuro.pl')
  expect(withoutPremium(entry).content).toBe('Zmieniono polisę: PZU · Dom\nDodano polisę: PZU · OC')
})
