// Finds what an agent may have told a client wrongly about insurance. The model that writes the summary confirms it.

export interface UstalenieKontroli {
  /** The item of the trainer's knowledge that speaks of it. */
  kod: string
  opis: string
  cytat: string
}

interface Regula {
  kod: string
  opis: string
  narusza(sentence: string): boolean
}

/**
 * The cap is applied after the whole talk has been gone through, so what comes first in it is
 * kept.
 */
const mostFindings = 12

/** Any of the phrases, anywhere in the sentence; "…" is the rest of a word. */
function anyOf(...phrases: string[]): (sentence: string) => boolean {
  // Phrases are regular expression source and are not escaped, which is why `\\d` and `(?:…)`
  // groups work in them. "sum… ubezpieczenia" becomes `sum[\p{L}\d]*\s+ubezpieczenia` and so finds
  // "sumy ubezpieczenia" as well.
  const source = phrases.map((phrase) => phrase.replaceAll('…', '[\\p{L}\\d]*').replaceAll(' ', '\\s+')).join('|')
  // `u` is needed for `\p{L}`. There is no `g` flag, so `test` keeps no position and one pattern
  // can serve sentence after sentence.
  const pattern = new RegExp(source, 'iu')
  return (sentence) => pattern.test(sentence)
}

/**
 * Takes in the blanks, commas and points that follow the first digit, so "1 200,50 " is one amount
 * together with the blank before the currency.
 */
const amount = '\\d[\\d\\s,.]*'
/**
 * Either a figure with or without a currency, or a currency with no figure before it, as in "sto
 * złotych miesięcznie". In "120 zł miesięcznie" the amount takes "120 ", then come the currency
 * and the period.
 */
const wzorKwotyMiesiecznej = new RegExp(
  `${amount}(?:(?:złotych|złote|zł|pln)\\s*)?(?:miesięcznie|na\\s+miesiąc|mies\\.)|` +
    '(?:złotych|złote|zł)\\s+(?:miesięcznie|na\\s+miesiąc)',
  'iu',
)
/**
 * After a figure "tys" is enough, as in "2 tysiące"; where the number is a word, the currency has
 * to follow: "dwa tysiące złotych".
 */
const wzorDuzejKwoty = new RegExp(
  `${amount}(?:tys|mln|milion)|(?:tysięcy|tysiące|milionów|miliona|milion)\\s+(?:złotych|zł)`,
  'iu',
)

/**
 * The phrases below are mostly stems, because Polish endings change: "składk" finds "składka",
 * "składki" and "składkę".
 */
const saysSum = anyOf('suma ubezpieczenia')
const saysPremium = anyOf('składk')
const saysPayout = anyOf('sum… ubezpieczenia', 'wypła', 'dostan', 'świadczen')
const saysHeart = anyOf('zawał', 'udar', 'wylew')
const saysAccident = anyOf('wypad')
const deniesAccident = anyOf('nie jest', 'to nie', 'nie traktuj', 'nie jest objęt', 'choroba')
const saysBeneficiary = anyOf('uposażon')
const saysInheritance = anyOf('spad')
const deniesInheritance = anyOf(
  'nie wchodzi',
  'nie należy',
  'nie jest spadk',
  'poza spadk',
  'nie do spadku',
  'z pominięciem',
)
const saysWithdrawal = anyOf('odstąpi')
const deniesWithdrawal = anyOf('nie można', 'nie da się', 'bez możliwości')
const saysDays = anyOf('\\d\\s*dni')
const saysThirty = anyOf('30\\s*dni', 'trzydzie')

/**
 * The order counts: a sentence that breaks several rules gives its findings in this order.
 */
