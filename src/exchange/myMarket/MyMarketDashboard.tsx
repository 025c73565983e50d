import { ArrowLeft, ShoppingBag, Store } from 'lucide-react'
import { useState } from 'react'
import { type Constraint, where } from '@/core/database/documents'
import { isConfirmed, type RequestConfirm } from '@/core/confirmRequest'
import { formatAmount2 } from '@/core/formatAmounts'
import { leadIndexCollection } from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import type { SetToast } from '@/core/toastMessage'
import type { Database } from '@/platform/database'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { LoadFailed } from '@/ui/LoadFailed'
import { Page } from '@/ui/Page'
import { Skeleton } from '@/ui/Skeleton'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { Tabs } from '@/ui/Tabs'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { boughtBy, newestFirst } from '../boughtLeads'
import { callLeadHub, outcomeOf } from '../hubService'
import { useWallet } from '../useWallet'
import { BoughtLead } from './BoughtLead'
import { ListedLead } from './ListedLead'
import { MarketComplaintDialog } from './MarketComplaintDialog'
import { activeListings, isSoldBy, spentOn } from './myMarket'
import { submitMarketComplaint } from './submitMarketComplaint'

interface Props {
  db: Database
  user: Pick<SessionUser, 'uid' | 'email' | 'name'>
  setAiToast: SetToast
  requestConfirm: RequestConfirm
  onBack: () => void
}

function useLeads(condition: Constraint, timeOf: (lead: Lead) => unknown) {
  const { records, loading, error } = useList<Lead>([leadIndexCollection], [condition])
  return { leads: newestFirst(records, timeOf), loading, error }
}

export function MyMarketDashboard({ db, user, setAiToast, requestConfirm, onBack }: Props) {
  const { t } = useText('myMarket')
  const bought = useLeads(boughtBy(user.uid), (lead) => lead.purchasedAt)
  const listed = useLeads(where('originalOwnerId', '==', user.uid), (lead) => lead.updatedAt || lead.createdAt)
  const { wallet } = useWallet()
  const [tab, setTab] = useState<'bought' | 'listed'>('bought')
  const [complaintLead, setComplaintLead] = useState<Lead | null>(null)
  const { leads, loading, error } = tab === 'bought' ? bought : listed

  async function withdrawListing(leadId: string) {
    if (!(await isConfirmed(requestConfirm, t('confirmWithdraw')))) return
    const outcome = await outcomeOf(callLeadHub('gieldaWystaw', { akcja: 'wycofaj', leadId }))
    if (outcome.success) return setAiToast({ type: 'success', message: t('withdrawn') })
    setAiToast({ type: 'error', message: `${t('withdrawError')} ${outcome.error}` })
  }

  return (
    <Page
      title={t('title')}
      actions={
        <Button icon={ArrowLeft} onClick={onBack}>
          {t('backToMarket')}
        </Button>
      }
    >
      <StatGroup>
        <StatTile label={t('spent')} value={formatAmount2(spentOn(bought.leads))} unit="PLN" />
        <StatTile label={t('earned')} value={wallet.error ? '—' : formatAmount2(wallet.zarobiono)} unit="PLN" />
        <StatTile label={t('activeListings')} value={activeListings(user.uid, listed.leads)} />
      </StatGroup>
      <Tabs
        label={t('title')}
        options={[
          { value: 'bought', label: `${t('bought')} (${bought.leads.length})` },
          { value: 'listed', label: `${t('listed')} (${listed.leads.length})` },
        ]}
        value={tab}
        onChange={setTab}
      >
        {loading && <Skeleton lines={4} />}
        {error && <LoadFailed />}
        {!loading && !error && leads.length === 0 && (
          <EmptyState
            icon={tab === 'bought' ? ShoppingBag : Store}
            title={t(tab === 'bought' ? 'nothingBought' : 'nothingListed')}
            text={t(tab === 'bought' ? 'nothingBoughtHint' : 'nothingListedHint')}
          />
        )}
        <ul key={tab} className="flex flex-col gap-3">
          <InPortions items={leads}>
            {(lead) =>
              tab === 'bought' ? (
                <BoughtLead key={lead.id} lead={lead} onComplain={() => setComplaintLead(lead)} />
              ) : (
                <ListedLead
                  key={lead.id}
                  lead={lead}
                  isSold={isSoldBy(user.uid, lead)}
                  onWithdraw={() => withdrawListing(lead.id)}
                />
              )
            }
          </InPortions>
        </ul>
      </Tabs>
      {complaintLead && (
        <MarketComplaintDialog
          lead={complaintLead}
          onSubmit={(complaint) => submitMarketComplaint(db, user, complaintLead, complaint)}
          onClose={() => setComplaintLead(null)}
        />
      )}
    </Page>
  )
}
