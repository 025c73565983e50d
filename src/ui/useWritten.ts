import { useEffect, useState } from 'react'
import type { LanguageCode } from '@/core/texts/languages'
import { inLanguage } from '@/core/texts/text'
import { loadTranslation } from '@/platform/language'
import { useText } from './useText'

/** What somebody else will read, in his language; null until its texts are here. Else see `writtenFor`. */
export function useWritten<R>({ language }: { language: LanguageCode }, write: () => R): R | null {
  const { language: own } = useText()
  const [loaded, setLoaded] = useState(own)
  const isHere = [own, loaded].includes(language)

  useEffect(() => {
    if (isHere) return
    let isWanted = true
    // Where they cannot be fetched, Polish stands in.
    void loadTranslation(language).then(() => isWanted && setLoaded(language))
    return () => {
      isWanted = false
    }
  }, [isHere, language])

  return isHere ? inLanguage(language, write) : null
}
