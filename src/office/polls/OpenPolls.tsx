import type { Stored } from '@/core/database/documents'
import type { Lead } from '@/core/records/lead'
import type { MeetingPoll } from '@/core/records/office'
import type { Obstacle, PlannedHour } from '../calendar/obstacleTo'
import { OpenPoll } from './OpenPoll'

interface Props {
  polls: readonly Stored<MeetingPoll>[]
  user: { email: string }
  leads: readonly Lead[]
  /** What speaks against an hour of the meeting's owner. */
  obstacleFor: (owner: string, planned: PlannedHour) => Obstacle | null
}

export function OpenPolls({ polls, user, leads, obstacleFor }: Props) {
  return (
    <ul>
      {polls.map((poll) => (
        <OpenPoll
          key={poll.id}
          poll={poll}
          user={user}
          isOthersClient={!!poll.leadId && leads.length > 0 && !leads.some(({ id }) => id === poll.leadId)}
          obstacleFor={obstacleFor}
        />
      ))}
    </ul>
  )
}
