import { useEffect, useEffectEvent } from 'react'
import type { ViewId } from '@/core/views'

/** The back button steps back inside the app and never leaves it: the entry that it takes is put back at once. */
export function useBackButton(view: ViewId, onBack: () => void): void {
  useEffect(() => history.pushState({ view }, ''), [view])

  const stepBack = useEffectEvent(() => {
    history.pushState({ view }, '')
    onBack()
  })

  useEffect(() => {
    const listener = () => stepBack()
    window.addEventListener('popstate', listener)
    return () => window.removeEventListener('popstate', listener)
  }, [])
}
