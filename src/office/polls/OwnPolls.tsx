import { CalendarSearch } from 'lucide-react'
import type { ComponentProps } from 'react'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { useMeetingPolls } from '@/secretariat/officeLists'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import { OpenPolls } from './OpenPolls'

interface Props extends Omit<ComponentProps<typeof OpenPolls>, 'polls'> {
  user: { uid: string; email: string }
  orgId: string
}

/** What an assistant had begun for him before she left, he brings to an end himself. */
export function OwnPolls({ orgId, ...props }: Props) {
  const { t } = useText('sek.MeetingPollPanel')
  const { uid } = props.user
  const polls = useMeetingPolls(orgId, [uid])
  const open = polls.records.filter(({ status, ownerUid }) => status === 'open' && ownerUid === uid)
  if (open.length === 0 && !polls.error) return null
  return (
    <Card flush icon={CalendarSearch} title={t('uzgadnianieTerminu')}>
      <ListOutcome of={polls}>
        <OpenPolls {...props} polls={open} />
      </ListOutcome>
    </Card>
  )
}
