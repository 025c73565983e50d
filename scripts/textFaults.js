// What a translation must share with its Polish text, whatever the language.
import { createHash } from 'node:crypto'

const namesOf = (text, pattern) => [...new Set([...text.matchAll(pattern)].map(([, name]) => name))].sort().join()

export const placeholdersOf = (text) => namesOf(text, /\{\{\s*(\w+)\s*\}\}/g)
const tokensOf = (text) => namesOf(text.replaceAll(/\{\{.*?\}\}/g, ''), /\{(\w+)\}/g)

/** French parts its quotation marks from the words by a blank of their own. */
const withoutFrenchBlanks = (text) => text.replace(/(?<=«)\u00a0$|^\u00a0(?=»)/g, '')
const edgesOf = (text) => [text.length - text.trimStart().length, text.length - text.trimEnd().length].join()
const linesOf = (text) => text.split('\n').length

/** The button shows what stands before the dash, the note holds all of it. */
const cutAtDash = /^app\.tmpl/

/** Letters that none of the other languages has. */
const polishLetters = /[ąęłśźż]/i
/** A name keeps its letters, and so does the currency. */
const mayBePolish = (word) => word === 'zł' || /^\p{Lu}/u.test(word)

function foreignWord(text, language) {
  return text.match(/[\p{L}\p{M}]+/gu)?.find((word) => {
    if (language !== 'bg' && /\p{Script=Cyrillic}/u.test(word)) return true
    if (language !== 'el' && /\p{Script=Greek}/u.test(word)) return true
    return polishLetters.test(word) && !mayBePolish(word)
  })
}

/** The client's name is the one placeholder with a name of its own in the other languages. */
const inOtherLanguages = (key, text) =>
  key.startsWith('emailStudio.starterTemplates.') ? text.replaceAll('{{imie}}', '{{name}}') : text

/** What is wrong with one text, in a few words; null when nothing is. @returns {string | null} */
function faultOf(language, key, polish, text) {
  const source = inOtherLanguages(key, polish)
  if (text === undefined) return 'missing'
  if (source.trim() !== '' && text.trim() === '') return 'empty'
  if (placeholdersOf(text) !== placeholdersOf(source)) return `placeholders, not ${placeholdersOf(source) || 'any'}`
  if (tokensOf(text) !== tokensOf(source)) return `tokens in single braces, not ${tokensOf(source) || 'any'}`
  if (edgesOf(withoutFrenchBlanks(text)) !== edgesOf(source)) return 'blanks at the edges'
  if (linesOf(text) !== linesOf(source)) return 'line breaks'
  if (cutAtDash.test(key) && text.includes(' — ') !== source.includes(' — ')) return 'the dash at which it is cut'
  const word = foreignWord(text, language)
  return word ? `letters of another language in "${word}"` : null
}

/** One line for each text of the language that is missing, left over or differs where it must not. @returns {string[]} */
export function textFaults(language, polish, texts) {
  const faults = Object.entries(polish).flatMap(([key, source]) => {
    const fault = faultOf(language, key, source, texts[key])
    return fault ? [`${language} ${key}: ${fault}`] : []
  })
  const left = Object.keys(texts).filter((key) => !(key in polish))
  return [...faults, ...left.map((key) => `${language} ${key}: not in Polish`)]
}

/** Tells one wording from another. */
export const markOf = (text) => createHash('sha256').update(text).digest('base64url').slice(0, 6)
