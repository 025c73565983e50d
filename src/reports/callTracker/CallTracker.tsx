import { PhoneOff } from 'lucide-react'
import { useMemo, useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { nameOfChosen } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { LoadedLead } from '@/core/records/lead'
import { translate, withColon } from '@/core/texts/text'
import { weekdayName, weekdaysFromMonday } from '@/core/time/formatDates'
import { useReading } from '@/office/useReading'
import { db } from '@/platform/database'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import {
  type CallLeadSummary,
  callsByLead,
  type CallTrackerPeriod,
  filterByTime,
  periodStart,
  statsOf,
} from './callFigures'
import { nameOf, readTrackedCalls, type TrackedCalls } from './readTrackedCalls'
import { RegistryTab } from './RegistryTab'
import { sentSms, smsEffect, smsStatsOf } from './smsFigures'
import { SmsTab } from './SmsTab'
import { StatsTab } from './StatsTab'
import { TimingTab } from './TimingTab'

interface Props {
  user: { email: string; orgId?: string }
  /** With their messages: what came of one stands in the history. */
  leads: readonly LoadedLead[]
  /** The record as this viewer may see it. */
  maskLead: (lead: LoadedLead) => LoadedLead
  navigateToLead?: (leadId: string) => void
  isAdminMode?: boolean
  /** "all" or an e-mail. */
  selectedAgentFilter?: string
  allUsers?: readonly { email: string; name: string }[]
}

type TabId = 'registry' | 'sms' | 'timing' | 'stats'

const periods: [CallTrackerPeriod, string][] = [
  ['today', 'callTracker.today'],
  ['week', 'callTracker.week'],
  ['month', 'callTracker.month'],
  ['all', 'callTracker.all'],
]

const noCalls: TrackedCalls = { calls: [], others: new Map() }
const anyDay = 'all'

/** Which clients were called, how it went, and when they pick up. */
export function CallTracker(props: Props) {
  const { user, leads, maskLead, navigateToLead, isAdminMode = false, selectedAgentFilter = 'all' } = props
  const { allUsers = [] } = props
  const { t } = useText('callTracker')
  const [tab, setTab] = useState<TabId>('registry')
  const [period, setPeriod] = useState<CallTrackerPeriod>('week')
  const [day, setDay] = useState<number | null>(null)

  const ownEmail = toLowerTrimmed(user.email)
  const isWholeOffice = isAdminMode && selectedAgentFilter === 'all'
  const scope = isWholeOffice ? null : isAdminMode ? toLowerTrimmed(selectedAgentFilter) : ownEmail
  const emails = scope === null ? allUsers.map(({ email }) => toLowerTrimmed(email)) : [scope]
  const orgId = officeIdOf(user)
  const since = periodStart(period)
  const leadsById = useMemo(() => new Map(leads.map((lead) => [lead.id, lead])), [leads])
  const { report, hasFailed, readAgain } = useReading(`${orgId} ${since} ${emails.join()}`, () =>
    readTrackedCalls(db, { orgId, emails, since, ownEmail, isKnown: (id) => leadsById.has(id) }),
  )
  const { calls, others } = report ?? noCalls

  const everySms = useMemo(() => sentSms(leads, scope), [leads, scope])
  // Beside the calls, of which only the period's are read.
  const allSms = filterByTime(everySms, period, null)
  const callsOfLead = useMemo(
    () => new Map(callsByLead(calls, leadsById).map((one) => [one.leadId, one.events])),
    [calls, leadsById],
  )
  const shownCalls = filterByTime(calls, period, day)
  const shownSms = filterByTime(allSms, period, day).map((sms) => ({
    sms,
    effect: smsEffect(sms, callsOfLead.get(sms.lead.id)),
  }))
  const stats = statsOf(shownCalls)

  const isHidden = (lead: LoadedLead) => maskLead(lead) !== lead
  const leadName = (lead: LoadedLead) => nameOf(maskLead(lead)) || lead.id
  function displayName({ leadId, events }: Pick<CallLeadSummary, 'leadId' | 'events'>): string {
    const lead = leadsById.get(leadId) ?? (others.get(leadId) as LoadedLead | undefined)
    const name = (lead && nameOf(maskLead(lead))) || events.find(({ leadName: noted }) => noted)?.leadName
    return name || (leadId.startsWith('GIEŁDA_') ? t('deletedMarketLead') : t('deletedLead'))
  }

  return (
    <div className="flex flex-col gap-3">
      <Card
        title={t('title')}
        text={
          <>
            {`${t('calls', { n: calls.length })} · ${withColon(t('smsSentTotal'))} ${allSms.length}`}
            {isAdminMode &&
              ` · ${withColon(t('agentLabel'))} ${scope === null ? t('allOffice') : nameOfChosen(scope, allUsers)}`}
            <br />
            {t('sourceNote')}
          </>
        }
        actions={
          <Segments
            label={t('title')}
            options={[
              { value: 'registry', label: t('tabRegistry') },
              { value: 'sms', label: 'SMS' },
              { value: 'timing', label: t('tabTiming') },
              { value: 'stats', label: t('tabStats') },
            ]}
            value={tab}
            onChange={setTab}
          />
        }
      >
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
          <Segments
            label={t('period')}
            options={periods.map(([value, labelKey]) => ({ value, label: translate(labelKey) }))}
            value={period}
            onChange={(value) => {
              setPeriod(value)
              setDay(null)
            }}
          />
          <ChipGroup
            inOneRow
            options={[
              { value: anyDay, label: t('dayAll') },
              ...weekdaysFromMonday.map((one) => ({ value: String(one), label: weekdayName(one, 'short') })),
            ]}
            value={day === null ? anyDay : String(day)}
            onChange={(value) => {
              setDay(value === anyDay ? null : Number(value))
              if (value !== anyDay) setPeriod('all')
            }}
          />
          {stats.total > 0 && (
            <span className="caption ml-auto">
              {`${t('calls', { n: stats.total })} · ${withColon(translate('lead.clients'))} ${stats.uniqueLeads} · ${stats.rate}% ${t('answerRate')}`}
            </span>
          )}
        </div>
      </Card>
      {hasFailed ? (
        <LoadFailed className="panel" onRetry={readAgain} />
      ) : !report ? (
        <Loading />
      ) : tab === 'sms' ? (
        <SmsTab items={shownSms} displayName={leadName} isHidden={isHidden} navigateToLead={navigateToLead} />
      ) : calls.length === 0 ? (
        <EmptyState className="panel" icon={PhoneOff} title={t('noData')} />
      ) : tab === 'registry' ? (
        <RegistryTab
          calls={shownCalls}
          leads={leadsById}
          displayName={displayName}
          isHidden={isHidden}
          navigateToLead={navigateToLead}
        />
      ) : tab === 'timing' ? (
        <TimingTab calls={shownCalls} />
      ) : stats.total > 0 ? (
        <StatsTab stats={stats} sms={smsStatsOf(shownSms)} allSms={allSms.length} />
      ) : (
        <EmptyState className="panel" title={t('noCalls')} />
      )}
    </div>
  )
}
