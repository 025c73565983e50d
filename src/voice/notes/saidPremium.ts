// A card's premium is that of a month or of a year. What somebody says of it may be either, or that of a quarter.
import { storedAmount } from '@/core/amounts/formatAmounts'
import { readMoney } from '@/core/amounts/readAmounts'
import type { LeadFields } from '@/core/records/lead'
import { foldAccents } from '@/core/texts/foldText'

const months =
  /(?<!\p{L})(?:miesi|mies\b|mc\b|m-c\b|mesic|mesac|month|monat|mtl\b|maand|mois|mensu|mensil|havi|havon|lunar|месе|μην|ayl|ayda)/u
const years =
  /(?<!\p{L})(?:roczn|jahres(?:pramie|be[it])|jaarpremie|co ?rok|raz (?:w|do|na) rok|za caly rok|rocn|annual|yearly|jahrl|jaarl|annuel|annuo|eves|evente|годишн|ετησι|yill|yilda)/u
const halfYears = /(?<!\p{L})(?:polrocz|pol ?roku|polroc|pololetn|polletn|half.year|semi.?annual|halbj|semestr|felev)/u
const quarters =
  /(?<!\p{L})(?:kwarta|viertelj|kvarta|ctvrtlet|stvrtroc|quarter|quartal|trimest|kwartaal|negyedev|тримесеч|τριμην|uc ayl)/u
const saidPeriods = [months, years, halfYears, quarters].map((period) => period.source)
const anyPeriod = new RegExp(saidPeriods.map((source) => `(${source})`).join('|'), 'gu')

const everyMonths = (count: string) =>
  new RegExp(String.raw`(?<!\p{L})(?:co|alle|every|ogni|tous les|cada|om de)\s+(?:${count})\s+m\p{L}+`, 'gu')
const timesInYear = (count: string) =>
  new RegExp(String.raw`(?<!\p{L})(?:${count})\s+(?:im|pro|a|per|w)\s+(?:jahr|year|roku)(?!\p{L})`, 'gu')
/** Said in several words, or shortened, and in the one that the patterns know. */
const longWays: readonly (readonly [words: RegExp, instead: string])[] = [
  [everyMonths('3|trzy|drei|three|tre|trois|tres|drie'), 'quarterly'],
  [everyMonths('6|szesc|sechs|six|sei|seis|zes'), 'half-yearly'],
  [timesInYear('cztery razy|viermal|four times'), 'quarterly'],
  [timesInYear('dwa razy|zweimal|twice'), 'half-yearly'],
  [/(?<!\p{L})p\.\s?a\.?(?!\p{L})/gu, 'annually'],
]

/** "Od przyszłego roku 200 zł" names no yearly premium, so a bare "rok" counts only right behind the figure. */
const yearWord = String.raw`(?:rok|year|jahr|jaar|ann?(?:o|um)?(?!\p{L})|година|χρονο)`
const forA = String.raw`(?:na|za|w skali|per|im(?: ganzen)?|pro|par|al|pe|на|το|τον|furs?(?: ein| das)?|for (?:an?|the|one)|pour un|por un|per un)\s+|all['’]`
const aYear = new RegExp(
  String.raw`^\s*(?:\p{L}+|€)?\s*(?:\/\s*|(?<!\p{L})(?:${forA}|(?:co|an?|every)\s+))${yearWord}`,
  'u',
)
/** "Płaci za rok 1200 zł" */
const yearBefore = new RegExp(
  String.raw`(?<!\p{L})(?:${forA})${yearWord}u?\s+(?:(?:okolo|jakies|etwa|about)\s+)?$`,
  'u',
)

const figure = /\d+(?:[\s.,]\d+)*/g
const clauseEnd = /[.,;!?](?!\d)|\n/
/** A recogniser sets a comma wherever somebody breathes: "1200 zł, rocznie". */
const breath = /^(\s*(?:\p{L}+|€)?),(?=\s*\p{L}+\s*(?:[.,;!?\n]|$))/u

/** How many of these premiums make a year: 12 for a month's, 0 where the words by the figure don't say. */
function timesAYear(words: string, amount: number): number {
  const text = longWays.reduce((known, [way, instead]) => known.replace(way, instead), foldAccents(words))
  const figures = [...text.matchAll(figure)]
  // "Tysiąc dwieście rocznie"
  if (figures.length === 0) return timesOf([...text.matchAll(anyPeriod)].at(-1))
  for (const [place, { 0: said, index }] of figures.entries()) {
    if (readMoney(said) !== amount) continue
    const end = index + said.length
    const [behind] = text
      .slice(end, figures[place + 1]?.index)
      .replace(breath, '$1')
      .split(clauseEnd)
    if (aYear.test(behind)) return 1
    const before = text.slice(0, index).split(clauseEnd).at(-1)!
    if (yearBefore.test(before)) return 1
    // What stands before another figure tells of that one.
    const found = [...behind.matchAll(anyPeriod)][0] ?? (!/\d/.test(before) && [...before.matchAll(anyPeriod)].at(-1))
    if (found) return timesOf(found)
  }
  return 0
}

function timesOf(found?: RegExpExecArray): number {
  return found ? [12, 1, 2, 4][found.slice(1).findIndex(Boolean)] : 0
}

/** What a card stores of this premium. Where nothing is said of its period, that of the card stays. */
export function premiumAsSaid(words: string, amount: number): Pick<LeadFields, 'amount' | 'premiumType'> {
  const times = timesAYear(words, amount)
  if (times === 0) return { amount: storedAmount(amount) }
  if (times === 12) return { amount: storedAmount(amount), premiumType: 'miesięczna' }
  return { amount: storedAmount(amount * times), premiumType: 'roczna' }
}
