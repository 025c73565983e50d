import { useEffect } from 'react'
import { listenRemoteSignals } from '@/leads/contact/listenRemoteSignals'
import { db } from '@/platform/database'
import type { BinderProps } from '../root'

export default function PhoneRemote({ root }: BinderProps) {
  const { uid } = root.user
  useEffect(() => listenRemoteSignals(db, uid), [uid])
  return null
}
