// What adviser and assistant write to each other about a matter, as far as it is announced.
import type { OfficeTask, SecretariatRequest } from '@/core/records/secretariat'
import { warsawDateInDays } from '@/core/time/today'

type Discussed = Pick<OfficeTask | SecretariatRequest, 'status' | 'messages' | 'bossEmail'>

const announcedDays = 30

/** About a closed matter only what was written lately is news. What is older waits in its thread. */
export function isAnnounced({ status, messages }: Discussed): boolean {
  return status === 'open' || (messages?.at(-1)?.at ?? '') >= warsawDateInDays(-announcedDays)
}

/** All that the adviser has written since his assistant's last word. */
export function adviserWords({ messages = [], bossEmail }: Discussed): string {
  const isHis = messages.map(({ byEmail }) => byEmail === bossEmail)
  const last = isHis.lastIndexOf(true)
  const first = isHis.lastIndexOf(false, last) + 1
  return messages
    .slice(first, last + 1)
    .map(({ text }) => text)
    .join('\n')
}
