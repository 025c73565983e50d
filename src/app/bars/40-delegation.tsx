import type { BinderProps } from '../root'
import { DelegationBar } from './DelegationBar'

export default function Delegation({ root }: BinderProps) {
  const { actingAs, myAssistantDelegations, setActingAs, user } = root
  return (
    <DelegationBar
      actingAs={actingAs}
      delegations={myAssistantDelegations}
      setActingAs={setActingAs}
      ownName={user.name || user.email}
    />
  )
}
