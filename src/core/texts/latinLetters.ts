const tableOf = (pairs: string): Record<string, string> =>
  Object.fromEntries(pairs.split(' ').map((pair) => pair.split(':')))

const latin = tableOf(
  'а:a б:b в:v г:g д:d е:e ж:zh з:z и:i й:y к:k л:l м:m н:n о:o п:p р:r с:s т:t у:u ф:f х:h ц:ts ч:ch ш:sh щ:sht ъ:a ь:y ю:yu я:ya ' +
    'ы:y э:e ё:yo і:i ї:yi є:ye ґ:g ' +
    'α:a β:v γ:g δ:d ε:e ζ:z η:i θ:th ι:i κ:k λ:l μ:m ν:n ξ:x ο:o π:p ρ:r σ:s ς:s τ:t υ:y φ:f χ:ch ψ:ps ω:o',
)
const ukrainian = { ...latin, ...tableOf('г:h и:y х:kh щ:shch ь: й:i ю:iu я:ia ї:i є:ie') }
/** These are spelt so within a word alone. */
const softAtStart = /^[йюяїє]/i

/** People type an apostrophe with any key that looks like one: "O`Neill", "Дем’яненко". */
export const withPlainApostrophes = (text: string) => text.replace(/[‘’ʼ`´]/g, "'")

const isOtherAlphabet = /[\p{Script=Cyrillic}\p{Script=Greek}]/u
const words = /\p{Script=Greek}+|\p{Script=Cyrillic}+(?:['’ʼ]\p{Script=Cyrillic}+)*/gu

const hasUkrainianWord = /[іїєґ]|\p{Script=Cyrillic}['’ʼ]\p{Script=Cyrillic}|ь(?!о)|(?:енко|[ую]к)(?!\p{L})/iu
const hasOtherWord = /[ъыэё]|(?<!\p{L})и/iu

function spelled(word: string, table: Record<string, string>): string {
  return word.replace(/\P{M}/gu, (letter, place) => {
    const lower = letter.toLowerCase()
    const letters = place === 0 && softAtStart.test(letter) ? latin : table
    const spelt = letters[lower] ?? letters[lower.normalize('NFD')[0]] ?? letter
    return letter === lower ? spelt : spelt.charAt(0).toUpperCase() + spelt.slice(1)
  })
}

/**
 * Cyrillic and Greek words in the Latin spelling that passports use: "Щерев" is "Shterev". The second text has the Cyrillic
 * ones as in Ukrainian passports: "Гнатюк" is "Gnatyuk" or "Hnatiuk".
 */
export function latinSpellings(text: string): [string, string] {
  if (!isOtherAlphabet.test(text)) return [text, text]
  const written = text.normalize('NFC').replace(/(?<=[οό])[υύ]/giu, 'u')
  const spelledIn = (table: Record<string, string>) =>
    written.replace(words, (word) => {
      const plain = word.replace(/['’ʼ]/g, '')
      if (table === latin || hasOtherWord.test(word)) return spelled(plain, latin)
      // "Згурський" is "Zghurskyi", since "zh" is another letter.
      return spelled(plain.replace(/(?<=з)г/gi, 'ґг'), table)
    })
  return [spelledIn(latin), spelledIn(ukrainian)]
}

/** In the likelier spelling. */
export function inLatinLetters(text: string): string {
  const [one, other] = latinSpellings(text)
  return one !== other && hasUkrainianWord.test(text) && !hasOtherWord.test(text) ? other : one
}
