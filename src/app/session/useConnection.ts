import { useEffect, useState } from 'react'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { db, onConnectionChange, onLateRefusal } from '@/platform/database'

/** Whether the server can be reached. A write that waited for it and was then refused is owned up to. */
export function useConnection(setAiToast: SetToast): boolean {
  const [isOnline, setIsOnline] = useState(true)

  useEffect(() => onConnectionChange(db, setIsOnline), [])
  useEffect(
    () =>
      onLateRefusal(db, () =>
        setAiToast({ type: 'error', message: translate('sek.App.zmianaZrobionaBezPolaczeniaOdrzucona') }),
      ),
    [setAiToast],
  )

  return isOnline
}
