import { useEffect } from 'react'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { whatStandsInstead } from '@/leads/meetings/calendarEntries'
import { db, onLateRefusal, onRestore } from '@/platform/database'
import { useIsOnline } from '@/ui/useIsOnline'

/** Whether the server can be reached. A write that waited for it and was then refused is owned up to. */
export function useConnection(setAiToast: SetToast): boolean {
  useEffect(
    () =>
      onLateRefusal(db, async ({ error, paths }) => {
        const changedByOther = error.code === 'aborted' && (await whatStandsInstead(db, paths[0]))
        const message = changedByOther || translate('sek.App.zmianaZrobionaBezPolaczeniaOdrzucona')
        setAiToast({ type: 'error', message })
      }),
    [setAiToast],
  )
  useEffect(
    () => onRestore(db, () => setAiToast({ type: 'warning', stays: true, message: translate('auth.stateRestored') })),
    [setAiToast],
  )

  return useIsOnline()
}
