import { ArrowLeft, ShoppingBag, Store } from 'lucide-react'
import { useState } from 'react'
import { where } from '@/core/database/documents'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { leadIndexCollection, marketComplaintsCollection, marketPurchasesCollection } from '@/core/database/paths'
import { czyMenadzerBiura } from '@/core/people/roles'
import type { ComplaintRecord, SoldContact } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import type { SetToast } from '@/ui/toastMessage'
import type { ClientToForget } from '@/leads/gdpr/forgetClient'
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
import { withReport } from '../withReport'
import { callLeadHub, fileComplaint, outcomeOf } from '../hubService'
import { type BoughtContact, useBoughtContacts } from '../useBoughtContacts'
import { useWallet } from '../useWallet'
import { BoughtLead } from './BoughtLead'
import { ListedLead } from './ListedLead'
import { MarketComplaintDialog } from './MarketComplaintDialog'
import { TeamSales } from './TeamSales'
import { activeListings, isOfContact, isSoldBy, listedContacts } from './myMarket'

interface Props {
  user: Pick<SessionUser, 'uid' | 'role' | 'orgId'>
  setAiToast: SetToast
  requestConfirm: RequestConfirm
  /** Opens the window in which a client is forgotten. */
  onForget: (lead: ClientToForget) => void
  /** Of whoever is being forgotten just now. */
  forgottenId: string
  onBack: () => void
}

export function MyMarketDashboard(props: Props) {
  const { user, setAiToast, requestConfirm, onForget, forgottenId, onBack } = props
  const { t } = useText('myMarket')
  const bought = useBoughtContacts(user.uid)
  const listed = useList<Lead>([leadIndexCollection], [where('originalOwnerId', '==', user.uid)])
  const ofSeller = where('sellerUid', '==', user.uid)
  const sales = useList<SoldContact>([marketPurchasesCollection], [ofSeller])
  const complaints = useList<ComplaintRecord>([marketComplaintsCollection], [ofSeller])
  const listedRows = listedContacts(listed.records, sales.records)
  const { wallet } = useWallet()
  const [tab, setTab] = useState<'bought' | 'listed'>('bought')
  const [complained, setComplained] = useState<BoughtContact | null>(null)
  const offered = { loading: listed.loading || sales.loading, error: listed.error ?? sales.error }
  const { loading, error } = tab === 'bought' ? bought : offered
  const count = (tab === 'bought' ? bought.contacts : listedRows).length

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
        <StatTile label={t('spent')} value={wallet.error ? '—' : formatMoney(wallet.wydano, '')} unit="PLN" />
        <StatTile label={t('earned')} value={wallet.error ? '—' : formatMoney(wallet.zarobiono, '')} unit="PLN" />
        <StatTile label={t('activeListings')} value={activeListings(user.uid, listed.records)} />
      </StatGroup>
      <Tabs
        label={t('title')}
        options={[
          { value: 'bought', label: `${t('bought')} (${bought.contacts.length})` },
          { value: 'listed', label: `${t('listed')} (${listedRows.length})` },
        ]}
        value={tab}
        onChange={setTab}
      >
        {loading && <Skeleton lines={4} />}
        {error && <LoadFailed />}
        {!loading && !error && count === 0 && (
          <EmptyState
            icon={tab === 'bought' ? ShoppingBag : Store}
            title={t(tab === 'bought' ? 'nothingBought' : 'nothingListed')}
            text={t(tab === 'bought' ? 'nothingBoughtHint' : 'nothingListedHint')}
          />
        )}
        <ul key={tab} className="flex flex-col gap-3">
          {tab === 'bought' ? (
            <InPortions items={bought.contacts}>
              {(contact) => (
                <BoughtLead
                  key={contact.id}
                  contact={contact}
                  onComplain={() => setComplained(contact)}
                  onForget={onForget}
                />
              )}
            </InPortions>
          ) : (
            <InPortions items={listedRows}>
              {(contact) => (
                <ListedLead
                  key={contact.id}
                  contact={contact}
                  isSold={!contact.lead || isSoldBy(user.uid, contact.lead)}
                  complaint={complaints.records.find((one) => isOfContact(one, contact))}
                  onWithdraw={() => contact.lead && withdrawListing(contact.lead.id)}
                  onForget={onForget}
                />
              )}
            </InPortions>
          )}
        </ul>
        {tab === 'listed' && czyMenadzerBiura(user.role, user.orgId) && (
          <TeamSales forgottenId={forgottenId} onForget={onForget} />
        )}
      </Tabs>
      {complained && (
        <MarketComplaintDialog
          name={complained.lead?.name}
          onSubmit={({ reason, note }) => withReport(fileComplaint(complained.id, reason, note), t('complaintSent'))}
          onClose={() => setComplained(null)}
        />
      )}
    </Page>
  )
}
