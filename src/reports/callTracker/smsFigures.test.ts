import { expect, test } from 'vitest'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import type { TrackedCall } from './callFigures'
import { sentSms, smsEffect, smsText } from './smsFigures'

const entry = (date: string, type: HistoryEntry['type'], content: string) => ({
  ...{ id: date, date: `2026-03-${date}`, type, content, user: 'anna@biuro.pl' },
})
const call = (time: string) => ({ wynik: 'odebral', ms: Date.parse(`2026-03-${time}`) }) as TrackedCall

function effectOf(statuses: HistoryEntry[], calls: TrackedCall[] = []) {
  const history = [entry('02T10:00', 'email', '💬 WYSŁANO WIADOMOŚĆ SMS (Pilot): Dzień dobry'), ...statuses]
  const [sms] = sentSms([{ id: 'a', history } as Lead], 'anna@biuro.pl')
  return smsEffect(sms, calls)
}

test('what follows within two days counts as the effect of a message', () => {
  expect(effectOf([], [call('04T10:00')])).toMatchObject({ answered: true, rose: false })
  expect(effectOf([], [call('04T10:01')])).toBeNull()
  const before = entry('01T10:00', 'status', 'Status zmieniony na: Nowy')
  expect(effectOf([before, entry('03T10:00', 'status', 'Zmieniono status na Umówiony. Jutro o 10')])).toMatchObject({
    ...{ rose: true, before: 'Nowy', after: 'Umówiony' },
  })
  expect(effectOf([before, entry('03T10:00', 'status', 'Zmieniono status na: Nowy (z tablicy)')])).toBeNull()
})

test('only the message itself is shown', () => {
  expect(smsText('💬 WYSŁANO WIADOMOŚĆ SMS (Pilot): Dzień dobry')).toBe('Dzień dobry')
  expect(smsText('x'.repeat(120))).toHaveLength(101)
})
