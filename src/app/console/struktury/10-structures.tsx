import { StrukturyView } from '@/teams/console/StrukturyView'
import type { BinderProps } from '../../root'

export default function Structures({ root }: BinderProps) {
  const { user, allAccounts, allCompanies, requestConfirm } = root
  return (
    <StrukturyView email={user.email} people={allAccounts} offices={allCompanies} requestConfirm={requestConfirm} />
  )
}
