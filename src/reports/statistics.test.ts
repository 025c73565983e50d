import { describe, expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { wykryjPotrzeby } from './needWords'
import { zdrowieBiura } from './officeHealth'
import {
  callNotesInOffice,
  callNotesOf,
  indeksLudzi,
  osobaLeada,
  policzTelefony,
  prognozaMiesiaca,
  salesWithin,
  sellerOf,
} from './statistics'

test("a sale is the seller's, whoever has the client now, and after he has left only the office's", () => {
  const lead: Lead = {
    ...{ id: 'a', status: 'Polisa sprzedana', agentUid: 'anna', orgId: 'biuro' },
    activePolicy: { premium: '1.234,50 zł', soldAt: '2026-03-10', soldBy: 'jan' },
  }
  const [sale] = salesWithin(lead, Date.parse('2026-03-10T00:00'), Date.parse('2026-03-31T23:59'))
  const people = ['anna', 'jan'].map((id) => ({ id }))
  expect(sellerOf(sale, lead, indeksLudzi(people), 'biuro')?.id).toBe('jan')
  expect(sellerOf(sale, lead, indeksLudzi(people.slice(0, 1)), 'biuro')).toBeNull()
  expect(sellerOf(sale, lead, indeksLudzi(people.slice(0, 1)), 'inne')).toBeUndefined()
  expect(salesWithin(lead, Date.parse('2026-03-11T00:00'), Infinity)).toEqual([])
})

test("a lead is its owner's by uid, and by e-mail only without one", () => {
  const people = indeksLudzi([{ id: 'u1', email: 'Anna@Biuro.pl' }])
  expect(osobaLeada({ agentEmail: 'anna@biuro.pl' }, people)?.id).toBe('u1')
  expect(osobaLeada({ agentEmail: 'anna@biuro.pl', agentUid: 'gone' }, people)).toBeUndefined()
})

test('a call from before a client came into the office is none of its', () => {
  const history = ['2026-03-02T10:00', '2026-03-04T10:00'].map((date) => ({ type: 'call', date, content: '' }))
  const client = { id: 'a', history, cameFrom: { orgId: 'ind_anna', at: '2026-03-03T08:00' } } as Lead
  const march = { od: Date.parse('2026-03-01T00:00'), do: Date.parse('2026-03-31T23:59') }
  expect([callNotesOf(client, march).length, callNotesInOffice(client, march).length]).toEqual([2, 1])
})

describe('whose calls they were', () => {
  const at = (leadId: string, time: string) => ({ leadId, ms: Date.parse(`2026-03-02T${time}`) })
  const logged = (agentEmail: string, performedBy = agentEmail) => ({ ...at('a', '10:00'), agentEmail, performedBy })
  const note = (author: string, time = '10:45') => ({ ...at('a', time), author, agentEmail: 'Anna' })
  const day = { od: Date.parse('2026-03-02T00:00'), do: Date.parse('2026-03-02T23:59') }

  test.each([
    ['her own, noted twice', [logged('anna')], [note('anna', '10:20'), note('anna')], { anna: 2, maria: 0 }],
    ["a manager's call of her client", [logged('maria')], [note('maria', '10:05')], { anna: 0, maria: 1 }],
    ['noted by a manager alone', [], [note('maria')], { anna: 0, maria: 1 }],
    ['by whoever calls for her', [logged('anna', 'ewa')], [note('ewa')], { anna: 2, maria: 0 }],
    ['by somebody who has left', [logged('jan')], [note('jan', '10:05')], { anna: 0, maria: 0, jan: 1 }],
    [
      'by her, before she left and after',
      [logged('ola')],
      [note('ola', '09:00'), note('ola')],
      { anna: 0, maria: 0, ola: 2 },
    ],
    [
      'by her in the month in which she left, also what was only noted, but none from her next office',
      [logged('ola')],
      [
        { ...note('ola'), isFromOffice: true },
        { ...note('ola', '11:30'), isFromOffice: true },
        { ...note('ola', '12:00'), isFromOffice: false },
      ],
      { anna: 0, maria: 0, ola: 3 },
    ],
    ['from another office', [], [note('obcy')], { anna: 0, maria: 0 }],
    ['nobody knows by whom', [], [note('')], { anna: 1, maria: 0 }],
    [
      'yesterday, noted after midnight',
      [{ ...logged('anna'), ms: day.od - 1 }],
      [note('anna', '00:05')],
      { anna: 0, maria: 0 },
    ],
  ])('%s', (_which, calls, notes, told) => {
    expect(Object.fromEntries(policzTelefony(calls, notes, ['anna', 'maria'], day))).toEqual(told)
  })
})

test.each([
  ['umowa NA ŻYCIE dla właściciela firmy', ['life', 'business']],
  ['rakieta na zyciu', []],
  ['Rak, a potem złamanie', ['health', 'accident']],
])('"%s" speaks of %j', (text, needs) => {
  const found = wykryjPotrzeby(text)
  expect(Object.keys(found).filter((need) => found[need as keyof typeof found])).toEqual(
    ['health', 'accident', 'life', 'business'].filter((need) => (needs as string[]).includes(need)),
  )
})

test.each([
  ['2026-06-10T12:00', { dzienna: 1250, prognoza: 27_500, zostaloDni: 14, minioneDni: 8 }],
  ['2026-06-30T12:00', { dzienna: 455, prognoza: 10_000, zostaloDni: 0, minioneDni: 22 }],
  ['2026-08-01T12:00', { dzienna: 0, prognoza: 10_000, zostaloDni: 21, minioneDni: 0 }],
])('10 000 zł on %s foretell %o', (now, forecast) => {
  expect(prognozaMiesiaca(10_000, new Date(now))).toEqual(forecast)
})

test('the health of an office is judged by what is known', () => {
  expect(zdrowieBiura({}).wynik).toBeNull()
  expect(zdrowieBiura({ kontaktowalnosc: 45 }).wynik).toBe(100)
  expect(zdrowieBiura({ spotkaniaOdbyte: 1, spotkaniaNieodbyte: 1 }).wynik).toBe(11)
})
