// Measures how the agent led a meeting. The wording is data: it goes into the summary's prompt as it stands.
import {
  doDziesiatych,
  type MomentCeny,
  momentyCeny,
  type PytaniaAgenta,
  pytaniaAgenta,
  powtarzaneZwroty,
  type ZwrotAgenta,
} from './agentWords'
import type { Wahania } from './hesitation'
import type { Wypowiedz } from './segmenter'
import { czasWOknie, monologiAgenta, sumaCzasu, wejsciaWSlowo } from './talkTimes'
import type { WpisRozmowy } from './transcript'

/**
 * From best to worst. The price row gives no 'zle' and the habits row no 'dobrze'.
 */
export type OcenaMetryki = 'dobrze' | 'uwaga' | 'zle'

export interface PozycjaMetryki {
  klucz: string
  etykieta: string
  wartosc: string
  norma: string
  ocena: OcenaMetryki
  objasnienie: string
}

export interface ZmierzoneSpotkanie {
  /**
   * Left out by policzMetryki when a meeting was measured, so testing it for truth is enough to
   * tell the two shapes of MetrykiSpotkania apart.
   */
  zaKrotko?: false
  czasMin: number
  /** The agent's share of all speech, in per cent. */
  udzial: number
  /** The same in the first half, which belongs to the client's needs. */
  udzialDiagnoza: number
  /**
   * Whole seconds, for display. The rating of the monologue row works on the unrounded
   * milliseconds.
   */
  najdluzszyMonologS: number
  przerwania: number
  pytania: PytaniaAgenta
  cena: MomentCeny[]
  nawyki: ZwrotAgenta[]
  /**
   * Zero also when no hesitation measurement was handed in, so zero alone does not show that the
   * sound was examined.
   */
  wahania: number
  pozycje: PozycjaMetryki[]
}

export type MetrykiSpotkania = { zaKrotko: true; czasMin: number } | ZmierzoneSpotkanie

export interface MeetingRecord {
  agent: readonly Wypowiedz[]
  klient: readonly Wypowiedz[]
  /** Without echoes. */
  wpisy: readonly WpisRozmowy[]
  /**
   * May fall short of the last utterance's end; policzMetryki then goes by the utterances.
   */
  czasMs: number
  wahania?: Wahania
}

const minuteMs = 60_000
const shortestMeetingMs = 3 * minuteMs
const leastSpeechMs = minuteMs
/**
 * Serves twice: as the upper limit for 'dobrze' and as the bar above which a monologue is counted
 * as long.
 */
const longMonologueMs = 90_000

/**
 * isGood is asked first, so isPassable may be a looser test that covers the good range too. A
 * share of 60% fails 30-55 but passes "up to 65" and gives 'uwaga'; 70% fails both and gives
 * 'zle'.
 */
export function ocenaMetryki(isGood: boolean, isPassable: boolean): OcenaMetryki {
  return isGood ? 'dobrze' : isPassable ? 'uwaga' : 'zle'
}

/**
 * Takes the raw times first, turns them into figures, and builds the display rows from those same
 * figures, so the numbers and the rows cannot disagree. Rates are taken from unrounded times, not
 * from czasMin.
 */
