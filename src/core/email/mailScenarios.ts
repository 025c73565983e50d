import type { MailQueueItem } from '../records/messages'
import { entryOf } from './markup'

interface MailScenario {
  /** Marketing: only in one's own name, with a link to opt out, and counted apart. */
  isCampaign?: true
  /** What an assistant's delegation must allow, for her to send such a mail in her adviser's name. */
  scope?: 'notes' | 'calendar'
}

/** Every kind of mail that a page can queue. */
export const mailScenarios: Record<MailQueueItem['scenario'], MailScenario> = {
  WELCOME: { isCampaign: true },
  IDLE_GHOSTS: { isCampaign: true },
  NEW_FEATURE: { isCampaign: true },
  MARKETING: { isCampaign: true },
  /** To a client, in the adviser's name. */
  SECRETARIAT_QUICK: { scope: 'notes' },
  /** An assistant's draft that the adviser approved. */
  SECRETARIAT_APPROVED: { scope: 'notes' },
  SECRETARIAT_POLL: { scope: 'calendar' },
  SECRETARIAT_POLL_DONE: { scope: 'calendar' },
}

/** Undefined for a kind that does not exist. */
export function scenarioOf({ scenario }: Pick<MailQueueItem, 'scenario'>): MailScenario | undefined {
  return entryOf(mailScenarios, scenario)
}
