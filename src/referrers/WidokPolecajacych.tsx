/*
 * Puts together an agent's page of referrers from the records filed under his uid and the mode
 * that his organization sets. The mode drives the banners and the two locks handed to the panel,
 * so page and panel follow the same decision. An agent without a real office also gets the
 * agreement editor here, keyed by his own uid and with no orgId.
 */
import type { RequestConfirm } from '@/ui/confirmRequest'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { trybPolecajacych } from '@/core/people/structurePolicy'
import type { Organization } from '@/core/records/organization'
import type { SessionUser } from '@/core/records/user'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Page } from '@/ui/Page'
import { EdytorWzoruUmowy } from './agreements/EdytorWzoruUmowy'
import { PanelPolecajacych } from './PanelPolecajacych'
import { useZywiPolecajacy } from './useDanePolecajacych'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

interface Props {
  user: SessionUser
  currentOrgData: Organization | null
  onPowrot?: () => void
  getDisplayName: (email: string) => string
  navigateToLead: (leadId: string) => void
  requestConfirm: RequestConfirm
}

/** An agent's own referrers. */
export function WidokPolecajacych(props: Props) {
  const { user, currentOrgData, onPowrot, getDisplayName, navigateToLead, requestConfirm } = props
  const { T } = useEtykietyPolecajacych()
  const dane = useZywiPolecajacy('agentUid', user.uid)
  // The mode works in two steps: 'wylaczone' locks all adding, while anything other than 'wszyscy'
  // locks new referrers. With 'menadzer' the first lock is therefore false and the second true,
  // and a banner explains it.
  const mode = trybPolecajacych(currentOrgData)
  const isOff = mode === 'wylaczone'

  return (
    <Page title={T('tytulAgent')} text={T('podtytulAgent')}>
      {!isRealOfficeId(user.orgId) && <EdytorWzoruUmowy uid={user.uid} />}
      {mode === 'menadzer' && <Banner>{T('tylkoMenadzerAgent')}</Banner>}
      {isOff && <Banner tone="warning">{T('funkcjaWylaczona')}</Banner>}
      <PanelPolecajacych
        tryb="agent"
        biuroAgenta={officeIdOf(user)}
        dane={dane}
        nazwaAgenta={({ agentEmail = '' }) => getDisplayName(agentEmail)}
        zablokowaneDodawanie={isOff}
        zablokowanyNowyPolecajacy={mode !== 'wszyscy'}
        onOtworzKarte={navigateToLead}
        requestConfirm={requestConfirm}
      />
      {onPowrot && (
        <Button variant="ghost" className="self-center" onClick={onPowrot}>
          {T('wroc')}
        </Button>
      )}
    </Page>
  )
}
