import { useSyncExternalStore } from 'react'
import type { LanguageCode } from '@/core/texts/languages'
import { currentLanguage, textLookup, type Translate, translateInto } from '@/core/texts/text'
import { forgetDrawn } from './compilerRuntime'

const screens = new Set<() => void>()

textLookup.on('languageChanged', () => {
  forgetDrawn()
  screens.forEach((redraw) => redraw())
})

function onLanguageSwitch(redraw: () => void): () => void {
  screens.add(redraw)
  return () => screens.delete(redraw)
}

/**
 * The text lookup of a screen, which is drawn again after a language switch.
 * With a section, keys are relative to it; without one they are full keys.
 * Every row of a list calls it several times, so it must cost next to nothing.
 */
export function useText(section?: string): { t: Translate; language: LanguageCode } {
  const language = useSyncExternalStore(onLanguageSwitch, currentLanguage, currentLanguage)
  const t: Translate = (key, values) => translateInto(language, section ? `${section}.${key}` : key, values)
  return { t, language }
}

/** Puts what somebody said into the quotation marks of the language. */
export function useQuotes(): (text: string | null | undefined) => string {
  const { t } = useText('common')
  return (text) => t('quoted', { text: text ?? '' })
}