export function policzMetryki({ agent, klient, wpisy, czasMs, wahania }: MeetingRecord): MetrykiSpotkania {
  // Looks at all utterances because neither list is assumed to be sorted; the starting 0 covers
  // two empty lists.
  const lastEnd = [...agent, ...klient].reduce((latest, { koniec }) => Math.max(latest, koniec), 0)
  const duration = Math.max(czasMs, lastEnd)
  const czasMin = Math.round(duration / minuteMs)
  const [agentMs, clientMs] = [sumaCzasu(agent), sumaCzasu(klient)]
  // Both bars must be cleared: ten minutes with only 50 seconds of speech between the two still
  // count as too short. This also keeps the divisor of the overall share above zero.
  const isTooShort = duration < shortestMeetingMs || agentMs + clientMs < leastSpeechMs
  // Without any speech of the client the share would be 100% and the ratings would say nothing
  // about how the meeting was led.
  if (isTooShort || klient.length === 0) return { zaKrotko: true, czasMin }

  // Whole per cent of the two speakers' time, silence left out: 12 minutes against 8 give 60. Two
  // zeros would give NaN, so callers must rule that out first.
  const share = (own: number, other: number) => Math.round((100 * own) / (own + other))
  const udzial = share(agentMs, clientMs)
  const [agentFirst, clientFirst] = [czasWOknie(agent, duration / 2), czasWOknie(klient, duration / 2)]
  // If nobody spoke in the first half there is nothing to divide, and the share of the whole
  // meeting stands in.
  const udzialDiagnoza = agentFirst + clientFirst > 0 ? share(agentFirst, clientFirst) : udzial

  const monologues = monologiAgenta(agent, klient)
  // The 0 matters when the agent has no monologue: Math.max of nothing is -Infinity.
  const longest = Math.max(0, ...monologues)
  const przerwania = wejsciaWSlowo(agent, klient)
  // Only the agent's entries count towards questions, habits and price. They must come without
  // echoes, or the client's words picked up by the microphone would be counted as the agent's.
  const ofAgent = wpisy.filter(({ kto }) => kto === 'agent')
  // At least half a minute, so that an agent who hardly spoke gets no absurd rates. Three
  // hesitations in 6 seconds give 6 a minute instead of 30, and zero speech causes no division by
  // zero.
  const speakingMinutes = Math.max(agentMs / minuteMs, 0.5)
  const pytania = pytaniaAgenta(ofAgent)
  const nawyki = powtarzaneZwroty(ofAgent, speakingMinutes)
  const cena = momentyCeny(ofAgent, agent, klient)
  const hesitations = wahania?.liczba ?? 0

  // The order of the rows is the order in which the prompt lists them. Habits, hesitations and
  // price get a row only when something was found. Interruptions are scaled to ten minutes of the
  // whole meeting, silence included: 4 in 32 minutes are 1.25 before rounding. Hesitations are
  // scaled to the agent's own speaking time.
  return {
    czasMin,
    udzial,
    udzialDiagnoza,
    najdluzszyMonologS: Math.round(longest / 1000),
    przerwania,
    pytania,
    cena,
    nawyki,
    wahania: hesitations,
    pozycje: [
      shareRow(udzial),
      diagnosisRow(udzialDiagnoza),
      monologueRow(longest, monologues.filter((length) => length > longMonologueMs).length),
      interruptionsRow(przerwania, doDziesiatych((przerwania * 10) / (duration / minuteMs))),
      questionsRow(pytania),
      ...(nawyki.length > 0 ? [habitsRow(nawyki)] : []),
      ...(hesitations > 0 ? [hesitationsRow(hesitations, doDziesiatych(hesitations / speakingMinutes))] : []),
      ...(cena.length > 0 ? [priceRow(cena)] : []),
    ],
  }
}

/**
 * Speaking too little is never worse than 'uwaga', as the looser test has no lower limit: 20% and
 * 60% both give 'uwaga', 66% gives 'zle'.
 */
function shareRow(udzial: number): PozycjaMetryki {
  const objasnienie =
    udzial > 55
      ? 'Klient mówił mniej niż Ty. Kto mówi, ten się przekonuje. Im więcej mówi klient, tym więcej wiesz i tym bardziej to jego decyzja.'
      : udzial < 30
        ? 'Klient mówił dużo, świetnie. Upewnij się tylko, że poprowadziłeś rozmowę do konkretu i następnego kroku.'
        : 'Dobra proporcja: klient mówił, Ty prowadziłeś.'
  return {
    klucz: 'udzial',
    etykieta: 'Ile mówiłeś',
    wartosc: `${udzial}% czasu`,
    norma: '35-55% całego spotkania',
    ocena: ocenaMetryki(udzial >= 30 && udzial <= 55, udzial <= 65),
    objasnienie,
  }
}

/**
 * Stricter than the row for the whole meeting: 48% is 'dobrze' there but 'uwaga' here, and
 * anything above 55% is 'zle'.
 */
function diagnosisRow(udzial: number): PozycjaMetryki {
  return {
    klucz: 'diagnoza',
    etykieta: 'Ile mówiłeś w pierwszej połowie',
    wartosc: `${udzial}% czasu`,
    norma: 'do 40% (to czas na diagnozę potrzeb)',
    ocena: ocenaMetryki(udzial <= 40, udzial <= 55),
    objasnienie:
      udzial > 40
        ? 'Na początku spotkania mówiłeś więcej niż klient. Oferta przed diagnozą to strzał na ślepo. Pierwsza połowa to pytania o rodzinę, pracę, zobowiązania i plany.'
        : 'Pierwsza połowa należała do klienta. Tak wygląda dobra diagnoza.',
  }
}

/**
 * Rates the exact length but shows rounded seconds, so 90,400 ms reads "1 min 30 s" and is still
 * 'uwaga'. The limit for 'uwaga' is 150 seconds.
 */
