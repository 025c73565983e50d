// What in an edited personal note is worth the AI's look for tasks.
const shortestTask = 6
const months = 'styczni|luteg|marc|kwietni|maj|czerwc|lipc|sierpni|wrześni|październik|listopad|grudni'
const dayAndTimeMarks = [
  /jutro|pojutrze|dziś|dzisiaj|za tydzień|godz|przypomn|termin|spotkani/i,
  /poniedzia|wtorek|środ|czwartek|piątek|sobot|niedziel/i,
  new RegExp(months, 'i'),
  /\d:\d\d|\d\.\d|(?:^|\s)o\s+\d/i,
]

/** Without the comma behind them. A number stands with what tells its meaning: "o 16", "9 stycznia". */
const words = new RegExp(String.raw`(?:o|godz\S*)\s+[\d:.]*\d|\d+\s+(?:${months})|[\d:.]*\d|\p{L}+`, 'giu')
const wordsOf = (line: string) => line.match(words) ?? []

/** The lines in which a day or an hour is new. Read again on another day, "jutro" would mean another date. */
export function linesWithNewTerm(before: string, content: string): string {
  const [old, lines] = [before.split('\n'), content.split('\n')]
  // A line that stands as it did has been read; what was changed in another tells where its words come from.
  const known = old.filter((line) => !lines.includes(line)).flatMap(wordsOf)
  const newWords = (line: string) => wordsOf(line).filter((word) => !known.includes(word))
  return lines
    .filter((line) => !old.includes(line) && line.length >= shortestTask)
    .filter((line) => dayAndTimeMarks.some((mark) => mark.test(newWords(line).join(' '))))
    .join('\n')
}
