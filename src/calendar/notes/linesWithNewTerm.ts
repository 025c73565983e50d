// What in an edited personal note is worth the AI's look for tasks.
const shortestTask = 6
const dayAndTimeMarks = [
  /jutro|pojutrze|dziś|dzisiaj|za tydzień|godz|przypomn|termin|spotkani/i,
  /poniedzia|wtorek|środ|czwartek|piątek|sobot|niedziel/i,
  /styczni|luteg|marc|kwietni|maj|czerwc|lipc|sierpni|wrześni|październik|listopad|grudni/i,
  /\d:\d\d|\d\.\d/,
]

/** The lines in which a day or an hour is new. Read again on another day, "jutro" would mean another date. */
export function linesWithNewTerm(before: string, content: string): string {
  const known = before.split(/\s+/)
  const newWords = (line: string) => line.split(/\s+/).filter((word) => !known.includes(word))
  return content
    .split('\n')
    .filter(
      (line) => line.length >= shortestTask && dayAndTimeMarks.some((mark) => mark.test(newWords(line).join(' '))),
    )
    .join('\n')
}
