import { CalendarCheck, CalendarSearch, CalendarX, Plus } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Lead } from '@/core/records/lead'
import type { MeetingPoll } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import type { AdviserOf } from '@/core/records/user'
import { formatRecentTerm } from '@/core/time/formatDates'
import type { FreeSlot } from '@/secretariat/agendas'
import type { OfficePerson } from '@/secretariat/delegations'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { pollMeetingId } from '@/secretariat/meetingPolls'
import { useMeetingPolls } from '@/secretariat/officeLists'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { useText } from '@/ui/useText'
import type { Obstacle, PlannedHour } from '../calendar/obstacleTo'
import { OpenPolls } from './OpenPolls'
import { PollForm } from './PollForm'

interface Props {
  user: OfficePerson
  orgId: string
  leads?: readonly Lead[]
  /** The advisers whom she serves. */
  bosses?: readonly Delegation[]
  adviserOf: AdviserOf
  /** Whose meeting a new poll is for until somebody else is chosen; else the user's own. */
  ownerUid?: string
  /** Free hours of the meeting's owner, each a click away from being proposed. */
  freeSlotsOf: (ownerEmail: string, minutes: number) => readonly FreeSlot[]
  /** What speaks against an hour of the meeting's owner. */
  obstacleFor: (owner: string, planned: PlannedHour) => Obstacle | null
}

const mostSettled = 8

/** One time that suits several people, also from outside the office. */
export function MeetingPollPanel({
  user,
  orgId,
  leads = [],
  bosses = [],
  adviserOf,
  ownerUid = '',
  freeSlotsOf,
  obstacleFor,
}: Props) {
  const { t } = useText('sek.MeetingPollPanel')
  const polls = useMeetingPolls(orgId, [user.uid, ...bosses.map(({ bossUid }) => bossUid)])
  const [isAsking, setAsking] = useState(false)
  const newestFirst = polls.records.toSorted((a, b) => (a.createdAt > b.createdAt ? -1 : 1))
  const open = newestFirst.filter(({ status }) => status === 'open')
  const settled = newestFirst.filter(({ status }) => status !== 'open').slice(0, mostSettled)

  /** When it is now: the client's appointment may have been moved since. */
  function settledTerm({ id, leadId, status, options, chosenOptionId }: Stored<MeetingPoll>) {
    if (status !== 'confirmed') return undefined
    const meetings = leads.find((lead) => lead.id === leadId)?.meetings
    const meeting = meetings?.find((one) => one.id === pollMeetingId(id))
    const { date = '', time = '' } = meeting ?? options.find((option) => option.id === chosenOptionId) ?? {}
    return { date, time }
  }

  return (
    <Card
      flush
      icon={CalendarSearch}
      title={t('uzgadnianieTerminu')}
      text={t('zaproponujKilkaTerminowKilkuOsobomNaraz')}
      actions={
        <Button variant="primary" icon={Plus} onClick={() => setAsking(true)}>
          {t('noweZapytanie')}
        </Button>
      }
    >
      <ListOutcome of={polls}>
        {open.length === 0 && (
          <EmptyState icon={CalendarSearch} title={t('nicNieJestWTejChwili')} className="border-t" />
        )}
        <OpenPolls polls={open} user={user} leads={leads} obstacleFor={obstacleFor} />
        {settled.length > 0 && (
          <div className="border-t px-4 py-3 narrow:px-3">
            <h3 className="caption mb-1">{t('zalatwione')}</h3>
            <ul className="flex flex-col gap-1 text-sm">
              {settled.map((poll) => {
                const chosen = settledTerm(poll)
                return (
                  <li key={poll.id} className="flex items-center gap-2">
                    {chosen ? (
                      <CalendarCheck size={16} className="flex-none text-success-text" />
                    ) : (
                      <CalendarX size={16} className="flex-none text-faint" />
                    )}
                    <span className="min-w-0 flex-1 truncate">{poll.title}</span>
                    <span className={chosen ? 'num text-success-text' : 'text-muted'}>
                      {chosen ? formatRecentTerm(chosen) : t('odwolane')}
                    </span>
                  </li>
                )
              })}
            </ul>
          </div>
        )}
      </ListOutcome>
      {isAsking && (
        <PollForm
          user={user}
          orgId={orgId}
          leads={leads}
          bosses={bosses}
          adviserOf={adviserOf}
          ownerUid={ownerUid}
          freeSlotsOf={freeSlotsOf}
          obstacleFor={obstacleFor}
          onClose={() => setAsking(false)}
        />
      )}
    </Card>
  )
}
