import { useEffect, useEffectEvent, useRef } from 'react'
import { DEFAULT_LANGUAGE, isLanguageCode, type LanguageCode } from '@/core/texts/languages'
import { userPath } from '@/core/database/paths'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { currentLanguage } from '@/core/texts/text'
import { db, updateDocument } from '@/platform/database'
import { onLanguageChosen, takeOwnLanguage } from '@/platform/language'

/** A person's chosen language goes with him to each device, and pushes and mails reach him in it. */
export function useKeptLanguage({ uid, language, isLanguageChosen }: SessionUser, isOwnSession: boolean) {
  const justChosen = useRef<LanguageCode>(null)

  function keep(change: Pick<UserProfile, 'language' | 'isLanguageChosen'>) {
    updateDocument(db, userPath(uid), change).catch((error: unknown) => console.warn('[App] language not kept:', error))
  }
  const choose = useEffectEvent((chosen: LanguageCode) => {
    if (isLanguageChosen && language === chosen) return
    justChosen.current = chosen
    keep({ language: chosen, isLanguageChosen: true })
  })
  const follow = useEffectEvent(() => {
    // The profile has yet to hear of it.
    if (justChosen.current && justChosen.current !== language) return
    justChosen.current = null
    if (isLanguageChosen && isLanguageCode(language)) void takeOwnLanguage(language)
    // A borrowed device may have left its language in an older profile.
    else if (language && language !== DEFAULT_LANGUAGE && currentLanguage() === DEFAULT_LANGUAGE)
      keep({ language: DEFAULT_LANGUAGE })
  })

  useEffect(() => (isOwnSession ? onLanguageChosen((chosen) => choose(chosen)) : undefined), [isOwnSession])
  useEffect(() => {
    if (isOwnSession) follow()
  }, [isOwnSession, language, isLanguageChosen])
}
