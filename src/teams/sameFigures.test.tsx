// One small office, worked out by hand: whoever looks at its March must be told the same.
import { render, renderHook, waitFor } from '@testing-library/react'
import type { ReactElement } from 'react'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { MoneyFigures } from '@/calendar/home/MoneyFigures'
import type { CallEvent, Lead } from '@/core/records/lead'
import { timedCalls } from '@/reports/centre/callStats'
import { AgentRanking } from '@/reports/centre/AgentRanking'
import { reportFigures } from '@/reports/centre/reportFigures'
import { ReportsHeader } from '@/reports/centre/ReportsHeader'
import { getPrevStats, getReportStats, type ReportInput } from '@/reports/getReportStats'
import { drawManagementPdf } from '@/reports/pdf/managementPdf'
import { PdfSheet, zlozTekstPdf } from '@/reports/pdf/PdfSheet'
import { rankingCsv, zbudujRankingBiur, zsumujStrukture } from '@/reports/structure/structureRanking'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { soldInOffice } from '@/reports/statistics'
import { obliczWynikiZespolu } from '@/reports/team/teamResults'
import { TabelaWszystkichAgentow } from './organisation/TabelaWszystkichAgentow'
import { PulpitZespolu } from './panel/PulpitZespolu'
import { TabelaAgentow } from './panel/TabelaAgentow'
import { teamCsv } from './panel/teamCsv'
import { useOfficeMonth } from './panel/useOfficeMonth'
import { PrzegladBiur } from './structure/PrzegladBiur'

// Vitest moves this call above the imports, so whatever loads calls through this module gets an
// empty list from a promise that has already resolved.
vi.mock('@/reports/loadCalls', () => ({ loadCalls: () => Promise.resolve([]) }))

/**
 * Without an offset the text is read as local time, so it is noon on Wednesday 18 March in any
 * time zone. The weekdays from the 2nd to the 18th are 13, and 9 more follow in the month.
 */
