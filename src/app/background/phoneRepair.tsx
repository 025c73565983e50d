import { useEffect } from 'react'
import { repairLeadPhones } from '@/leads/importExport/repairLeadPhones'
import type { BinderProps } from '../root'

export default function PhoneRepair({ root }: BinderProps) {
  const { user, myAssistantDelegations, leads } = root
  useEffect(() => {
    void repairLeadPhones({ user, myAssistantDelegations }, leads)
  }, [user, myAssistantDelegations, leads])
  return null
}
