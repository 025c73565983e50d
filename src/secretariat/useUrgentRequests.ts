import { useText } from '@/ui/useText'
import { useSecretariatRequests } from './officeLists'

/** The adviser's urgent questions that wait for his answer, the oldest first, and the line that says how many wait. */
export function useUrgentRequests(bossUid: string) {
  const { t } = useText('sek.UrgentRequestsBar')
  const { records } = useSecretariatRequests({ bossUid })
  return {
    urgent: records
      .filter(({ status, urgency }) => status === 'open' && urgency === 'urgent')
      .toSorted((a, b) => (a.createdAt < b.createdAt ? -1 : 1)),
    summary: (count: number) =>
      count === 1 ? t('n1PilnaSprawaCzekaNaDecyzje') : t('pilneSprawyCzekajaNaDecyzje', { ile: count }),
  }
}
