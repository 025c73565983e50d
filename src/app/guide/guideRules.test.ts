import { expect, test } from 'vitest'
import { type LeadFields, withLeadDefaults } from '@/core/records/lead'
import { emptyNewLead } from '@/leads/emptyForms'
import type { Root } from '../root'
import showsChecklist from '../windows/checklist.when'
import { guideDemoLead, inPlaceOfDemoLead, withDemoLead, withoutDemoLead } from './guideDemoLead'
import { sectionsOf } from './guideStep'
import { formatGuideDuration, groupTopics } from './guideTopics'
import { isRecentAccount, onboardingTasks } from './onboardingTasks'
import { coversInCorner, panelWidth } from './panelPlace'

test('a name that comes back is a new section of the tour, but the same group of the menu', () => {
  const steps = ['a', 'a', 'b', 'a'].map((section, place) => ({
    section,
    file: `${place}`,
    menuLabel: '',
    caption: '',
  }))
  expect(sectionsOf(steps).map(({ name, from, to }) => `${name} ${from}-${to}`)).toEqual(['a 0-1', 'b 2-2', 'a 3-3'])
  expect(groupTopics(steps, ['3'])).toMatchObject([
    { name: 'a', topics: [{ index: 0, isWatched: false }, { index: 1 }, { index: 3, isWatched: true }] },
    { name: 'b' },
  ])
})

test.each([
  [[{}], ''],
  [[{ dur: 25 }], 'poniżej minuty'],
  [[{ dur: 60 }, {}, { dur: 35 }], '2 min'],
])('the length of %j reads "%s"', (topics, text) => {
  expect(formatGuideDuration(topics)).toBe(text)
})

test('the sample person neither overwrites nor erases what was typed, nor mixes with it', () => {
  const typed = { ...emptyNewLead, email: 'ewa@example.com' }
  expect(withDemoLead(typed)).toBe(typed)

  const filled = withDemoLead({ ...emptyNewLead, address: 'Polna 1' })
  expect(filled).toMatchObject(guideDemoLead)
  expect(withoutDemoLead(filled)).toEqual({ ...emptyNewLead, address: 'Polna 1' })

  const spoken = inPlaceOfDemoLead((form) => ({ ...form, name: 'Ewa' }))(filled)
  expect(spoken).toEqual({ ...emptyNewLead, address: 'Polna 1', name: 'Ewa' })
  const sameName = { ...emptyNewLead, name: guideDemoLead.name }
  expect(inPlaceOfDemoLead((form) => ({ ...form, phone: '601' }))(sameName)).toEqual({ ...sameName, phone: '601' })
})

test('the panel fits the screen and knows what it would cover', () => {
  const screen = { width: 1440, height: 900 }
  const panel = { width: 300, height: 400 }
  expect([screen, { width: 390, height: 844 }].map((one) => panelWidth('auto', one))).toEqual([270, 200])
  expect(coversInCorner({ left: 1016, top: 600, width: 100, height: 30 }, panel, screen)).toBe(true)
  expect(coversInCorner({ left: 1015, top: 600, width: 100, height: 30 }, panel, screen)).toBe(false)
  expect(coversInCorner({ left: 1200, top: 20, width: 100, height: 30 }, panel, screen)).toBe(false)
})

const entry = (content: string) => ({ id: '1', date: '2026-09-17T10:00:00Z', type: 'system' as const, content })
const meeting = { id: 'm', date: '2026-09-18', time: '10:00', topic: 'Spotkanie' }

test.each<[string, LeadFields & { lastHistoryEntry?: ReturnType<typeof entry> }, string[]]>([
  ['a sample client', { isDemo: true, lastHistoryEntry: entry('Oferta'), meetings: [meeting] }, ['schedule_meeting']],
  ['a client just added', { lastHistoryEntry: entry('DODANO RĘCZNIE. Agent: Ola.') }, ['add_client']],
  ['a client with a note', { lastHistoryEntry: entry('Czeka na ofertę') }, ['add_client', 'add_note']],
  ['a meeting that is over', { meetings: [{ ...meeting, completed: true }] }, ['add_client']],
])('the checklist with %s', (_name, fields, ticked) => {
  const email = 'ola@kelvo.example'
  const crmUsers = [
    { email, orgId: 'biuro' },
    { email: 'obcy@kelvo.example', orgId: 'inne' },
  ]
  const leads = [withLeadDefaults({ id: 'lead', ...fields })]
  const tasks = onboardingTasks({
    email,
    leads,
    crmUsers,
    userOrgId: 'biuro',
    usesAi: false,
    addsColleagues: true,
  })
  expect(tasks.filter(({ done }) => done).map(({ id }) => id)).toEqual(ticked)
})

test.each([
  [undefined, true],
  ['2026-09-10T12:00:00Z', true],
  ['2026-09-10T11:59:59Z', false],
])('an account from %s is in its first week: %s', (createdAt, isRecent) => {
  expect(isRecentAccount({ createdAt }, new Date('2026-09-17T12:00:00Z'))).toBe(isRecent)
})

test('after the first week, no congratulations come and go with what the AI reads', () => {
  const root = { leadsLoaded: true, isAiProcessing: true, user: { createdAt: '2020-01-01T12:00:00Z' } }
  expect(showsChecklist(root as Root)).toBe(false)
})