function monologueRow(longestMs: number, longCount: number): PozycjaMetryki {
  // Rounded before it is split into minutes and seconds: 119,700 ms become 120 and read "2 min 0
  // s", never "1 min 60 s".
  const seconds = Math.round(longestMs / 1000)
  // Ends in a space because it is set in front of the next sentence. A single long monologue is
  // already covered by the value shown.
  const several = longCount > 1 ? `Takich monologów było ${longCount}. ` : ''
  return {
    klucz: 'monolog',
    etykieta: 'Najdłuższy monolog',
    wartosc: seconds >= 60 ? `${Math.floor(seconds / 60)} min ${seconds % 60} s` : `${seconds} s`,
    norma: 'do 90 s, potem pytanie do klienta',
    ocena: ocenaMetryki(longestMs <= longMonologueMs, longestMs <= 150_000),
    objasnienie:
      longestMs > longMonologueMs
        ? `Po ok. półtorej minucie uwaga słuchacza spada. ${several}Dziel wyjaśnienia na krótkie porcje i po każdej oddaj głos: „Jak to wygląda u Pana?”`
        : 'Mówiłeś krótkimi porcjami i oddawałeś głos. Tak trzyma się uwagę klienta.',
  }
}

/**
 * Rated by the rate alone; the count is only shown. Four interruptions are fine in 40 minutes (1
 * per ten) and 'zle' in 10 minutes (4 per ten).
 */
function interruptionsRow(count: number, rate: number): PozycjaMetryki {
  return {
    klucz: 'przerwania',
    etykieta: 'Wejścia w słowo klientowi',
    wartosc: `${count} (${rate} na 10 min)`,
    norma: 'najwyżej 1 na 10 min',
    ocena: ocenaMetryki(rate <= 1, rate <= 2.5),
    objasnienie:
      rate > 1
        ? 'Klient, któremu się przerywa, przestaje mówić o tym, co ważne. Daj mu skończyć i odczekaj sekundę, zanim odpowiesz. Często dopowie rzecz najważniejszą.'
        : 'Dawałeś klientowi skończyć. To buduje zaufanie.',
  }
}

/**
 * Both number and balance must be right for 'dobrze'; a tie of open and closed is enough. Twelve
 * questions with 4 open and 8 closed give 'uwaga', four questions give 'zle' however open they
 * are.
 */
function questionsRow({ wszystkie, otwarte, zamkniete }: PytaniaAgenta): PozycjaMetryki {
  // Too few questions is told first, even when closed ones prevail as well, so the agent gets one
  // piece of advice at a time.
  const objasnienie =
    wszystkie < 8
      ? 'Mało pytań to mało wiedzy o kliencie, a bez niej oferta jest zgadywaniem. Zaplanuj przed spotkaniem 5 pytań otwartych.'
      : otwarte < zamkniete
        ? 'Przeważały pytania zamknięte („Czy…?”). Dają odpowiedź tak lub nie. Otwarte („Co…?”, „Jak…?”, „Co by się stało, gdyby…?”) otwierają klienta.'
        : 'Dużo pytań i przewaga otwartych. Tak wygląda rozmowa doradcza.'
  return {
    klucz: 'pytania',
    etykieta: 'Twoje pytania',
    wartosc: `${wszystkie} (otwartych: ${otwarte})`,
    norma: 'ok. 10-15 na spotkanie, większość otwartych',
    ocena: ocenaMetryki(wszystkie >= 8 && otwarte >= zamkniete, wszystkie >= 5),
    objasnienie,
  }
}

/**
 * Being listed at all means at least 'uwaga'; one phrase at 1.5 a minute or more makes the whole
 * row 'zle'.
 */
function habitsRow(habits: readonly ZwrotAgenta[]): PozycjaMetryki {
  // Needs a non-empty list, which policzMetryki checks before calling. The first habit supplies
  // the advice and the quotation, so the order of the list matters.
  const [{ nazwa, przyklad }] = habits
  return {
    klucz: 'nawyki',
    etykieta: 'Powtarzane zwroty',
    wartosc: habits.map((habit) => `„${habit.nazwa}” ${habit.ile}×`).join(', '),
    norma: 'pojedyncze są naturalne, częste słuchacz zaczyna liczyć',
    ocena: habits.some(({ naMinute }) => naMinute >= 1.5) ? 'zle' : 'uwaga',
    objasnienie: `Klient zaczyna słyszeć zwrot zamiast treści, a wypełniacze brzmią jak niepewność. Zamiast „${nazwa}” zrób krótką pauzę: cisza brzmi pewniej niż wypełniacz. Przykład z rozmowy: „${przyklad}”`,
  }
}

