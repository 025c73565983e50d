import { chooseStartLanguage, DEFAULT_LANGUAGE, type LanguageCode, languageOf } from '@/core/texts/languages'
import { addCatalogue, type Catalogue, currentLanguage, inLanguage, switchLanguage } from '@/core/texts/text'
import signInTexts from '../../catalogues/pl/signIn'
import { readStored, removeStored, writeStored } from './deviceStore'

/** Chosen on this device. */
const languageKey = 'kelvo_language'
/** Of whoever is signed in, until he signs out: the device may be somebody else's. */
const ownLanguageKey = 'kelvo_own_language'
/** What the sign-in screen shows, and everything, by language. */
const signInFiles = import.meta.glob<Catalogue>(['../../catalogues/*/signIn.ts', '!../../catalogues/pl/signIn.ts'], {
  import: 'default',
})
const wholeFiles = import.meta.glob<Catalogue>('../../catalogues/*/index.ts', { import: 'default' })
let isSignedIn = false
/** The last choice. A language that arrives after it is not wanted any more. */
let wanted: LanguageCode = DEFAULT_LANGUAGE

async function loadCatalogue(language: LanguageCode): Promise<void> {
  const folder = `../../catalogues/${language}`
  const isWhole = isSignedIn
  const load = isWhole ? wholeFiles[`${folder}/index.ts`] : signInFiles[`${folder}/signIn.ts`]
  addCatalogue(language, await load())
  // The rest was called for while the texts of the sign-in screen were on their way.
  if (isSignedIn !== isWhole) await loadCatalogue(language)
}

/** Polish is always there. When another language cannot be fetched, the one in use stays. */
export async function loadTranslation(language: LanguageCode): Promise<boolean> {
  try {
    if (language !== DEFAULT_LANGUAGE) await loadCatalogue(language)
    return true
  } catch (error) {
    console.warn('[App] language not loaded:', error)
    return false
  }
}

/** For what a client or a colleague reads: `write` words it in the language of its reader. */
export async function writtenFor<R>({ language }: { language: LanguageCode }, write: () => R): Promise<R> {
  await loadTranslation(language)
  return inLanguage(language, write)
}

async function switchOn(language: LanguageCode): Promise<void> {
  wanted = language
  if (!(await loadTranslation(language)) || wanted !== language) return
  switchLanguage(language)
  document.documentElement.lang = languageOf(language).locale
}

/** Makes the texts of the sign-in screen ready. Should the person's language not load, the app starts in Polish. */
export async function startLanguage(): Promise<void> {
  addCatalogue(DEFAULT_LANGUAGE, signInTexts)
  const stored = readStored(ownLanguageKey) ?? readStored(languageKey)
  const language = chooseStartLanguage(stored, navigator.language || navigator.languages?.[0])
  await switchOn(language)
}

/** All texts, with the Polish ones as a fallback. Await it before anything but the sign-in screen shows. */
export async function loadAllTexts(): Promise<void> {
  isSignedIn = true
  await Promise.all([loadCatalogue(DEFAULT_LANGUAGE), loadTranslation(currentLanguage())])
}

type ChoiceListener = (language: LanguageCode) => void
let hearChoice: ChoiceListener | null = null
/** Made before anybody listened, as on the sign-in screen. */
let untoldChoice: LanguageCode | null = null

/** The person's own choice. */
export async function setLanguage(language: LanguageCode): Promise<void> {
  writeStored(languageKey, language)
  removeStored(ownLanguageKey)
  if (hearChoice) hearChoice(language)
  else untoldChoice = language
  await switchOn(language)
}

/** Tells of each choice, also of one that was just made on the sign-in screen. Gives what ends it. */
export function onLanguageChosen(listener: ChoiceListener): () => void {
  hearChoice = listener
  if (untoldChoice) listener(untoldChoice)
  untoldChoice = null
  return () => {
    if (hearChoice === listener) hearChoice = null
  }
}

/** What he has chosen on another device. */
export async function takeOwnLanguage(language: LanguageCode): Promise<void> {
  writeStored(ownLanguageKey, language)
  await switchOn(language)
}

export function forgetOwnLanguage(): void {
  removeStored(ownLanguageKey)
}
