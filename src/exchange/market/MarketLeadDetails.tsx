import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import type { LeadGieldy } from '@/core/records/exchange'
import { Banner } from '@/ui/Banner'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { Pairs } from '@/ui/Pairs'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'
import { leadSourceLabel, marketCategoryLabel } from './marketLabels'
import { amountText, formatMarketDate, marketPrice, regionOf, timeAgoBadge } from './marketLead'
import { TermsLink } from './TermsLink'

interface Props {
  lead: LeadGieldy
  /** Null for a lead that is his already. */
  purchase: { balance: number; isBuying: boolean; onBuy: () => unknown } | null
  onClose: () => void
}

export function MarketLeadDetails({ lead, purchase, onClose }: Props) {
  const { t } = useText()
  const isOnline = useIsOnline()
  const price = marketPrice(lead)
  const isDear = !!purchase && purchase.balance < price
  const buyKey = purchase?.isBuying ? 'processing' : isDear ? 'insufficientFunds' : 'buyAndUnlock'

  return (
    <Dialog
      forReading
      size="lg"
      title={`${marketCategoryLabel(lead.category)}, ${lead.location || lead.region || t('sek.AgentMarketplace.polska')}`}
      subtitle={
        <>
          {t('marketplace.acquiredDate')}: {formatMarketDate(lead.dodanyAt)} · {t('sek.AgentMarketplace.naGieldzie')}{' '}
          {timeAgoBadge(lead.dodanyAt).tekst}
        </>
      }
      onClose={onClose}
      footerStart={
        <p className="min-w-0">
          <span className="caption block">{t('marketplace.grossInvestment')}</span>
          <strong className="num text-md">{price} PLN</strong>
        </p>
      }
      footer={
        purchase ? (
          <Button
            size="lg"
            variant="primary"
            busy={purchase.isBuying}
            disabled={isDear || !isOnline}
            onClick={purchase.onBuy}
          >
            {t(buyTextKeys[buyKey])}
          </Button>
        ) : (
          <Badge tone="success">{t('marketplace.inYourBase')}</Badge>
        )
      }
    >
      <Facts lead={lead} />
      <p className="text-sm text-muted">
        {t('marketplace.guarantee')} <TermsLink>{t('marketplace.regulations')}</TermsLink>
      </p>
    </Dialog>
  )
}

const buyTextKeys = {
  processing: 'marketplace.processing',
  insufficientFunds: 'marketplace.insufficientFunds',
  buyAndUnlock: 'marketplace.buyAndUnlock',
}

const none = '--'

function Facts({ lead }: Pick<Props, 'lead'>) {
  const { t } = useText()
  const { alertNote, verifiedDesc, notes, otherInsurance = [] } = lead
  const noData = t('common.noData')
  return (
    <>
      {alertNote && (
        <Banner tone="warning" icon={TriangleAlert} title={`⚠️ ${t('marketplace.importantAlert')}`}>
          {alertNote}
        </Banner>
      )}
      {verifiedDesc?.trim() && <Part title={t('marketplace.interviewReport')}>{verifiedDesc}</Part>}
      <div className="grid gap-x-8 gap-y-4 md:grid-cols-2">
        <Part title={t('marketplace.insuredInfo')}>
          <Pairs
            pairs={[
              [t('marketplace.insuredAge'), lead.clientAge || none],
              [t('marketplace.employmentType'), lead.profession || none],
              [t('marketplace.healthConditions'), lead.healthIssues || noData],
              [t('marketplace.dependants'), t(lead.childAge ? 'common.yes' : 'common.no')],
              [t('marketplace.leadSource'), leadSourceLabel(lead.leadSource) || noData],
            ]}
          />
        </Part>
        <Part title={t('marketplace.clientLocation')}>
          <Pairs
            pairs={[
              [t('marketplace.region'), regionOf(lead)],
              [
                t('sek.AgentMarketplace.miejscowosc'),
                lead.location || t('sek.AgentMarketplace.miejscowoscNieokreslona'),
              ],
            ]}
          />
        </Part>
      </div>
      <Part title={t('marketplace.coverageNeeds')}>
        <Pairs
          pairs={[
            [t('marketplace.whoInsured'), lead.insuredPersons || none],
            [t('marketplace.coverageAmount'), amountText(lead.coverageAmount) || none],
            [t('marketplace.estimatedMonthlyPremium'), amountText(lead.monthlyPremium) || none],
            [t('sek.AgentMarketplace.zakresUbezpieczenia'), lead.coverageScope || none],
            [t('marketplace.preferredMeeting'), lead.preferredMeeting || none],
            [t('marketplace.preferredTime'), lead.preferredContactTime || none],
            [t('marketplace.policyGoal'), lead.policyGoal || none],
            [t('marketplace.currentCoverage'), lead.currentCoverage || none],
            [t('marketplace.insurerPreference'), lead.insurerPreference || none],
            [t('sek.AgentMarketplace.jedenDoradcaOdWszystkiego'), lead.openToFullService || none],
            otherInsurance.length > 0 && [t('sek.AgentMarketplace.ubezpieczaTez'), otherInsurance.join(', ')],
          ]}
        />
      </Part>
      {notes && <Part title={t('sek.AgentMarketplace.uwagiDoLeada')}>{notes}</Part>}
    </>
  )
}

function Part({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h3 className="mb-1.5 font-semibold">{title}</h3>
      <div className="wrap-anywhere whitespace-pre-line text-soft">{children}</div>
    </section>
  )
}
