/*
 * Builds meetings from spans of seconds, runs them through `policzMetryki` and checks the figures
 * near the limits where a rating or a count changes. `measure` fills in an ordinary meeting, so a
 * case names just what it is about. The last test turns the figures into lines for the prompt.
 */
import { expect, test } from 'vitest'
import { type MeetingRecord, metrykiDoPromptu, policzMetryki } from './meetingMetrics'
import type { Wypowiedz } from './segmenter'
import type { WpisRozmowy } from './transcript'

const spoken = (...seconds: [from: number, to: number][]): Wypowiedz[] =>
  seconds.map(([from, to]) => ({ start: from * 1000, koniec: to * 1000 }))
/**
 * The span lends the entry its `start` and `koniec`, in milliseconds; the speaker is always the
 * agent.
 */
const said = (tekst: string, from = 0, to = 1): WpisRozmowy => ({ kto: 'agent', tekst, ...spoken([from, to])[0] })

/**
 * The default is ten minutes with a minute of speech on each side, enough to be measured. A given
 * field replaces the default whole. `null` stands for a meeting that was too short.
 */
function measure(record: Partial<MeetingRecord>) {
  const meeting = { agent: spoken([0, 60]), klient: spoken([100, 160]), wpisy: [], czasMs: 600_000, ...record }
  const metrics = policzMetryki(meeting)
  if (metrics.zaKrotko) return null
  const row = (key: string) => metrics.pozycje.find(({ klucz }) => klucz === key)
  return { ...metrics, row }
}

// Each case misses one condition: 179 seconds is a second short of three minutes, and 40 + 19
// seconds of speech is a second short of one.
test.each<[string, Partial<MeetingRecord>]>([
  ['under three minutes', { czasMs: 179_000, klient: spoken([60, 120]) }],
  ['with less than a minute of speech', { agent: spoken([0, 40]), klient: spoken([50, 69]) }],
  ['without a word of the client', { klient: [] }],
])('a meeting %s is not measured', (_, record) => {
  expect(measure(record)).toBeNull()
})

test.each([
  [29, 'uwaga'],
  [55, 'dobrze'],
  [65, 'uwaga'],
  [66, 'zle'],
])('speaking %i%% of the time is rated "%s"', (share, ocena) => {
  // The client gets the other 100 - `share` seconds, so the seconds of the agent are also his
  // percentage.
  const metrics = measure({ agent: spoken([0, share]), klient: spoken([200, 300 - share]) })
  expect(metrics?.row('udzial')).toMatchObject({ wartosc: `${share}% czasu`, ocena })
})

test('a short "mhm" of the client breaks no monologue, a sentence does', () => {
  // The client's word falls around the gap from 30 to 32. If it breaks nothing, the monologue runs
  // from 0 to 75, or 1 min 15 s; if it does, the longest is 32 to 75, or 43 s.
  const agent = spoken([0, 30], [32, 75])
  const longest = (client: [number, number]) =>
    measure({ agent, klient: spoken(client, [100, 160]) })?.row('monolog')?.wartosc
  expect(longest([30.2, 30.7])).toBe('1 min 15 s')
  expect(longest([30.2, 31.4])).toBe('43 s')
})

// All five count as questions. "Ile" inside a "Czy" question doesn't make it open, and neither
// does "Ile" at the start when "prawda?" closes it.
test.each([
  ['Jak to wygląda u pana?', 1],
  ['A jak pani to widzi?', 1],
  ['Czy wie pan, ile to kosztuje?', 0],
  ['Ile to dla pana, prawda?', 0],
  ['Pasuje panu?', 0],
])('%s', (question, open) => {
  expect(measure({ wpisy: [said(question)] })?.pytania).toMatchObject({ wszystkie: 1, otwarte: open })
})

test('a repeated phrase is named once it is frequent, with a sentence that holds it', () => {
  // `minutes` is how long the agent speaks; the meeting itself stays at ten. Four times in six
  // minutes gives 0.67, shown as 0.7, while three times in one minute are too few and four in ten
  // too rare.
  const habit = (times: number, minutes: number) =>
    measure({
      agent: spoken([0, minutes * 60]),
      wpisy: [said(`Dzień dobry. ${'No tak. '.repeat(times)}`)],
    })?.nawyki
  expect(habit(3, 1)).toEqual([])
  expect(habit(4, 10)).toEqual([])
  expect(habit(4, 6)).toEqual([{ nazwa: '„no” na początku zdania', ile: 4, naMinute: 0.7, przyklad: 'No tak.' }])
})

// The agent's entry ends at second 60. A client who begins at 62.04 answers after 2 seconds, and
// one at 76.1 comes too late to count. In the last case the agent himself goes on after the price,
// so he is first, with 0 seconds.
test.each([
  ['Składka to 120 zł.', [62.04, 70], { ktoPierwszy: 'klient', sekund: 2 }],
  ['Składka to 120 zł.', [76.1, 80], undefined],
  ['Składka to 120 zł. To naprawdę niedużo za spokój.', [62, 70], { ktoPierwszy: 'agent', sekund: 0 }],
])('after "%s" the client speaks at %j', (text, client, moment) => {
  const record = { agent: spoken([50, 60]), klient: spoken(client as [number, number], [100, 160]) }
  const metrics = measure({ ...record, wpisy: [said(text, 50, 60)] })
  // An array must match in length too, so exactly one moment is expected.
  if (moment) expect(metrics?.cena).toMatchObject([moment])
  else expect(metrics?.cena).toEqual([])
})

test('the prompt gets the figures, and nothing of a meeting that was too short', () => {
  // 60 of the 160 seconds of speech are the agent's: 37.5%, rounded to 38.
  const metrics = policzMetryki({ agent: spoken([0, 60]), klient: spoken([100, 200]), wpisy: [], czasMs: 600_000 })
  expect(metrykiDoPromptu(metrics)).toContain(
    '- Ile mówiłeś: 38% czasu (norma: 35-55% całego spotkania; ocena: dobrze)',
  )
  expect(metrykiDoPromptu({ zaKrotko: true, czasMin: 1 })).toBe('')
})
