import { useOrderedTasks, useSecretariatRequests } from '@/secretariat/officeLists'

/** What waits for the adviser: open requests, in his office together with running tasks and results not yet read. */
export function useOfficeBadges(uid: string | null): { dashboard: number; office: number } {
  const { records } = useSecretariatRequests(uid ? { bossUid: uid } : null)
  const tasks = useOrderedTasks(uid)
  const requests = records.filter(({ status }) => status === 'open').length
  const news = tasks.records.filter(({ status, readByBoss }) => status === 'open' || readByBoss === false).length
  return { dashboard: requests, office: requests + news }
}
