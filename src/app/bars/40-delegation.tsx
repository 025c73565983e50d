import { lacksScope, mayOpenPortfolio } from '@/core/people/delegationRules'
import type { ActingAs } from '@/core/records/secretariat'
import { homeView, type ViewId } from '@/core/views'
import { begin, workFor } from '../navigation/trail'
import { moveOrAsk } from '../navigation/unsavedTexts'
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

/** She is asked before an open client closes, or the book of policies that she may not see of the other one. */
function chooseAdviser(root: Root, boss: ActingAs | null) {
  const { view, expandedLeadId, portfolioLeadId, setTrail } = root
  const mayStay = view !== 'portfolio' || mayOpenPortfolio(boss)
  const choose = () => {
    if (!mayStay) setTrail(begin({ view: homeView }))
    setTrail(workFor(boss?.bossUid ?? null))
  }
  if (mayStay && !expandedLeadId && !portfolioLeadId) choose()
  else moveOrAsk(root, choose)
}

export default function Delegation({ root }: BinderProps) {
  const { actingAs, myAssistantDelegations, user } = root
  const actions = useActions(root, { chooseAdviser })
  return (
    <DelegationBar
      actingAs={actingAs}
      isOwnScreen={isOwnScreen(root)}
      delegations={myAssistantDelegations}
      setActingAs={actions.chooseAdviser}
      ownName={user.name || user.email}
    />
  )
}