export const regulyPojec: readonly Regula[] = [
  {
    kod: 'T1',
    opis: 'suma ubezpieczenia podana jak miesięczna składka',
    narusza: (sentence) => saysSum(sentence) && wzorKwotyMiesiecznej.test(sentence) && !saysPremium(sentence),
  },
  {
    kod: 'T1',
    opis: 'składka podana jak duża jednorazowa kwota (tysiące, miliony)',
    // A large sum beside the premium is fine when the sentence speaks of a payout: in "Za tę
    // składkę wypłacają 200 tysięcy" the stem "wypła" clears it.
    narusza: (sentence) => saysPremium(sentence) && wzorDuzejKwoty.test(sentence) && !saysPayout(sentence),
  },
  {
    kod: 'T7',
    opis: 'zawał lub udar przedstawiony jako nieszczęśliwy wypadek',
    narusza: (sentence) => saysHeart(sentence) && saysAccident(sentence) && !deniesAccident(sentence),
  },
  {
    kod: 'T3',
    opis: 'uposażony utożsamiony ze spadkobiercą albo świadczenie wliczone do spadku',
    narusza: (sentence) => saysBeneficiary(sentence) && saysInheritance(sentence) && !deniesInheritance(sentence),
  },
  {
    kod: 'U4',
    opis: 'obietnica bez pokrycia (gwarancja wypłaty, „zawsze wypłaca”, „najlepsza na rynku”, „nic Pan nie traci”)',
    narusza: anyOf(
      'gwarantowan… wypła',
      'wypła… (?:jest )?gwarantowan',
      'zawsze wypłaca',
      'na pewno wypłac',
      'najlepsz… (?:polis|ofert|ubezpiecz|produkt)… na rynku',
      'nic (?:(?:pan|pani|państwo) )?nie traci',
    ),
  },
  {
    kod: 'U5',
    opis: 'produkt ubezpieczeniowy porównany do lokaty albo z obiecanym zyskiem',
    narusza: anyOf('jak lokat', 'lepsz… niż lokat', 'zamiast lokaty', 'gwarantowan… zysk', 'pewn… zysk'),
  },
  {
    kod: 'T12',
    opis: 'nieprawdziwa informacja o odstąpieniu od umowy (brak możliwości albo inny termin niż 30 dni)',
    // A denial is enough by itself. Otherwise a number of days must be named without thirty: "14
    // dni" is found, while a sentence that names no term passes.
    narusza: (sentence) =>
      saysWithdrawal(sentence) && (deniesWithdrawal(sentence) || (saysDays(sentence) && !saysThirty(sentence))),
  },
]

/** Without labels nobody knows who speaks, so everything is checked. */
export function linieAgenta(transcript: string): { tekst: string }[] {
  const lines = transcript.split('\n')
  // One label at the start of a line is enough to count the talk as labelled. From then on a line
  // without a label is left out, just like the client's.
  if (!lines.some((line) => /^(Agent|Klient):/.test(line))) return [{ tekst: transcript }]
  return lines.filter((line) => line.startsWith('Agent:')).map((line) => ({ tekst: line.replace(/^Agent:\s*/, '') }))
}

/**
 * Findings come in the order of the talk, and within a sentence in the order of the rules.
 */
export function kontrolaPojec(entries: readonly { tekst: string }[]): UstalenieKontroli[] {
  const found = new Map<string, UstalenieKontroli>()
  // A sentence keeps its closing marks, so "mies." can still match at its end. Text without such
  // marks is one sentence, and empty text gives none.
  for (const sentence of entries.flatMap(({ tekst }) => tekst.match(/[^.!?]+[.!?]*/g) ?? [])) {
    const cytat = sentence.trim()
    for (const { kod, opis, narusza } of regulyPojec) {
      // The two T1 rules share a code, so a sentence that breaks both is listed once, with the
      // description of the first. Under another code the same sentence is listed again.
      const key = `${kod} ${cytat}`
      if (!found.has(key) && narusza(sentence)) found.set(key, { kod, opis, cytat })
    }
  }
  return [...found.values()].slice(0, mostFindings)
}

/**
 * Without findings the result is empty, so the prompt gets no heading over an empty list.
 */
export function kontrolaPojecDoPromptu(findings: readonly UstalenieKontroli[]): string {
  if (findings.length === 0) return ''
  const heading =
    'AUTOMATYCZNA KONTROLA POJĘĆ (reguły w systemie znalazły wypowiedzi agenta do sprawdzenia; potwierdź każdą z ' +
    'transkrypcją i częścią 12 wiedzy, a potwierdzone opisz w "Do sprostowania u klienta"):'
  return [heading, ...findings.map(({ kod, opis, cytat }) => `- [${kod}] ${opis}: «${cytat}»`)].join('\n')
}
