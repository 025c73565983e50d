import { chooseStartLanguage, DEFAULT_LANGUAGE, type LanguageCode, languageOf } from '@/core/languages'
import { addCatalogue, type Catalogue, switchLanguage } from '@/core/text'
import signInTexts from '../../catalogues/pl/signIn'
import { readStored, writeStored } from './deviceStore'

const languageKey = 'kelvo_language'
const catalogues = import.meta.glob<Catalogue>('../../catalogues/*/index.ts', { import: 'default' })

async function loadCatalogue(language: LanguageCode): Promise<void> {
  addCatalogue(language, await catalogues[`../../catalogues/${language}/index.ts`]())
}

/** When the language's texts cannot be fetched, the one in use stays. */
async function switchOn(language: LanguageCode): Promise<void> {
  try {
    if (language !== DEFAULT_LANGUAGE) await loadCatalogue(language)
  } catch (error) {
    return console.warn('[App] language not loaded:', error)
  }
  switchLanguage(language)
  document.documentElement.lang = languageOf(language).locale
}

/** Makes the texts of the sign-in screen ready. Should the person's language not load, the app starts in Polish. */
export async function startLanguage(): Promise<void> {
  addCatalogue(DEFAULT_LANGUAGE, signInTexts)
  const language = chooseStartLanguage(readStored(languageKey), navigator.language || navigator.languages?.[0])
  await switchOn(language)
}

/** All Polish texts, on which every language falls back. Await it before anything but the sign-in screen shows. */
export function loadAllTexts(): Promise<void> {
  return loadCatalogue(DEFAULT_LANGUAGE)
}

export async function setLanguage(language: LanguageCode): Promise<void> {
  writeStored(languageKey, language)
  await switchOn(language)
}
