import { expect, test } from 'vitest'
import { getLeadRiskFlags } from './leadRisk'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'

const now = new Date('2026-03-21T12:00')
const history = [
  { id: 'a', type: 'note', date: '2026-03-11T10:00', content: '' },
  { id: 'b', type: 'system', date: '2026-03-20T10:00', content: '' },
] as const

/** KELVO plans it by itself. */
const callIn = (date: string) => ({ id: 'm', date, source: 'opportunity' })

test.each<[Partial<Lead>, string[]]>([
  [{ status: 'Nowy', amount: '500', history: [...history] }, ['warning 🔇 Cisza 10 dni']],
  [
    { status: 'Kontakt', amount: '12 500,00', history: [...history] },
    ['critical 💰 Cisza 10 dni', 'warning 🎯 Brak kolejnego kroku'],
  ],
  [{ status: 'Nowy', lastContactAt: '2026-03-01T10:00' }, ['critical 🔇 Cisza 20 dni']],
  [{ status: 'Kontakt', history: [...history], meetings: [{ id: 'm', date: '2026-03-21' }] }, []],
  [{ status: 'Nowy', history: [...history], meetings: [callIn('2029-03-01')] }, ['warning 🔇 Cisza 10 dni']],
  [{ status: 'Nowy', history: [...history], meetings: [callIn('2026-04-15')] }, []],
  [{ status: 'Nowy', history: [...history], meetings: [{ ...callIn('2026-06-15'), editedAt: '2026-03-20' }] }, []],
  [{ status: 'Polisa sprzedana', history: [...history] }, []],
])('case %# is flagged', (lead, flags) => {
  expect(getLeadRiskFlags(lead, translate, now).map(({ level, icon, label }) => `${level} ${icon} ${label}`)).toEqual(
    flags,
  )
})
