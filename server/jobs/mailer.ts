import { msPerDay } from '@/core/time/days'
import type { Stored } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/emails'
import { scenarioOf } from '@/core/email/mailScenarios'
import { leadPath, mailQueueCollection, userPath } from '@/core/paths'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { LeadFields } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Verdict } from '../counters'
import type { Documents, Follower } from '../database/contract'
import { mayReach } from '../mayReach'
import { noteUnsent } from '../noteUnsent'
import { ProviderFailure } from '../providers/contract'
import type { Services } from '../services'
import { sendsMail } from '../settings'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { composeMail } from './mailer/composeMail'

/** One address and nothing else: no list, no display name. */
const isPlainAddress = (address: string) => poprawnyEmail(address) && !/[,;<>"()]/.test(address)

/** Stands while a mail is being handed over. */
const claimPath = (id: string) => ['mail_claims', id]

const queueNewMail: Follower<MailQueueItem> = {
  collection: mailQueueCollection,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx) {
    if (before || after?.status !== 'pending') return
    // One that was planned without a connection may come in late, and is due from then on.
    enqueue(tx, 'mailer', { id }, Math.max(Date.now(), odczytajCzasMs(after.scheduledAt) ?? 0), after.agentId)
  },
}

export default job<{ id: string }>({
  followers: [queueNewMail],
  isMessage: true,
  async work({ payload: { id }, now, ...services }) {
    const { documents, providers, secret, settings } = services
    const item = await documents.find<MailQueueItem>([mailQueueCollection, id])
    if (item?.status !== 'pending') return
    // A claim that is still there was left by a crash. The mail may have gone out, and nobody gets one twice.
    if (await documents.find(claimPath(id))) throw new ProviderFailure('e-mail: broken off while it was handed over')
    const sender = await documents.find<UserProfile>(userPath(item.agentId))
    if (!sender || sender.isBlocked || !(await mayReceive(services, item, sender))) return settleUnsent(documents, item)
    const send = () => providers.email.send(composeMail(item, secret))
    if (!sendsMail(settings)) {
      await send().catch(() => {})
      return settleUnsent(documents, item, { hadNoMailServer: true })
    }

    const { isAllowed, retryAfterSeconds } = await countMail(services, item, sender)
    if (!isAllowed) return now.getTime() + retryAfterSeconds * 1000

    await documents.batch((batch) => batch.create(claimPath(id), {}))
    try {
      await send()
    } catch (error) {
      await documents.delete(claimPath(id))
      await services.counters.refund(countedAs(item))
      throw error
    }
    await documents.batch((batch) => {
      batch.update([mailQueueCollection, id], { status: 'sent', sentAt: now.toISOString() })
      batch.delete(claimPath(id))
    })
  },
  async giveUp({ documents, payload: { id } }) {
    const item = await documents.find<MailQueueItem>([mailQueueCollection, id])
    if (item?.status === 'pending') await settleUnsent(documents, item)
  },
})

/** Whoever sends a campaign sees in its list what became of each mail. */
async function settleUnsent(documents: Documents, item: Stored<MailQueueItem>, why: Partial<MailQueueItem> = {}) {
  await documents.batch((batch) => {
    batch.update([mailQueueCollection, item.id], { status: 'error', ...why })
    batch.delete(claimPath(item.id))
  })
  if (scenarioOf(item)?.isCampaign) return
  await noteUnsent(documents, {
    message: `E-mail „${item.template.subject}"`,
    to: item.recipientName || item.to,
    leadId: item.leadId,
    senderEmail: item.createdBy || item.agentEmail,
    entryId: item.id,
    hadNoService: why.hadNoMailServer,
  })
}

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
const countedAs = (item: MailQueueItem) => [scenarioOf(item)?.isCampaign ? 'campaign-mails' : 'letters', item.agentId]

function countMail({ counters, settings }: Services, item: MailQueueItem, { email }: UserProfile): Promise<Verdict> {
  const { LIMIT_OWNER_MAILS_PER_DAY, LIMIT_MAILS_PER_DAY, LIMIT_LETTERS_PER_DAY } = settings
  const usualLimit = scenarioOf(item)?.isCampaign ? LIMIT_MAILS_PER_DAY : LIMIT_LETTERS_PER_DAY
  const limit = isSuperAdminEmail(email) ? LIMIT_OWNER_MAILS_PER_DAY : usualLimit
  return counters.take(countedAs(item), { limit, windowMs: msPerDay })
}
