import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { wykryjPotrzeby } from './needWords'
import { zdrowieBiura } from './officeHealth'
import { indeksLudzi, osobaLeada, policzTelefony, prognozaMiesiaca, salesWithin, sellerOf } from './statistics'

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

test('a call that was logged and noted is one call', () => {
  const at = (leadId: string, time: string) => ({ leadId, ms: Date.parse(`2026-03-02T${time}`) })
  const notes = [at('a', '10:20'), at('a', '10:45'), at('b', '10:00')]
  expect(policzTelefony([at('a', '10:00')], notes)).toBe(3)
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
