// What a model may do to the words of a note: word them better, and nothing else.
import { hiddenWords } from '@/core/ai/aiText'
import { foldForMatch } from '@/core/foldText'

/** "Nie zapisuj go do newslettera" is no such order. */
const dropOrders = [
  /nie (?:twórz|rób|dodawaj|zapisuj|pisz|sporządzaj) (?:\p{L}+ ){0,2}notat/iu,
  /nie (?:zapisuj|notuj) tego\s*(?:$|[.,;!?])/iu,
  /(?:don['’]t|do not) (?:create|make|save|write|add) (?:an?|any|this|the) note\b/i,
  /keine notiz\b/i,
]

export function ordersNoNote(note: string): boolean {
  return dropOrders.some((order) => order.test(note))
}

const apology =
  /^\W*(?:przepraszam|niestety|nie mog[ęe]|jako (?:asystent|model)|(?:i['’]?m )?sorry|i can(?:['’]t|not)|as an ai)/i

/** Whether a model's text is the note in better words: no apology, no talk of something else, nothing blacked out. */
export function isEditOf(edited: string, note: string): boolean {
  if (edited.includes(hiddenWords) || (apology.test(edited) && !apology.test(note))) return false
  const known = stemsOf(note)
  const said = stemsOf(edited)
  return said.length > 0 && said.filter((stem) => known.includes(stem)).length >= said.length / 3
}

/** Enough of each word to know it in another case. */
function stemsOf(text: string): string[] {
  const words = foldForMatch(text).split(' ')
  return words.filter((word) => word.length > 2).map((word) => word.slice(0, 4))
}

/** Whether every figure of a value was really said; "1 200" and "1.200" are 1200. */
export function holdsFiguresOf(note: string, value: string): boolean {
  const joined = note.replace(/(?<=\d)[\s.](?=\d{3}(?!\d))/g, '')
  const said = [note, joined].flatMap((text) => text.match(/\d+/g) ?? [])
  const figures = value.match(/\d+/g) ?? []
  return figures.length > 0 && figures.every((figure) => said.includes(figure))
}
