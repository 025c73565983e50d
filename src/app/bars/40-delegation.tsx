import { lacksScope, mayOpenPortfolio } from '@/core/people/delegationRules'
import type { ActingAs } from '@/core/records/secretariat'
import type { ViewId } from '@/core/views'
import { hasUnsavedDraft } from '@/ui/unsavedDraft'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'
import { DelegationBar } from './DelegationBar'

/** They belong to whoever is signed in, for whomever she works elsewhere. */
const ownScreens: readonly ViewId[] = [
  'secretariat',
  'notes',
  'team_board',
  'office',
  'email_studio',
  'polecajacy',
  'z_panelu',
  'lead_market',
  'my_market',
  'reports',
  'call_tracker',
  'trener_ai',
  'diagram_editor',
  'settings',
]

function isOwnScreen({ view, actingAs }: Root): boolean {
  const showsCalendar = view === 'calendar' || view === 'tasks'
  return ownScreens.includes(view) || (showsCalendar && lacksScope(actingAs, 'calendar'))
}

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
      isOwnScreen={isOwnScreen(root)}
      delegations={myAssistantDelegations}
      setActingAs={actions.workAs}
      ownName={user.name || user.email}
    />
  )
}
