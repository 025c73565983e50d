import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { OfficeTask } from '@/core/records/secretariat'
import { newOfficeTask } from '@/core/secretariat/newOfficeTask'
import { nowIso } from '@/core/time/today'
import { TasksBar } from './TasksBar'

const { records } = vi.hoisted(() => ({ records: [] as Stored<OfficeTask>[] }))
vi.mock('../officeLists', () => ({ useAssistantTasks: () => ({ records }) }))

const at = nowIso()
const messages = [{ id: 'm', at, byEmail: 'jan@x.pl', byName: 'Jan', text: 'Gdzie jest oryginał?' }]
const order = newOfficeTask({ orgId: 'biuro', bossUid: 'jan', bossEmail: 'jan@x.pl', title: 'Odbierz umowę' })

test.each([
  ['that she has in hand', { claimedBy: 'ala@x.pl' }, true],
  ['that she has ended', { claimedBy: 'ala@x.pl', status: 'done' }, true],
  ['that was hers alone, and which she refused', { assistantUid: 'ala', status: 'rejected' }, true],
  ['that he had taken back before', { status: 'cancelled', doneAt: '2026-12-30' }, true],
  ['that he takes back', { status: 'cancelled', doneAt: '9999' }, false],
  ['that a colleague has ended', { claimedBy: 'ewa@x.pl', status: 'done' }, false],
  [
    'that she has ended, once she has read it',
    { assistantUid: 'ala', status: 'done', unreadForAssistant: false },
    false,
  ],
] as const)('she hears what her adviser writes about an order %s', (_, fields, isTold) => {
  records.splice(0, records.length, { ...order, id: 'z', messages, unreadForAssistant: true, ...fields })
  render(<TasksBar user={{ uid: 'ala', email: 'ala@x.pl' }} bossUids={['jan']} onGoToTasks={() => {}} />)
  expect(screen.queryByText('„Gdzie jest oryginał?”') !== null).toBe(isTold)
  const isCancelled = 'status' in fields && fields.status === 'cancelled'
  expect(screen.queryByText('Zlecenie odwołane') !== null, 'and that it was taken back').toBe(isCancelled)
})
