const table = [
  ['pl', 'Polski', 'PL', 'pl-PL'],
  ['en', 'English', 'GB', 'en-GB'],
  ['de', 'Deutsch', 'DE', 'de-DE'],
  ['nl', 'Nederlands', 'NL', 'nl-NL'],
  ['fr', 'Français', 'FR', 'fr-FR'],
  ['ro', 'Română', 'RO', 'ro-RO'],
  ['cz', 'Čeština', 'CZ', 'cs-CZ'],
  ['sk', 'Slovenčina', 'SK', 'sk-SK'],
  ['hu', 'Magyar', 'HU', 'hu-HU'],
  ['bg', 'Български', 'BG', 'bg-BG'],
  ['el', 'Ελληνικά', 'GR', 'el-GR'],
  ['es', 'Español', 'ES', 'es-ES'],
  ['it', 'Italiano', 'IT', 'it-IT'],
  ['tr', 'Türkçe', 'TR', 'tr-TR'],
] as const

export type LanguageCode = (typeof table)[number][0]

export interface Language {
  code: LanguageCode
  /** The language's own name for itself. */
  name: string
  /** The country whose flag stands beside the name. */
  flag: (typeof table)[number][2]
  /** For formatting dates and numbers. It differs from the code in Czech and in English, where 4/5 would be April. */
  locale: string
  speechTag: string
}

/** In the order of the language picker. */
export const supportedLanguages: readonly Language[] = table.map(([code, name, flag, speechTag]) => ({
  code,
  name,
  flag,
  locale: code === 'en' ? speechTag : speechTag.slice(0, 2),
  speechTag,
}))

export const SUPPORTED_LANGUAGES: readonly LanguageCode[] = supportedLanguages.map((language) => language.code)

export const DEFAULT_LANGUAGE: LanguageCode = 'pl'

/** The app names its language with each call, and the server answers in it. */
export const languageHeader = 'x-kelvo-language'

export function isLanguageCode(code: unknown): code is LanguageCode {
  return SUPPORTED_LANGUAGES.includes(code as LanguageCode)
}

/** The entry for the first two letters of a code; Polish when there is none. */
export function languageOf(code: string | null | undefined): Language {
  return supportedLanguages.find((language) => language.code === code?.slice(0, 2)) ?? supportedLanguages[0]
}

/** The person's own choice, else the browser's language, else English for a browser in a language we lack. */
export function chooseStartLanguage(stored: string | null, browserLanguage: string | undefined): LanguageCode {
  if (isLanguageCode(stored)) return stored
  if (!browserLanguage) return DEFAULT_LANGUAGE
  const letters = browserLanguage.slice(0, 2).toLowerCase()
  return isLanguageCode(letters) ? letters : 'en'
}
