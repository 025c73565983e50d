import { useSyncExternalStore } from 'react'
import { isPhoneWidth } from '@/platform/device'

function onResize(notify: () => void) {
  window.addEventListener('resize', notify)
  return () => window.removeEventListener('resize', notify)
}

/** For what differs in behaviour on a phone. For looks alone use the `narrow:` and `touch:` classes. */
export function useIsPhone(): boolean {
  return useSyncExternalStore(onResize, isPhoneWidth)
}
