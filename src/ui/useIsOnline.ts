import { useEffect, useState } from 'react'
import { db, onConnectionChange } from '@/platform/database'

/** Whether the server can be reached. */
export function useIsOnline(): boolean {
  const [isOnline, setIsOnline] = useState(true)
  useEffect(() => onConnectionChange(db, setIsOnline), [])
  return isOnline
}
