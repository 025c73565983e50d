import { useEffect } from 'react'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { db, onRestore } from '@/platform/database'
import { useIsOnline } from '@/ui/useIsOnline'

/** Whether the server can be reached. */
export function useConnection(setAiToast: SetToast): boolean {
  useEffect(
    () => onRestore(db, () => setAiToast({ type: 'warning', stays: true, message: translate('auth.stateRestored') })),
    [setAiToast],
  )

  return useIsOnline()
}
