const latin: Record<string, string> = Object.fromEntries(
  (
    'а:a б:b в:v г:g д:d е:e ж:zh з:z и:i й:y к:k л:l м:m н:n о:o п:p р:r с:s т:t у:u ф:f х:h ц:ts ч:ch ш:sh щ:sht ъ:a ь:y ю:yu я:ya ' +
    'ы:y э:e ё:yo і:i ї:yi є:ye ґ:g ' +
    'α:a β:v γ:g δ:d ε:e ζ:z η:i θ:th ι:i κ:k λ:l μ:m ν:n ξ:x ο:o π:p ρ:r σ:s ς:s τ:t υ:y φ:f χ:ch ψ:ps ω:o'
  )
    .split(' ')
    .map((pair) => pair.split(':')),
)

const isOtherAlphabet = /[\p{Script=Cyrillic}\p{Script=Greek}]/u

/** Cyrillic and Greek words in the Latin spelling that passports use: "Щерев" is "Shterev". */
export function inLatinLetters(text: string): string {
  if (!isOtherAlphabet.test(text)) return text
  return text
    .normalize('NFC')
    .replace(/(?<=[οό])[υύ]/giu, 'u')
    .replace(/[\p{Script=Cyrillic}\p{Script=Greek}]/gu, (letter) => {
      const lower = letter.toLowerCase()
      const spelt = latin[lower] ?? latin[lower.normalize('NFD')[0]] ?? letter
      return letter === lower ? spelt : spelt.charAt(0).toUpperCase() + spelt.slice(1)
    })
}
