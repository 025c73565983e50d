import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import type { LeadGieldy } from '@/core/records/exchange'
import { typedMoney } from '@/core/amounts/readAmounts'
import { Banner } from '@/ui/Banner'
import { Pairs } from '@/ui/Pairs'
import { useText } from '@/ui/useText'
import { leadSourceLabel } from './marketLabels'
import { regionOf } from './marketLead'

interface Props {
  lead: LeadGieldy
  /** On the client's card, which shows the verifier's warning at its top. */
  onCard?: boolean
}

/** All that a listing tells. Before the purchase it also says what nobody knows. */
export function ListingFacts({ lead, onCard }: Props) {
  const { t } = useText()
  const { alertNote, verifiedDesc, notes, formularzKlienta, otherInsurance = [] } = lead
  const pairs = (facts: [label: string, value: string | number | undefined][]) => (
    <Pairs
      pairs={facts.map(([label, value]) => (onCard && !value ? false : [t(label), value || t('common.noData')]))}
    />
  )
  const both = (...answers: (string | undefined)[]) => [...new Set(answers.filter(Boolean))].join(' · ')

  return (
    <div className="flex flex-col gap-4">
      {alertNote && !onCard && (
        <Banner tone="warning" icon={TriangleAlert} title={`⚠️ ${t('marketplace.importantAlert')}`}>
          {alertNote}
        </Banner>
      )}
      {verifiedDesc?.trim() && <Part title={t('marketplace.interviewReport')}>{verifiedDesc}</Part>}
      <div className={onCard ? 'contents' : 'grid gap-x-8 gap-y-4 md:grid-cols-2'}>
        <Part title={t('marketplace.insuredInfo')}>
          {pairs([
            ['marketplace.insuredAge', lead.clientAge],
            ['marketplace.employmentType', lead.profession],
            ['marketplace.healthConditions', lead.healthIssues],
            ['marketplace.dependants', lead.childAge && t('common.yes')],
            ['marketplace.leadSource', leadSourceLabel(lead.leadSource)],
          ])}
        </Part>
        <Part title={t('marketplace.clientLocation')}>
          {pairs([
            ['marketplace.region', regionOf(lead)],
            ['sek.AgentMarketplace.miejscowosc', lead.location || t('sek.AgentMarketplace.miejscowoscNieokreslona')],
          ])}
        </Part>
      </div>
      <Part title={t('marketplace.coverageNeeds')}>
        {pairs([
          ['marketplace.whoInsured', lead.insuredPersons],
          ['marketplace.coverageAmount', both(typedMoney(lead.coverageAmount), typedMoney(formularzKlienta?.suma))],
          ['marketplace.estimatedMonthlyPremium', typedMoney(lead.monthlyPremium)],
          ['sek.AgentMarketplace.zakresUbezpieczenia', lead.coverageScope],
          ['marketplace.preferredMeeting', lead.preferredMeeting],
          ['marketplace.preferredTime', lead.preferredContactTime],
          ['marketplace.policyGoal', both(lead.policyGoal, formularzKlienta?.cel)],
          ['marketplace.currentCoverage', lead.currentCoverage],
          ['marketplace.insurerPreference', lead.insurerPreference],
          ['sek.AgentMarketplace.jedenDoradcaOdWszystkiego', lead.openToFullService],
          ['sek.AgentMarketplace.ubezpieczaTez', otherInsurance.join(', ')],
        ])}
      </Part>
      {notes && <Part title={t('sek.AgentMarketplace.uwagiDoLeada')}>{notes}</Part>}
    </div>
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
