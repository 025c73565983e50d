import { useTranslation } from 'react-i18next'
import { type LanguageCode, languageOf } from '@/core/languages'
import { textLookup, type Translate } from '@/core/text'

/**
 * The text lookup of a screen, which is drawn again after a language switch.
 * With a section, keys are relative to it; without one they are full keys.
 */
export function useText(section?: string): { t: Translate; language: LanguageCode } {
  const { t: lookUp, i18n } = useTranslation(undefined, { i18n: textLookup, useSuspense: false })
  const t: Translate = (key, values = {}) => lookUp(section ? `${section}.${key}` : key, { replace: values })
  return { t, language: languageOf(i18n.language).code }
}
