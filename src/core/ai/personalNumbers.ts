// The numbers by which somebody is known, as people write and dictate them.
const edgeBefore = String.raw`(?:(?<![\p{L}\d+])|(?<=tel|kom|pesel))`
const edgeAfter = String.raw`(?![\p{L}\d])`

/** With the month of its century: a sum beside another sum ("150000 25000") is none. */
const [birthMonth, birthDay] = ['(?:[02468][1-9]|[13579][0-2])', String.raw`(?:0[1-9]|[12]\d|3[01])`]
const birthDate = String.raw`\d{2}( ?)${birthMonth}\1${birthDay}`

/** What follows the last figure of a sum, or of the first of two: "250 000 150 000 zł" holds no phone. */
const sumAfter = String.raw`[ .]000(?!\d)|\s*(?:zł(?:ot\p{L}+)?|pln|eur|euro|usd|gbp|chf|tys(?:i\p{L}+)?|mln)(?!\p{L})`
const roundSum = String.raw`\d{3}[ .]000[ .]\d{3}[ .]\d{3}(?!\d)`
const threes = String.raw`(?!0|${roundSum})(?:\d{3}[ -]?\d{3}[ -]?\d{3}|\d{3}\.\d{3}\.\d{3})(?!\d|${sumAfter})`
const pairs = String.raw`\d{3}([ .-])\d{2}\1\d{2}\1\d{2}`
const landline = String.raw`\(?\d{2}\)?[ -]\d{3}[ -]?\d{2}[ -]?\d{2}`
const foreignPhone = String.raw`\+\d(?:[ ()-]{0,2}\d){7,13}`

const date = String.raw`(?:\d{1,2}[.-]\d{1,2}[.-]\d{4}|\d{4}-\d\d-\d\d)`

/** Behind their word the figures may stand in any groups: "PESEL 62 03 04 12 345", "telefon 60 11 18 447". */
const behind = (word: string, digits: number) =>
  String.raw`(?<=(?<!\p{L})(?:${word})[.:]?\s{1,3}(?:to\s)?)(?!${date})\d(?:[ .-]?\d){${digits - 1}}(?![ .-]?\d|\p{L}|${sumAfter})`

/** The longer kinds first: an account number holds what looks like a phone number. */
export const personalNumbers = Object.entries({
  EMAIL: String.raw`[\w.+-]+@[\w-]+(?:\.[\w-]+)+`,
  KONTO: String.raw`${edgeBefore}(?:[A-Z]{2} ?)?\d{2}(?:[ -]?\d{4}){6}${edgeAfter}`,
  PESEL: String.raw`${edgeBefore}(?:\d{11}|${birthDate}[ -]\d{5})${edgeAfter}|${behind(String.raw`pesel\p{L}*`, 11)}`,
  TELEFON: String.raw`${edgeBefore}(?:(?:(?:\+|00)48[ .-]?)?(?:${threes}|${pairs}|${landline})|${foreignPhone})${edgeAfter}|${behind(String.raw`tel\p{L}*|kom(?:órk\p{L}*)?|numer\p{L}*`, 9)}`,
}).map(([kind, source]) => [kind, new RegExp(source, 'giu')] as const)
