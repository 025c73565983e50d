import { expect, test } from 'vitest'
import type { CallEvent, Lead } from '@/core/records/lead'
import { timedCalls } from './centre/callStats'
import { reportFigures } from './centre/reportFigures'
import { getPrevStats, getReportStats, type ReportInput } from './getReportStats'
import { computeMoneySummary } from './moneySummary'
import { zbudujRankingBiur } from './structure/structureRanking'
import { obliczWynikiZespolu } from './team/teamResults'

// One office, worked out by hand: March brought 3 policies of 1000, 2000 and 500 zł, February up to the 18th one of 700.
const now = Date.parse('2026-03-18T12:00')
const people = [
  { id: 'anna', email: 'anna@biuro.pl', name: 'Anna', role: 'Doradca', orgId: 'biuro' },
  { id: 'jan', email: 'jan@biuro.pl', name: 'Jan', role: 'Doradca', orgId: 'biuro' },
]
const sale = (agentUid: string, soldAt: string, premium: number): Lead => ({
  ...{
    id: `${agentUid} ${soldAt}`,
    orgId: 'biuro',
    agentUid,
    agentEmail: `${agentUid}@biuro.pl`,
    createdAt: '2026-01-05',
  },
  ...{ status: 'Polisa sprzedana', soldAt, amount: premium, activePolicy: { premium } },
  history: [{ id: 'h', date: `${soldAt.slice(0, 10)}T09:00`, type: 'call', content: 'Odbyto spotkanie' }],
})
const leads = [
  sale('anna', '2026-03-02T10:00', 1000),
  sale('anna', '2026-03-18T10:00', 2000),
  sale('jan', '2026-03-10T10:00', 500),
  sale('jan', '2026-02-18T23:00', 700),
]
const calls = [
  // Beside the note of the same conversation, and one that nobody noted.
  {
    leadId: leads[0].id,
    agentUid: 'anna',
    agentEmail: 'anna@biuro.pl',
    timestamp: '2026-03-02T09:10',
    wynik: 'odebral',
  },
  {
    leadId: leads[0].id,
    agentUid: 'anna',
    agentEmail: 'anna@biuro.pl',
    timestamp: '2026-03-05T09:10',
    wynik: 'odebral',
  },
] as CallEvent[]

test('home screen, analytics centre, team panel and structure tell the same of one month', () => {
  const scope: ReportInput = {
    ...{ reportPeriod: 'this_month', leads, isActuallyAdminMode: true, selectedAgentFilter: 'all' },
    ...{ user: { email: 'x' }, people },
  }
  const centre = reportFigures(
    {
      ...{ stats: getReportStats(scope, now), prev: getPrevStats(scope, now), calls: timedCalls(calls) },
      ...{ period: 'this_month', isTeam: true, ownEmail: '' },
    },
    new Date(now),
  )
  const wynik = obliczWynikiZespolu({ karty: leads, ludzie: people, orgId: 'biuro', zdarzenia: calls, teraz: now })
  const [office] = zbudujRankingBiur([{ orgId: 'biuro', nazwa: 'Biuro', wynik, celBiura: null, blad: false }])

  expect(computeMoneySummary({ currentLeads: leads }, new Date(now))).toMatchObject({ soldTotal: 3500, countSold: 3 })
  expect(centre.stats).toMatchObject({ totalPremium: 3500, salesCount: 3, meetingsHeld: 3 })
  expect(centre.team).toMatchObject({ premium: 3500, calls: 4 })
  expect(wynik.razem).toMatchObject({ skladka: 3500, polisy: 3, spotkania: 3, telefony: 4 })
  expect(office).toMatchObject({
    skladka: 3500,
    polisy: 3,
    spotkania: 3,
    telefony: 4,
    poprzednia: 700,
    zmianaProc: 400,
  })
  expect(centre.forecast.projectedEOM).toBe(office.prognoza)
  expect(centre.agents.map(({ premium }) => premium)).toEqual(wynik.lista.map(({ skladka }) => skladka))
})
