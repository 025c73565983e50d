import { useOrderedTasks, useSecretariatRequests } from '@/secretariat/officeLists'

/** What waits for the adviser in his office: open requests, running tasks and results that he has not read. */
export function useOfficeBadge(uid: string | null): number {
  const requests = useSecretariatRequests(uid ? { bossUid: uid } : null)
  const tasks = useOrderedTasks(uid)
  const isWaiting = ({ status, readByBoss }: { status: string; readByBoss?: boolean }) =>
    status === 'open' || readByBoss === false
  return requests.records.filter(({ status }) => status === 'open').length + tasks.records.filter(isWaiting).length
}
