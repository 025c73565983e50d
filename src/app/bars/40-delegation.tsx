import { mayOpenPortfolio } from '@/core/people/delegationRules'
import type { ActingAs } from '@/core/records/secretariat'
import { hasUnsavedDraft } from '@/ui/unsavedDraft'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'
import { DelegationBar } from './DelegationBar'

/** Whoever may not see the other person's book of policies first leaves it, and is asked before anything is lost. */
function workAs({ view, handleViewChange, setActingAs }: Root, boss: ActingAs | null) {
  if (view === 'portfolio' && !mayOpenPortfolio(boss)) {
    handleViewChange('dashboard')
    if (hasUnsavedDraft()) return
  }
  setActingAs(boss)
}

export default function Delegation({ root }: BinderProps) {
  const { actingAs, myAssistantDelegations, user } = root
  const actions = useActions(root, { workAs })
  return (
    <DelegationBar
      actingAs={actingAs}
      delegations={myAssistantDelegations}
      setActingAs={actions.workAs}
      ownName={user.name || user.email}
    />
  )
}
