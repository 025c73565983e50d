// What an SMS may hold, and as how many it is sent and paid.
import { withoutMarks } from '../texts/foldText'
import { inLatinLetters } from '../texts/latinLetters'

const plainLetters = new Set(
  `@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !"#¤%&'()*+,-./0123456789:;<=>?¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà`,
)
const lettersForTwo = new Set('^{}\\[~]|€')

const isPlain = (letter: string) => plainLetters.has(letter) || lettersForTwo.has(letter)

const plainForms: Record<string, string> = {
  ...{ ł: 'l', Ł: 'L', đ: 'd', Đ: 'D', ı: 'i', œ: 'oe', Œ: 'OE' },
  ...{ '„': '"', '”': '"', '“': '"', '«': '"', '»': '"', '‚': "'", '‘': "'", '’': "'" },
  ...{ '–': '-', '—': '-', '…': '...', '\u00a0': ' ' },
}

/** One letter that phones write apart halves the length of the whole message. Greek and Cyrillic stay as they are. */
export function plainSmsText(text: string): string {
  return [...text.normalize('NFC')]
    .map((letter) => {
      const form = isPlain(letter) ? letter : (plainForms[letter] ?? withoutMarks(letter))
      return [...form].every(isPlain) ? form : letter
    })
    .join('')
}

/** A name as its text is written: in a Latin one, Greek letters would double the price. */
export function nameInSms(name: string, text: string): string {
  return inLatinLetters(text) === text ? inLatinLetters(name) : name
}

/** Each is paid. */
export function smsCount(text: string): number {
  const letters = [...text]
  const isShort = letters.every(isPlain)
  const length = isShort ? letters.length + letters.filter((one) => lettersForTwo.has(one)).length : text.length
  const [alone, joined] = isShort ? [160, 153] : [70, 67]
  return length <= alone ? 1 : Math.ceil(length / joined)
}