/**
 * The limits themselves fall on the worse side: exactly 1.5 a minute is 'uwaga' and exactly 3 is
 * 'zle'.
 */
function hesitationsRow(count: number, rate: number): PozycjaMetryki {
  return {
    klucz: 'wahania',
    etykieta: 'Wahania „eee”, „yyy”',
    wartosc: `co najmniej ${count} (${rate} na minutę mówienia)`,
    norma: 'pojedyncze są naturalne, kilka na minutę osłabia pewność',
    ocena: ocenaMetryki(rate < 1.5, rate < 3),
    objasnienie:
      rate >= 1.5
        ? 'Wydłużone „eee” w miejscach, gdzie szukasz słowa. Zamiast wypełniać, zamilknij na pół sekundy. Klient odbiera pauzę jako namysł, a „eee” jako niepewność. Pomaga przećwiczenie na głos 2-3 zdań, które mówisz na każdym spotkaniu (otwarcie, kwota, następny krok).'
        : 'Pojedyncze wahania, to naturalne.',
  }
}

/**
 * One broken silence is enough for 'uwaga', however many prices were named.
 */
function priceRow(moments: readonly MomentCeny[]): PozycjaMetryki {
  const count = moments.length
  // Counts the moments where the agent himself spoke first and did so in under 3 seconds.
  const broken = moments.filter(({ ktoPierwszy, sekund }) => ktoPierwszy === 'agent' && sekund < 3).length
  return {
    klucz: 'cena',
    etykieta: 'Po podaniu kwoty',
    wartosc:
      broken > 0 ? `sam przerwałeś ciszę ${broken} z ${count} razy` : `klient reagował pierwszy (${count} z ${count})`,
    norma: 'po kwocie milczysz, pierwszy odzywa się klient',
    ocena: broken > 0 ? 'uwaga' : 'dobrze',
    objasnienie:
      broken > 0
        ? 'Po podaniu kwoty dopowiadałeś, zanim klient zareagował. Ta chwila ciszy to czas klienta na przemyślenie. Jego pierwsza reakcja powie Ci, czy kwota jest problemem.'
        : 'Po kwocie dałeś klientowi zareagować pierwszemu. Jego reakcja to najcenniejsza informacja w całej rozmowie.',
  }
}

/**
 * Gives one text block for the prompt: the rows without their explanations, then the quotations
 * and details behind them. It is an empty string when there are no metrics or the meeting was too
 * short.
 */
export function metrykiDoPromptu(metrics: MetrykiSpotkania | null | undefined): string {
  // Returning here also narrows the type, which is what allows the fields of a measured meeting to
  // be read below.
  if (!metrics || metrics.zaKrotko) return ''
  const { czasMin, pozycje, pytania, nawyki, wahania, cena } = metrics
  // No examples join to an empty string, which then drops the whole line from the list.
  const examples = pytania.przykladyOtwartych.map((question) => `„${question}”`).join(' ')
  return [
    'LICZBY Z ROZMOWY (zmierzone z dwóch osobnych kanałów dźwięku, to pewne dane, nie szacunki):',
    `Czas spotkania: ${czasMin} min`,
    ...pozycje.map(
      ({ etykieta, wartosc, norma, ocena }) => `- ${etykieta}: ${wartosc} (norma: ${norma}; ocena: ${ocena})`,
    ),
    ...(examples ? [`- Przykłady pytań otwartych agenta: ${examples}`] : []),
    ...nawyki.map(
      ({ nazwa, ile, naMinute, przyklad }) =>
        `- Powtarzany zwrot agenta „${nazwa}”: ${ile} razy (${naMinute} na minutę mówienia), np. «${przyklad}»`,
    ),
    ...(wahania > 0
      ? [
          `- Wahania „eee/yyy” wykryte w dźwięku: co najmniej ${wahania} (liczone ostrożnie, rzeczywista liczba może być wyższa; w transkrypcji ich nie widać, bo model je wycina).`,
        ]
      : []),
    ...cena.map(
      ({ cytat, sekund, ktoPierwszy }) =>
        `- Kwota: „${cytat}”, potem ${sekund} s ciszy, pierwszy odezwał się ${ktoPierwszy}.`,
    ),
  ].join('\n')
}
