import { beforeEach, expect, test, vi } from 'vitest'
import { msPerDay } from '@/core/time/days'
import { askOnce } from './askOnce'
import { briefingKey, coachKey, forgetAllAdvice, keepAnswer, keptAnswer, pruneAdvice } from './keptAdvice'

const now = Date.parse('2026-03-20T10:00:00Z')
const keys = () => Object.keys(localStorage).toSorted()

beforeEach(() => localStorage.clear())

test('an answer serves for 24 hours, and only the client that it speaks of', () => {
  keepAnswer(briefingKey('jan', 'm'), { goal: 'a' }, now)
  expect(keptAnswer(briefingKey('jan', 'm'), now + msPerDay - 1)).toEqual({ goal: 'a' })
  expect(keptAnswer(briefingKey('jan', 'm'), now + msPerDay)).toBeNull()
  expect(keptAnswer(briefingKey('ewa', 'm'), now)).toBeNull()
})

test('pruning takes what is old or unreadable, and signing out every answer', () => {
  const yesterday = now - msPerDay
  keepAnswer(briefingKey('jan', 'old'), {}, yesterday)
  keepAnswer(coachKey('u', yesterday), {}, yesterday)
  keepAnswer(briefingKey('jan', 'new'), {}, now - 1)
  keepAnswer(coachKey('u', now), {}, now - 1)
  for (const key of [
    'kelvo_briefing_broken',
    'kelvo_coach_shown_u_2026-03-19',
    'kelvo_coach_shown_u_2026-03-20',
    'theme',
  ]) {
    localStorage.setItem(key, '1')
  }

  pruneAdvice(now)
  expect(keys()).toEqual([
    'kelvo_briefing_jan_new',
    'kelvo_coach_shown_u_2026-03-20',
    'kelvo_coach_u_2026-03-20',
    'theme',
  ])
  forgetAllAdvice()
  expect(keys()).toEqual(['kelvo_coach_shown_u_2026-03-20', 'theme'])
})

test('two askers share one question, and only an answer is kept', async () => {
  const generate = vi.fn(async () => ({ answer: { goal: 'a' } }))
  await Promise.all([askOnce(briefingKey('jan', 'm'), generate), askOnce(briefingKey('jan', 'm'), generate)])
  await askOnce(briefingKey('jan', 'refused'), async () => ({ answer: null, notice: 'Wyłączone' }))
  expect(generate).toHaveBeenCalledOnce()
  expect(keys()).toEqual(['kelvo_briefing_jan_m'])
})
