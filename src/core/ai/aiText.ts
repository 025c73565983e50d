// Guards on the text that goes to an AI model and on the text that comes back.
import { currentLanguage, translate } from '../texts/text'
import { healthPatterns } from './healthWords'

const DEFAULT_MODEL = 'claude-haiku-4-5-20251001'

/** Models by purpose. The server maps these names to the models it is configured with. */
export const aiModels = { fast: DEFAULT_MODEL, precise: DEFAULT_MODEL, json: DEFAULT_MODEL } as const

const MANDATORY = '\n\n⚠️ LANGUAGE RULE (MANDATORY): '

/** The sentence that names the interface language; its code while the catalogue has no such sentence. */
export function aiLanguageInstruction(): string {
  const language = currentLanguage()
  const sentence = translate('ai.languageInstruction')
  const isPolishFallback = language !== 'pl' && namesPolish(sentence)
  return isPolishFallback ? language : sentence
}

function namesPolish(sentence: string): boolean {
  return /polsk/i.test(sentence)
}

/** Begins with a blank line, so that it can be appended to any prompt. Takes a sentence or a language code. */
export function aiLanguageRule(instruction = aiLanguageInstruction()): string {
  if (instruction.includes(' ')) {
    const sentence = instruction.trim().replace(/(?<!\.)\.+$/, '')
    if (namesPolish(sentence)) return `\n\nJĘZYK: ${sentence}.`
    return `${MANDATORY}${sentence}. Every single word of your response must be in this language. Writing in any other language (including Polish) is strictly forbidden.`
  }
  if (!instruction || instruction === 'pl') return '\n\nJĘZYK: Odpowiadaj wyłącznie po polsku.'
  return `${MANDATORY}Respond EXCLUSIVELY in the language with ISO code "${instruction}". Every single word of your JSON values must be in this language. Writing in Polish or any other language is strictly forbidden. Violation = wrong answer.`
}

/** For prompts written in Polish. `keep` names what must stay untranslated, such as the JSON keys. */
export function promptLanguageSuffix(keep = ''): string {
  if (currentLanguage() === 'pl') return ''
  return aiLanguageRule() + (keep ? ` Exception, keep these exactly as they are: ${keep}.` : '')
}

/** Latin, Greek and Cyrillic ones. A browser takes many times longer to read `\p{L}`, and somebody is typing. */
const letters = '\\dA-Za-z\\u00c0-\\u1fff'
const word = `[${letters}]+`

// "…" is the rest of the word, "<" and ">" are its edges: `\w` and `\b` know no Polish letters.

const partsOfBody =
  '<(nog(a|i|ę|ą|ami)|nóg|nodze|ręk(a|i|ę|ą|ami)|ręce|rąk|pal(ec|c…)|kost(ka|ki|kę|ką|ce|ek)|kolan(o|a|em|ie|ach)|' +
  'biodr…|obojczyk…|bark(u|i|iem)?|rami(ę|eni…)|łok(ieć|ci…)|nadgarst…|kręg(i|u|ów|osłup…)|miednic…|nos(a|em)?|szczęk…|' +
  'czaszk…|ud(o|a|em|zie)|piszczel…|podudzi…|przedrami…|stop(a|y|ę|ie)|pięt(a|y|ę)|ząb|zęb(a|y|ów)|koś(ć|ci…)|' +
  'dło(ń|ni…)|staw(u|ów)|ścięgn…|więzad…)>'
const injured = '<((z|po)łama|skręc|sparz|zwichn|stłuczon|pęknię|naderwa|zerwan)…'
/** "Złamane drzewo" and "zapalenie się instalacji" tell of nobody's health. */
const brokenThings =
  'praw(a|o)>|przepis|zasad|umow|regulamin|hasł|szyfr|zabezpiecz|zakaz|drzew|gałęz|konar|szlaban|maszt|słup|anten|klucz|zamk'
const burningThings =
  'się>|instalacj|przewod|silnik|świat|lamp|papieros|samochod|auta|pojazd|dom|budyn|komin|sadz|śmiet|olej|garnk'

