import { useMemo } from 'react'
import { isOwnLead } from '@/core/leads/leadAccess'
import { BanerApk } from '@/needs/compliance/BanerApk'
import type { BinderProps } from '../root'

export default function Apk({ root }: BinderProps) {
  const { leads, user, apkUst, navigateToLead, setNeedsLead } = root
  const ownLeads = useMemo(() => leads.filter((lead) => isOwnLead(lead, user)), [leads, user])
  return (
    <BanerApk
      leads={ownLeads}
      ust={apkUst}
      onOtworzKlienta={({ id }) => navigateToLead(id)}
      onPrzygotuj={setNeedsLead}
    />
  )
}