const now = Date.parse('2026-03-18T12:00')
// Only Date is replaced. Real timers keep running, which waitFor needs in order to poll.
beforeAll(() => void vi.useFakeTimers({ now, toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

/**
 * The id doubles as the name, and the sales, calls and goals below refer to people by it.
 */
const people = ['Anna', 'Jan'].map((name) => ({
  ...{ id: name, email: `${name}@biuro.pl`, name, role: 'Doradca' as const, orgId: 'biuro' },
}))
/**
 * The id is made of agent and time, so two sales of one agent need different times. The history
 * adds one call that tells of a meeting held, at 09:00 on the day of the sale; each sale thus also
 * brings its month one call and one meeting, even when the policy was given up later.
 */
const sale = (agentUid: string, soldAt: string, premium: number, policyStatus = 'active') =>
  ({
    ...{ id: `${agentUid} ${soldAt}`, orgId: 'biuro', agentUid, agentEmail: `${agentUid}@biuro.pl` },
    ...{ status: 'Polisa sprzedana', createdAt: '2026-01-05', soldAt, amount: premium },
    activePolicy: { premium, policyStatus, soldAt, soldBy: agentUid },
    history: [{ id: 'h', date: `${soldAt.slice(0, 10)}T09:00`, type: 'call', content: 'Odbyto spotkanie' }],
  }) as Lead
const earlier = { premium: 300, soldAt: '2026-02-25', soldBy: 'Anna' }
/**
 * Kept apart because its policy is needed twice: as the active one and as the later entry of the
 * client's list of policies.
 */
const second = sale('Anna', '2026-03-02T10:00', 1000)
/**
 * March adds up to 1000 + 2000 + 500 + 400 = 3900 in 4 policies. The 9000 given up is left out,
 * and without the 400 still being processed 3500 in 3 policies are active. February holds 700 +
 * 300 = 1000.
 */
const leads = [
  // Bought in February too.
  { ...second, policies: [earlier, second.activePolicy!] },
  sale('Anna', '2026-03-18T10:00', 2000),
  sale('Jan', '2026-03-10T10:00', 500),
  // The insurer has not accepted it yet.
  sale('Jan', '2026-03-11T10:00', 400, 'processing'),
  sale('Jan', '2026-03-12T10:00', 9000, 'resignation'),
  // Up to the same day of February, and after it.
  sale('Jan', '2026-02-18T23:00', 700),
]
/**
 * Belongs to the first client and to Anna, whichever time and result are given.
 */
const call = (timestamp: string, wynik: string) =>
  ({ leadId: leads[0].id, agentUid: 'Anna', agentEmail: 'anna@biuro.pl', timestamp, wynik }) as CallEvent
// The first is the one that its client's history tells of as well.
const calls = [call('2026-03-02T09:10', 'odebral'), call('2026-03-05T09:10', 'nieodebral')]
/**
 * Together 6000, so 3900 sold is 65%.
 */
const goals = { Anna: 4000, Jan: 2000 }

/**
 * The input of the reports. Later tests spread it and change only the period, the people or the
 * leads.
 */
const scope: ReportInput = {
  ...{ reportPeriod: 'this_month', leads, people, user: { email: 'x' }, orgId: 'biuro' },
  ...{ isActuallyAdminMode: true, selectedAgentFilter: 'all' },
}
/**
 * The reports work out their numbers by one path and the team results below by another. Both get
 * the same leads, calls and moment, so a difference on a screen comes from the calculation and not
 * from the data.
 */
const figures = reportFigures(
  {
    ...{ stats: getReportStats(scope, now), prev: getPrevStats(scope, now), calls: timedCalls(calls) },
    ...{ period: 'this_month', isTeam: true, ownEmail: '' },
  },
  new Date(now),
)
/**
 * The rate of 10 percent turns 3000 and 900 into commissions of 300 and 90.
 */
const wynik = obliczWynikiZespolu({
  ...{ karty: leads, ludzie: people, orgId: 'biuro', zdarzenia: calls, cele: goals, stawka: 10, teraz: now },
})
/**
 * With no goal of its own the office is measured against the 6000 of its agents.
 */
const ranking = zbudujRankingBiur([{ orgId: 'biuro', nazwa: 'Lipowa', wynik, celBiura: null, blad: false }])
const sumy = zsumujStrukture(ranking)

const nothing = () => {}
/**
 * The amount is written out by hand and must stay the sum of the agents' goals above, or the
 * analytics centre would no longer show the same 65%.
 */
const goal = {
  ...{ docId: 'a', cel: 6000, isSumOfAgents: true, isOnDeviceOnly: false, hasFailed: false },
  ...{ miesiac: '2026-03', maySet: true, isGiven: false },
  ...{ choice: { wybrano: false, agent: null, zespol: true, agentUid: null, docId: 'a' }, setGoal: () => true },
}
const coach = { answers: {}, running: {}, ask: async () => {}, drop: nothing }
const month = { wynik, etykietaMiesiaca: 'marzec', otworzAgenta: nothing }

// Each row names a viewer, the screen they open and pieces of text that must appear on it. The
// forecast of 6600 is 3900 over 13 weekdays, 300 a day, times the 22 weekdays of March. Screens
// differ on purpose in what they call sold: the home screen gives the 3500 active and the 400 in
// processing separately, while the others lead with 3900.
test.each<{ who: string; screen: ReactElement; told: string[] }>([
  {
    who: 'the home screen',
    screen: (
      <MoneyFigures leads={leads} buyers={leads} isShown={soldInOffice('biuro')} rates={{}} onShowList={nothing} />
    ),
    told: ['Zrealizowane 3500 PLN', '3 polis', '1 polis +400 PLN'],
  },
  {
    who: 'the head of the analytics centre',
    screen: <ReportsHeader figures={figures} goal={goal} selectedAgentFilter="all" />,
    told: ['3900 PLN / 6000 PLN 65%', 'Prognoza: 6600 PLN', 'Dni rob.: 9', 'Przypis 3900 PLN 4 polis'],
  },
  {
    who: "the analytics centre's ranking",
    screen: <AgentRanking isTeam figures={figures} coach={coach} selected={null} onSelect={nothing} />,
    told: ['3000 PLN 3000', '900 PLN 500', '6 · 0 5/0', '3900 PLN 3500'],
  },
  {
    who: "the manager's dashboard",
    screen: (
      <PulpitZespolu
        {...month}
        sygnaly={[]}
        wiesci={[]}
        celBiura={null}
        stawkaPoprzednia={10}
        otworzKandydata={nothing}
        idzDo={nothing}
      />
    ),
    told: [
      ...['3900 zł z 6000 zł', 'Prognoza na koniec miesiąca: 6600 zł', 'dni roboczych: 9', 'celu 65%'],
      ...['Polisy sprzedane 4', 'Spotkania odbyte 5 6 telefonów'],
    ],
  },
  {
    who: "the manager's table of agents",
    screen: <TabelaAgentow {...month} onRaportyAgenta={nothing} />,
    told: ['3000 zł 300 zł', '900 zł 90 zł', 'Razem zespół 65% 3900 zł 390 zł 4', '6 tel. · 5 spotk.'],
  },
  {
    who: "the director's overview",
    screen: (
      <PrzegladBiur
        S={{ ranking, sumy, sygnaly: [] } as Partial<WynikiStruktury> as WynikiStruktury}
        etykieta="marzec"
        biezacy
        userOrgId={null}
        otworzBiuro={nothing}
      />
    ),
    told: ['3900 zł z 6000 zł', 'Lipowa 3900 zł 4 6 5 65%', 'Razem struktura 3900 zł 4 6 5 65%'],
  },
])('$who', ({ screen, told }) => {
  // Neighbouring elements run together in textContent, so blanks are taken out of both sides
  // before comparing.
  const text = withoutBlanks(render(screen).container.textContent)
  for (const words of told) expect(text).toContain(withoutBlanks(words))
})

test('the files', async () => {
  // A dot does not match a line break, so Anna's line must come directly before Jan's. After goal,
  // premium and commission come policies, calls and meetings: 2, 3, 2 for her and 2, 3, 3 for him.
  expect(teamCsv(wynik)).toMatch(/"4000";"3000";"300";"2";"3";"2";.*\r\n.*"2000";"900";"90";"2";"3";"3";/)
  // The last two columns are February up to the 18th and the change against it: (3900 - 700) / 700
  // is 457%.
  expect(rankingCsv(ranking, sumy)).toContain('"Lipowa";"3900";"4";"6";"5";"2";"2";"6000";"65";"700";"457"')

  // The spy still lets the real method draw. It only records the texts, which are joined in the
  // order of drawing, so an expected piece with bars in it also fixes which texts follow each
  // other.
  const drawn = vi.spyOn(PdfSheet.prototype, 'text')
  await drawManagementPdf(figures, 'this_month', 'pl', new Date(now))
  const pdf = drawn.mock.calls.map(([text]) => zlozTekstPdf(text)).join('|')
  drawn.mockRestore()
  for (const words of [
    ...['POLISY AKTYWNE|3 500 PLN|Potwierdzone polisy: 3', 'WSZYSTKIE SPRZEDAZE|3 900 PLN|Sprzedaze bez rezygnacji: 4'],
    ...['|5|Odbyte|', 'Prognoza na koniec miesiaca|6 600 PLN|Pozostale dni robocze|9', '|6/0|5/0|4|3 900|3 500|'],
    '|6|Aktywnosc|',
  ])
    expect(pdf).toContain(words)
})

// Two different Februaries: the whole month has 700 + 300, while up to the 18th only the 700
// counts. That sale was made at 23:00, later in the day than the noon of now, so the comparison
// goes by day and not by hour.
test('the month before, whole and up to the same day', () => {
  const { poprzedni, poprzedniDoDnia } = wynik.razem
  expect(figures.prev).toMatchObject({ totalPremium: 700, salesCount: 1 })
  expect(poprzedni).toEqual({ skladka: 1000, polisy: 2 })
  expect([poprzedniDoDnia.skladka, ranking[0].poprzednia]).toEqual([700, 700])
})

test('what people have sold and whom they have met who are no longer here stands in the sums, in no row', () => {
  // Only Anna is left. Jan's sales of 500 and 400 then make up the 900 of those who have gone,
  // while the total stays 3900.
  const ludzie = people.slice(0, 1)
  const month = obliczWynikiZespolu({ karty: leads, ludzie, orgId: 'biuro', zdarzenia: calls, teraz: now })
  const offices = zbudujRankingBiur([{ orgId: 'biuro', nazwa: 'Lipowa', wynik: month, celBiura: null, blad: false }])
  const S: Partial<WynikiStruktury> = {
    ...{ listaBiur: ['biuro'], nazwaBiura: () => 'Lipowa', sumy: zsumujStrukture(offices) },
    wyniki: { biuro: { wynik: month, celBiura: null } },
  }
  const { container } = render(
    <>
      <TabelaAgentow wynik={month} etykietaMiesiaca="marzec" otworzAgenta={nothing} onRaportyAgenta={nothing} />
      <TabelaWszystkichAgentow S={S as WynikiStruktury} etykieta="marzec" biezacy wybierz={nothing} userOrgId={null} />
    </>,
  )
  const text = withoutBlanks(container.textContent)
  // The total line holds 3 calls, which are Anna's, but all 5 meetings, Jan's 3 among them.
  expect(text).toContain(withoutBlanks('Razem zespół w tym osoby, które odeszły: 900 zł'))
  expect(text).toContain(
    withoutBlanks('Razem cała organizacja w tym osoby, które odeszły: 900 zł 3900 zł 6600 zł 4 3 tel. · 5 spotk.'),
  )
  // A copy of Anna's second sale, moved to another office and to somebody outside the list. Its
  // meeting would make 6 if it were counted here.
  const lent: Lead = { ...leads[1], id: 'lent', orgId: 'inne', agentUid: 'Ewa', agentEmail: 'Ewa@inne.pl' }
  const stats = getReportStats({ ...scope, people: ludzie, leads: [...leads, lent] }, now)
  expect([stats.meetingsHeld, month.razem.spotkania]).toEqual([5, 5])
})

const office = { orgId: 'biuro', email: '', office: null, people, cele: null, teraz: now }

// The panel counts months from now and the reports name the period, so each row pairs the two. The
// month before is taken whole here: 700 + 300.
test.each([
  [0, 'this_month', { ile: 4, skladka: 3900 }],
  [-1, 'last_month', { ile: 2, skladka: 1000 }],
] as const)('by product, %i months from now', (przesuniecie, reportPeriod, sold) => {
  const { result } = renderHook(() => useOfficeMonth({ ...office, karty: leads, przesuniecie }))
  // Read straight after the first render, without waiting for the calls to load.
  expect(result.current.sprzedaz?.razem).toEqual(sold)
  expect(getReportStats({ ...scope, reportPeriod }, now).sprzedazProdukty?.razem).toEqual(sold)
})

test('an open panel keeps its results while a new month begins, and what is typed into it', async () => {
  const open = { ...office, cele: [], karty: leads, przesuniecie: 0 }
  const { result, rerender } = renderHook(useOfficeMonth, { initialProps: open })
  // The results are null at first, until the calls have been loaded.
  await waitFor(() => expect(result.current.wynik).not.toBeNull())
  rerender({ ...open, teraz: Date.parse('2026-04-01T00:01') })
  // No waiting here: the new month must show its zero at once instead of falling back to null.
  expect(result.current.wynik?.razem.skladka).toBe(0)
  rerender({ ...open, orgId: 'other' })
  // Another office must not see the former one's results, not even for one render.
  expect(result.current.wynik).toBeNull()
})

test('a closed month stays as it was after a further sale, a correction and a hand-over', () => {
  const [client, ...others] = leads
  const further = { premium: 5000, soldAt: '2026-03-18T11:00', soldBy: 'Jan' }
  // The client now belongs to Jan, has a third policy sold by him, and the February policy has
  // become the active one. None of this may move the 300 away from Anna, who sold it.
  const changed: Lead = {
    ...{ ...client, phone: '600 100 200', agentUid: 'Jan', agentEmail: 'Jan@biuro.pl', soldAt: further.soldAt },
    ...{ policies: [...client.policies!, further], activePolicy: client.policies![0] },
  }
  // Reads February by both paths, first the team's list and then the report's agents. Their orders
  // differ, which is why Jan comes first in one half and Anna in the other.
  const february = (karty: Lead[]) => {
    const { lista } = obliczWynikiZespolu({ karty, ludzie: people, orgId: 'biuro', teraz: now, przesuniecie: -1 })
    const { agentStats } = getReportStats({ ...scope, leads: karty, reportPeriod: 'last_month' }, now)
    return [
      ...lista.map(({ osoba, skladka }) => `${osoba.name} ${skladka}`),
      ...Object.values(agentStats).map(({ name, premium }) => `${name} ${premium}`),
    ]
  }
  expect(february([changed, ...others])).toEqual(['Jan 700', 'Anna 300', 'Anna 300', 'Jan 700'])
  // The expectation above fixes the amounts; this one shows that the untouched leads give the
  // same.
  expect(february(leads)).toEqual(february([changed, ...others]))
})

/**
 * Also removes the non-breaking spaces that number formats put between thousands, since \s matches
 * them.
 */
function withoutBlanks(text: string): string {
  return text.replace(/\s/g, '')
}