const sensitiveWords = {
  health:
    `<choruj…, <(za)?chorował…, ${injured}( ${word}){0,2} ${partsOfBody}, ${partsOfBody}( ${word})? ${injured}, ` +
    `<złama(ni(e|a|u|em|ach)|ń)>(?! (${brokenThings})), <zapaleni(e|a|u|em)>(?! (${burningThings})), biodr…, ` +
    '<wstrząśnieni…, <zwichn…, <p?oparz(eni|on|y)…, <amput…, <krwotok…, <krwawi…, ' +
    // Walls have it too.
    `<w gipsie>, <gips(u|em)? (na|z)( ${word})? ${partsOfBody}, <zagipsowan…( ${word})? ${partsOfBody}, ` +
    `${partsOfBody}( ${word})? <(za)?gips…, ` +
    '<uraz(u|em|ie|y|ów|ami|ach|owi)?>, <(po)?urazow…, <żeb(ro|ra|er|rach|rami|rem)>(?! (grzejn|kalory|chłodn)), ' +
    '<OIOM(u|ie|em)?>, <SOR(u|ze|em)?>, ' +
    'choroba…, chorob…, <chor(y|a|ego|ej|ym)>, cukrzy…, insulin…, nadciśnieni…, nowotw(o|ó)r…, ' +
    '<rak(a|u|iem|owi)?>, <guz(a|em|y|ów)?>, przerzut(y|ów|ami)>, białacz…, chł?oniak…, chemioterapi…, ' +
    'radioterapi…, <(trakcie|po|bierze|na) chemi(a|i|ę|ą)>, onkolog…, kardiolog…, depresj…, nerwic…, schizofreni…, ' +
    'autyzm…, demencj…, alzheimer…, parkinson…, padaczk…, epilepsj…, stwardnieni…, przewlekł…, niepełnosprawn…, ' +
    'inwalid…, orzeczeni… o niepełnosprawności, operacj…, operowan…, <zabieg(u|owi|iem|i|ów|om|ami|ach)?>, szpital…, hospitaliz…, ' +
    'leczeni…, leczy(ł|ła|li)? się, się leczy(ł|ła|li)?>, diagnoz…, zawał…, zawale>, <udar(u|em|ze|y|ów)?>, ' +
    'wylew(u|em|ie)?>, <stent…, rozrusznik…, ' +
    'arytmi…, wieńcow…, przeszczep…, dializ…, endoprotez…, alergi…, astm…, tarczyc…, hashimoto, wątrob…, żółtaczk…, ' +
    '<HIV>, <AIDS>, <ciąż…, ciężarn…, poroni…, in( )?vitro, psychiatr…, psychoterapi…, uzależni(eni|on)…, alkoholi…, ' +
    'narkotyk…, otyłoś…, przyjmuje leki, <lek(i|ów|ami|ach)>',
  religion:
    'wyznani…, katolik…, katolic…, protestan…, prawosław…, muzułman…, <islam…, judaizm…, ateist…, świad(ek|k…) jehowy, ' +
    'jehow…, religijn…',
  orientation: 'orientacj… seksualn…, homoseksual…, biseksual…, <gej(a|em|owi|e)?>, lesbij…, transpłciow…',
  politics: 'poglądy polityczne, związk… zawodow…, związkow(iec|ca|cem)>, członk… partii',
}

const patternSigns: Record<string, string> = {
  '…': `[${letters}]*`,
  '<': `(?<![${letters}])`,
  '>': `(?![${letters}])`,
  ' ': '\\s+',
}

const sensitiveDataPatterns = [
  ...Object.values(sensitiveWords).flatMap((words) => words.split(', ')),
  ...healthPatterns,
]
  .map((word) => word.replace(/[…<> ]/g, (sign) => patternSigns[sign]))
  .map((source) => new RegExp(source, 'giu'))

/** What stands in place of such words. An answer that holds it must replace no text. */
export const hiddenWords = '[dane wrażliwe ukryte]'

/** Puts something else for each word of the special categories of personal data. */
export function replaceSensitiveWords(text: string, instead: (words: string) => string): string {
  return sensitiveDataPatterns.reduce((rest, pattern) => rest.replace(pattern, instead), text)
}

/** Hides them for good before a client's notes leave the device. Where the answer needs them back: `saidWords`. */
export function maskSensitiveData<Text extends string | null | undefined>(text: Text): Text | string {
  return text && replaceSensitiveWords(text, () => hiddenWords)
}

/** A short answer without what the model could not read: "Żona, brak grupówki ([dane wrażliwe ukryte])". */
export function withoutHiddenWords(answer: string): string {
  return answer.replace(/\s*\(?\[dane wrażliwe ukryte\]\)?/g, '')
}

/** Whether a text tells of somebody's health, faith and the like. */
export function isSensitive(text: string): boolean {
  return maskSensitiveData(text) !== text
}

export function stripSpacedDashes<Value>(value: Value): Value {
  return mapTexts(value, (text) => text.replace(/\s[–—]\s/g, ', '))
}

/** Changes every text at any depth. Keys that begin with "_" are the client's own additions and stay. */
function mapTexts<Value>(value: Value, change: (text: string) => string): Value {
  if (typeof value === 'string') return change(value) as Value
  if (Array.isArray(value)) return value.map((item) => mapTexts(item, change)) as Value
  if (typeof value !== 'object' || value === null) return value
  const entries = Object.entries(value).map(([key, item]) => [key, key.startsWith('_') ? item : mapTexts(item, change)])
  return Object.fromEntries(entries)
}

/** Escapes the quotation marks that a model left bare inside a JSON string. */
export function repairJsonQuotes(text: string): string {
  const closesString = /\s*([,}\]:]|$)/y
  let isInString = false
  return text.replace(/\\.|"/gs, (sign, position: number) => {
    if (sign !== '"') return sign
    closesString.lastIndex = position + 1
    if (isInString && !closesString.test(text)) return '\\"'
    isInString = !isInString
    return sign
  })
}

/** Frees a model's JSON of code fences, prose around it and stray quotes. The result may still not parse. */
export function cleanAiJson(answer: string): string {
  const bare = answer.replace(/```(json)?/g, '').trim()
  if (isJson(bare)) return bare
  const [start, end] = [bare.indexOf('{'), bare.lastIndexOf('}')]
  const object = start >= 0 && start < end ? bare.slice(start, end + 1) : bare
  if (isJson(object)) return object
  const repaired = repairJsonQuotes(object)
  return isJson(repaired) ? repaired : object
}

/** Throws when even the cleaned answer is no JSON. */
export function parseAiJson<Answer = unknown>(answer: string): Answer {
  return JSON.parse(cleanAiJson(answer))
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text)
    return true
  } catch {
    return false
  }
}
