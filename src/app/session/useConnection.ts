import { useEffect } from 'react'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { db, onLateRefusal } from '@/platform/database'
import { useIsOnline } from '@/ui/useIsOnline'

/** Whether the server can be reached. A write that waited for it and was then refused is owned up to. */
export function useConnection(setAiToast: SetToast): boolean {
  useEffect(
    () =>
      onLateRefusal(db, () =>
        setAiToast({ type: 'error', message: translate('sek.App.zmianaZrobionaBezPolaczeniaOdrzucona') }),
      ),
    [setAiToast],
  )

  return useIsOnline()
}
