import { minutaMs, msPerDay } from '@/core/time/days'
import type { Stored } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/emails'
import { scenarioOf } from '@/core/email/mailScenarios'
import { leadPath, mailQueueCollection, userPath } from '@/core/paths'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { LeadFields } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Follower } from '../database/contract'
import { mayReach } from '../mayReach'
import { ProviderFailure } from '../providers/contract'
import type { Services } from '../services'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { composeMail } from './mailer/composeMail'

/** One address and nothing else: no list, no display name. */
const isPlainAddress = (address: string) => poprawnyEmail(address) && !/[,;<>"()]/.test(address)

/** How long a mail waits for a mail server that cannot take it, from try to try. */
const pausesMinutes = [1, 5, 15, 60, 180]

/** Stands while a mail is being handed over. */
const claimPath = (id: string) => ['mail_claims', id]

const queueNewMail: Follower<MailQueueItem> = {
  collection: mailQueueCollection,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx) {
    if (!before && after?.status === 'pending')
      enqueue(tx, 'mailer', { id }, odczytajCzasMs(after.scheduledAt) ?? undefined, after.agentId)
  },
}

export default job<{ id: string; pauses?: number }>({
  followers: [queueNewMail],
  async work({ payload: { id, pauses = 0 }, now, ...services }) {
    const { documents } = services
    const item = await documents.find<MailQueueItem>([mailQueueCollection, id])
    if (item?.status !== 'pending') return

    const settle = (outcome: Partial<MailQueueItem>) =>
      documents.batch((batch) => {
        batch.update([mailQueueCollection, id], outcome)
        batch.delete(claimPath(id))
      })

    // A claim that is still there was left by a crash. The mail may have gone out, and nobody gets one twice.
    if (await documents.find(claimPath(id))) return settle({ status: 'error' })
    const sender = await documents.find<UserProfile>(userPath(item.agentId))
    if (!sender || sender.isBlocked || !(await mayReceive(services, item, sender))) return settle({ status: 'error' })

    // Counted at the first try.
    const waitSeconds = pauses === 0 ? await waitForDailyLimit(services, item, sender) : 0
    if (waitSeconds > 0)
      return documents.batch((batch) =>
        enqueue(batch, 'mailer', { id }, now.getTime() + waitSeconds * 1000, item.agentId),
      )

    await documents.batch((batch) => batch.create(claimPath(id), {}))
    const outcome = await send(services, item, now)
    if (outcome !== 'later') return settle(outcome)
    const pause = pausesMinutes.at(pauses)
    if (pause === undefined) return settle({ status: 'error' })
    await documents.batch((batch) => {
      batch.delete(claimPath(id))
      enqueue(batch, 'mailer', { id, pauses: pauses + 1 }, now.getTime() + pause * minutaMs, item.agentId)
    })
  },
  async giveUp({ documents, payload: { id } }) {
    const item = await documents.find<MailQueueItem>([mailQueueCollection, id])
    if (item?.status === 'pending') await documents.update([mailQueueCollection, id], { status: 'error' })
  },
})

async function mayReceive(
  { documents }: Services,
  item: MailQueueItem,
  { orgId }: Pick<UserProfile, 'orgId'>,
): Promise<boolean> {
  const scenario = scenarioOf(item)
  if (!scenario || !isPlainAddress(item.to)) return false
  if (!scenario.isCampaign) return true
  const lead = item.leadId ? await documents.find<LeadFields>(leadPath(item.leadId)) : null
  return mayReach(documents, { purpose: 'campaign', to: item.to, from: { uid: item.agentId, orgId }, lead })
}

/** The secretariat's letters are counted apart, so that a campaign holds none of them up. */
async function waitForDailyLimit(
  { counters, settings }: Services,
  item: MailQueueItem,
  { email }: UserProfile,
): Promise<number> {
  const { LIMIT_OWNER_MAILS_PER_DAY, LIMIT_MAILS_PER_DAY, LIMIT_LETTERS_PER_DAY } = settings
  const [kind, usualLimit] = scenarioOf(item)?.isCampaign
    ? ['campaign-mails', LIMIT_MAILS_PER_DAY]
    : ['letters', LIMIT_LETTERS_PER_DAY]
  const limit = isSuperAdminEmail(email) ? LIMIT_OWNER_MAILS_PER_DAY : usualLimit
  return (await counters.take([kind, item.agentId], { limit, windowMs: msPerDay })).retryAfterSeconds
}

async function send(
  { providers, secret, log }: Services,
  item: Stored<MailQueueItem>,
  now: Date,
): Promise<Partial<MailQueueItem> | 'later'> {
  try {
    await providers.email.send(composeMail(item, secret))
    return { status: 'sent', sentAt: now.toISOString() }
  } catch (error) {
    log.warn({ mail: item.id, fault: error instanceof Error ? error.name : 'unknown' }, 'mail not sent')
    return error instanceof ProviderFailure && error.isBusy ? 'later' : { status: 'error' }
  }
}
