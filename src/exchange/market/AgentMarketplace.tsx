import { Receipt, ShoppingBag, Store, Wallet as WalletIcon } from 'lucide-react'
import { useState } from 'react'
import { formatMoney } from '@/core/amounts/formatAmounts'
import type { LeadGieldy } from '@/core/records/exchange'
import type { SessionUser } from '@/core/records/user'
import { withColon } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { Page } from '@/ui/Page'
import { Skeleton } from '@/ui/Skeleton'
import { useText } from '@/ui/useText'
import { buyLeadAction, refreshMarketLeads, type Wallet } from '../hubService'
import { useMarketLeads } from '../useMarketLeads'
import { useWallet } from '../useWallet'
import { MarketFilterBar } from './MarketFilterBar'
import { filterMarketLeads, listingOfLead, marketPrice, noMarketFilters } from './marketLead'
import { MarketLeadCard } from './MarketLeadCard'
import { MarketLeadDetails } from './MarketLeadDetails'
import { PurchaseHistory } from './PurchaseHistory'
import { TermsLink } from './TermsLink'

interface Props {
  user: Pick<SessionUser, 'uid' | 'email' | 'name' | 'marketBalance'>
  setAiToast: SetToast
  /** Opens his purchases and listings. */
  onOpenMyMarket: () => void
}

export function AgentMarketplace({ user, setAiToast, onOpenMyMarket }: Props) {
  const { t } = useText()
  const { leads, error, loading } = useMarketLeads()
  const { wallet, readWallet } = useWallet(user.marketBalance)
  const [filters, setFilters] = useState(noMarketFilters)
  const [selected, setSelected] = useState<LeadGieldy | null>(null)
  const [isBuying, setIsBuying] = useState(false)
  const [isHistoryOpen, setIsHistoryOpen] = useState(false)
  const shown = filterMarketLeads(leads, filters)
  const isFiltered = Object.values(filters).some(Boolean)

  async function buyMarketLead(lead: LeadGieldy) {
    setIsBuying(true)
    const outcome = await buyLeadAction(lead.id, user.name || user.email, marketPrice(lead))
    const onOffer = await refreshMarketLeads()
    setIsBuying(false)
    if (!outcome.success) {
      // He may have another price by now. Until the buyer is told so, the one that he has read stays.
      setSelected((current) => onOffer.find(({ id }) => id === current?.id) ?? current)
      return setAiToast({ type: 'error', message: `${withColon(t('marketplace.buyError'))} ${outcome.error}` })
    }
    setAiToast({ type: 'success', message: `✅ ${t('marketplace.leadUnlocked')}` })
    setSelected(null)
    await readWallet()
  }

  const clear = <Button onClick={() => setFilters(noMarketFilters)}>{t('marketplace.clearFilters')}</Button>

  return (
    <Page
      title={`${t('marketplace.title')} ${t('sek.AgentMarketplace.premium')}`}
      text={`${t('marketplace.activeOpportunities')} (${shown.length})`}
      actions={
        <>
          <Balance wallet={wallet} />
          <Button icon={ShoppingBag} onClick={() => setIsHistoryOpen(true)}>
            {t('marketplace.myPurchases')}
          </Button>
          <Button icon={Receipt} onClick={onOpenMyMarket}>
            {t('marketplace.myListings')}
          </Button>
        </>
      }
    >
      <MarketFilterBar
        filters={filters}
        onChange={setFilters}
        counts={`${shown.length} / ${leads.length}`}
        clear={isFiltered && clear}
      />
      {error && (
        <Banner tone="danger" title={t('sek.AgentMarketplace.nieUdaloSiePobracListyLeadow')}>
          {error}
        </Banner>
      )}
      {loading && <Skeleton lines={6} />}
      {!loading && !error && shown.length === 0 && (
        <div className="panel">
          {isFiltered ? (
            <EmptyState
              icon={Store}
              title={t('marketplace.noLeadsMatch')}
              text={t('marketplace.noLeadsMatchHint')}
              action={clear}
            />
          ) : (
            <EmptyState icon={Store} title={t('marketplace.noLeadsAtAll')} text={t('marketplace.noLeadsAtAllHint')} />
          )}
        </div>
      )}
      <ul className="grid gap-3 @2xl/area:grid-cols-2 wide:grid-cols-3">
        <InPortions items={shown} portion={60}>
          {(lead) => (
            <li key={lead.id} className="min-w-0">
              <MarketLeadCard lead={lead} onOpen={() => setSelected(lead)} />
            </li>
          )}
        </InPortions>
      </ul>
      <p className="text-sm">
        <TermsLink>{t('marketplace.regulationsPremium')}</TermsLink>
      </p>

      {selected && (
        <MarketLeadDetails
          lead={selected}
          purchase={
            selected.agentUid === user.uid
              ? null
              : { balance: wallet.saldo, isBuying, onBuy: () => buyMarketLead(selected) }
          }
          onClose={() => setSelected(null)}
        />
      )}
      {isHistoryOpen && (
        <PurchaseHistory
          uid={user.uid}
          onClose={() => setIsHistoryOpen(false)}
          onOpen={(lead) => {
            setIsHistoryOpen(false)
            setSelected(listingOfLead(lead))
          }}
        />
      )}
    </Page>
  )
}

function Balance({ wallet: { saldo, premia, error } }: { wallet: Wallet }) {
  const { t } = useText()
  return (
    <p
      className="mr-2 flex items-center gap-2"
      title={error && t('marketplace.walletUnread')}
      aria-label={t('marketplace.wallet')}
    >
      <WalletIcon size={16} className="text-muted" />
      <span>
        <strong className="num block">{formatMoney(saldo)}</strong>
        {premia > 0 && (
          <span className="caption num block">
            {withColon(t('rozl.saldoWlasne'))} {formatMoney(saldo - premia, '')} · {withColon(t('rozl.saldoPremia'))}{' '}
            {formatMoney(premia, '')}
          </span>
        )}
        {error && <span className="caption block">{t('marketplace.walletUnread')}</span>}
      </span>
    </p>
  )
}
