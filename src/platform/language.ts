import { chooseStartLanguage, DEFAULT_LANGUAGE, type LanguageCode, languageOf } from '@/core/languages'
import { addCatalogue, type Catalogue, currentLanguage, switchLanguage } from '@/core/text'
import signInTexts from '../../catalogues/pl/signIn'
import { readStored, writeStored } from './deviceStore'

const languageKey = 'kelvo_language'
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

async function switchOn(language: LanguageCode): Promise<void> {
  wanted = language
  if (!(await loadTranslation(language)) || wanted !== language) return
  switchLanguage(language)
  document.documentElement.lang = languageOf(language).locale
}

/** Makes the texts of the sign-in screen ready. Should the person's language not load, the app starts in Polish. */
export async function startLanguage(): Promise<void> {
  addCatalogue(DEFAULT_LANGUAGE, signInTexts)
  const language = chooseStartLanguage(readStored(languageKey), navigator.language || navigator.languages?.[0])
  await switchOn(language)
}

/** All texts, with the Polish ones as a fallback. Await it before anything but the sign-in screen shows. */
export async function loadAllTexts(): Promise<void> {
  isSignedIn = true
  await Promise.all([loadCatalogue(DEFAULT_LANGUAGE), loadTranslation(currentLanguage())])
}

export async function setLanguage(language: LanguageCode): Promise<void> {
  writeStored(languageKey, language)
  await switchOn(language)
}
