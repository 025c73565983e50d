import { useState } from 'react'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'

/** Whether a bar was put away for as long as this tab stays open. */
export function useSessionHide(key: string) {
  const [ukryty, setHidden] = useState(() => readStored(key, 'session') === '1')
  return {
    ukryty,
    ukryj() {
      writeStored(key, '1', 'session')
      setHidden(true)
    },
    pokaz() {
      removeStored(key, 'session')
      setHidden(false)
    },
  }
}
