// What recognisers make up where nobody has spoken: the captions and farewells of films.
const phantoms: readonly RegExp[] = [
  /amara\.org/i,
  /^(?:zdjęcia i )?napisy (?:wykonane|stworzone|przygotowane)/iu,
  /^dzi[eę]kuj[eę](?:my)? za (?:uwag[eę]|(?:obejrzenie|ogl[aą]danie)(?: \p{L}+)?)$/iu,
  /^(?:zapraszam do )?subskryb\p{L}+(?: (?:m[oó]j|nasz) kana[lł]u?| kana[lł]u?)?$/iu,
  /^thank(?:s| you) for watching$/i,
  /^(?:vielen )?dank f[uü]rs zuschauen$/i,
]

/** What was really said. Beside other words such a sentence may be somebody's own, and stays. */
export function spokenText(text: string): string {
  const sentences = text.split(/[.!?…]+(?=\s|$)|\n/).map((sentence) => sentence.replace(/^[\s-]+|[\s-]+$/g, ''))
  const isPhantom = (sentence: string) => phantoms.some((phantom) => phantom.test(sentence))
  return sentences.every((sentence) => sentence === '' || isPhantom(sentence)) ? '' : text.trim()
}
