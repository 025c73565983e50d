import { minutaMs, msPerDay } from '@/core/time/days'
import { allOf, anyOf, removeField, ServerTime, type Stored, where } from '@/core/database/documents'
import { addressesIn, firstAddress, readAddress } from '@/core/contact/emails'
import { scenarioOf } from '@/core/email/mailScenarios'
import {
  dataPath,
  leadIndexCollection,
  leadPath,
  mailQueueCollection,
  messagesCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { onlyFields, sameValue } from '@/core/database/storedValues'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { warsawClock, warsawDate } from '@/core/time/today'
import { warsawMidnight, warsawMoment } from '@/core/time/warsawMoment'
import type { LeadFields } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { isSuperAdminEmail } from '@/core/people/roles'
import { actorOf } from '../access/identify'
import { worksOnLead } from '../access/leads/leadRoles'
import type { Verdict } from '../counters'
import type { Documents, Follower } from '../database/contract'
import { atAddresses, clientsOf, mayReach } from '../mayReach'
import { noteUnsent } from '../noteUnsent'
import { ProviderFailure } from '../providers/contract'
import { sayTo } from '../say'
import type { Services } from '../services'
import { sendsMail } from '../settings'
import { tellPerson } from '../tellPerson'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { composeMail } from './mailer/composeMail'
import { entryOfLetter, letterTitle, noteSent, noteWaiting } from './mailer/letterEntry'

/** Stands while a mail is being handed over. */
const claimPath = (id: string) => ['mail_claims', id]
/** What waits longer is told to its writer. */
const longestSilenceMs = 60 * minutaMs

const queueNewMail: Follower<MailQueueItem> = {
  collection: mailQueueCollection,
  copyFormat: null,
  tellsPeople: true,
  async follow({ id, before, after }, tx) {
    if (before || after?.status !== 'pending') return
    const lead = after.leadId ? await tx.find<LeadFields>(leadPath(after.leadId)) : null
    const isClients = addressesIn(lead?.email).includes(readAddress(after.to))
    // One that was planned without a connection may come in late, and is due from then on.
    enqueue(
      tx,
      'mailer',
      { id, isClients } satisfies Order,
      Math.max(Date.now(), odczytajCzasMs(after.scheduledAt) ?? 0),
      after.agentId,
    )
  },
}

interface Order {
  id: string
  /** The address was its client's when the mail was written. */
  isClients?: boolean
}

export default job<Order>({
  followers: [queueNewMail],
  isMessage: true,
  async work({ payload: { id, isClients }, now, failingSince = now.getTime(), ...services }) {
    const { documents, providers, secret, settings } = services
    const found = await documents.find<MailQueueItem>([mailQueueCollection, id])
    if (found?.status !== 'pending') return
    const written = { ...found, to: readAddress(found.to) }
    // A claim that is still there was left by a crash. The mail may have gone out, and nobody gets one twice.
    if (await documents.find(claimPath(id))) throw new ProviderFailure('e-mail: broken off while it was handed over')
    if (await goesFromOtherPage(documents, written)) return documents.delete([mailQueueCollection, id])
    const sender = await documents.find<UserProfile>(userPath(written.agentId))
    const item = sender && isClients ? await followClient(documents, written, sender) : written
    if (!sender || sender.isBlocked) return settleUnsent(documents, found, { notSentBecause: 'accountOff' })
    if (!(await mayReceive(services, item, { sender, isClients, now }))) {
      const isOthers = await hasOtherAdviser(documents, item, { sender, now })
      return settleUnsent(documents, found, isOthers ? { notSentBecause: 'otherAdviser' } : {})
    }
    if (item !== written) await documents.update([mailQueueCollection, id], { to: item.to })
    const send = () => providers.email.send({ ...composeMail(item, secret), isQueued: true })
    if (!sendsMail(settings)) {
      await send().catch(() => {})
      return settleUnsent(documents, item, { hadNoMailServer: true })
    }

    const { isAllowed, retryAfterSeconds } = await countMail(services, item, sender)
    const isLetter = !scenarioOf(item)?.isCampaign
    if (!isAllowed) {
      if (isLetter && retryAfterSeconds * 1000 > longestSilenceMs) await noteWaiting(documents, item)
      const freeAt = now.getTime() + retryAfterSeconds * 1000
      return isLetter ? freeAt : campaignHour(item, freeAt)
    }

    await documents.batch((batch) => batch.create(claimPath(id), {}))
    try {
      await send()
    } catch (error) {
      const { isBusy = false, mayHaveLeft = false } = error instanceof ProviderFailure ? error : {}
      // It stays claimed, and so it is told as one that may have gone out.
      if (mayHaveLeft) throw error
      await documents.delete(claimPath(id))
      await services.counters.refund(countedAs(item))
      if (isLetter && isBusy && now.getTime() - failingSince >= longestSilenceMs) await noteWaiting(documents, item)
      throw error
    }
    await documents.transaction(async (tx) => {
      await noteSent(tx, item, now)
      tx.delete(claimPath(id))
    })
  },
  async giveUp({ documents, now, payload: { id }, wasRestored }) {
    const item = await documents.find<MailQueueItem>([mailQueueCollection, id])
    if (item?.status !== 'pending') return
    const mayHaveLeft = !wasRestored && (await documents.find(claimPath(id))) !== null
    // What was planned for later has surely stayed here.
    const wasDue = wasRestored && (odczytajCzasMs(item.scheduledAt) ?? 0) <= now.getTime()
    await settleUnsent(documents, item, { ...(wasDue && { wasRestored }), ...(mayHaveLeft && { mayHaveLeft }) })
    if (wasRestored && scenarioOf(item)?.isCampaign) await noteDroppedCampaigns(documents, item, now)
  },
})

/** Once for all of his mails: nobody looks into the list of a campaign that is planned for another day. */
async function noteDroppedCampaigns(documents: Documents, { agentId, agentEmail }: MailQueueItem, now: Date) {
  const id = `restore_${now.getTime()}_${agentId}`
  if (await documents.find(dataPath(messagesCollection, id))) return
  const sender = await documents.find<UserProfile>(userPath(agentId))
  const text = sayTo(sender)('server.campaignsBeforeRestore')
  await documents.batch((batch) => tellPerson(batch, agentEmail, text, undefined, { id }))
}

const letterOf = (mail: MailQueueItem) => onlyFields(mail, ['to', 'scenario', 'template', 'scheduledAt'])

/**
 * A campaign reaches a client whose address was put right since it was planned, unless somebody else still reads at the old
 * one, or it goes to the new one anyhow.
 */
async function followClient(documents: Documents, item: Stored<MailQueueItem>, { orgId }: UserProfile) {
  const { leadId, agentId } = item
  const lead = leadId && scenarioOf(item)?.isCampaign ? await documents.find<LeadFields>(leadPath(leadId)) : null
  const to = firstAddress(lead?.email)
  if (!to || (await isStillKnown(documents, item.to, { uid: agentId, orgId }, lead))) return item
  const moved = { ...item, to }
  for (const reader of await documents.list<LeadFields>([leadIndexCollection], [clientAt(to)])) {
    const mails = await documents.list<MailQueueItem>([mailQueueCollection], [where('leadId', '==', reader.id)])
    if (mails.some((mail) => mail.agentId === agentId && sameValue(letterOf(mail), letterOf(moved)))) return item
  }
  return moved
}

/**
 * A campaign that was confirmed on the phone and on the laptop at one moment reaches each client once. What is sent again
 * from the same page is meant to go again.
 */
async function goesFromOtherPage(documents: Documents, item: Stored<MailQueueItem>): Promise<boolean> {
  const { leadId, agentId, page } = item
  if (!leadId || !page) return false
  const madeAt = (mail: MailQueueItem) => odczytajCzasMs(mail.createdAt) ?? 0
  const mails = await documents.list<MailQueueItem>(
    [mailQueueCollection],
    [
      where('leadId', '==', leadId),
      where('agentId', '==', agentId),
      where('createdAt', '>', new ServerTime(madeAt(item) - minutaMs)),
    ],
  )
  return mails.some((other) => {
    const lead = madeAt(item) - madeAt(other) || (other.id < item.id ? 1 : -1)
    const goesFirst = other.status === 'sent' || (other.status === 'pending' && lead > 0)
    const isOfOtherPage = !!other.page && other.page !== page
    return goesFirst && isOfOtherPage && Math.abs(lead) < minutaMs && sameValue(letterOf(other), letterOf(item))
  })
}

/** Whoever sends a campaign sees in its list what became of each mail. */
async function settleUnsent(documents: Documents, item: Stored<MailQueueItem>, why: Partial<MailQueueItem> = {}) {
  await documents.batch((batch) => {
    batch.update([mailQueueCollection, item.id], { status: 'error', entryBefore: removeField(), ...why })
    batch.delete(claimPath(item.id))
  })
  if (scenarioOf(item)?.isCampaign) return
  await noteUnsent(documents, {
    message: letterTitle(item),
    to: item.recipientName || item.to,
    leadId: item.leadId,
    senderEmail: item.createdBy || item.agentEmail,
    entry: { ...entryOfLetter(item), saysItWaits: !!item.entryBefore },
    hadNoService: why.hadNoMailServer,
    wasRestored: why.wasRestored,
    mayHaveLeft: why.mayHaveLeft,
    wasSwitchedOff: why.notSentBecause === 'accountOff',
  })
}

interface Circumstances extends Pick<Order, 'isClients'> {
  sender: Stored<UserProfile>
  now: Date
}

/** Much may have changed since it was written: the client's address and agent, his consent, and whom its writer serves. */
async function mayReceive(
  { documents }: Services,
  item: MailQueueItem,
  { sender, isClients, now }: Circumstances,
): Promise<boolean> {
  const scenario = scenarioOf(item)
  if (!scenario || !item.to) return false
  const { leadId, to } = item
  const from = { uid: item.agentId, orgId: sender.orgId }
  const lead = leadId ? await documents.find<LeadFields>(leadPath(leadId)) : null
  if (isClients && !(await isStillKnown(documents, to, from, lead))) return false
  if (!scenario.isCampaign) return writesForSender(documents, item, now)
  const isReached = (reader: LeadFields | null) => mayReach(documents, { purpose: 'campaign', to, from, lead: reader })
  if (!leadId) return isReached(null)
  const me = await actorOf({ ...sender, uid: sender.id }, documents, now)
  const isReader = async (one: LeadFields | null) => !!one && !one.deleted && worksOnLead(me, one) && isReached(one)
  if (await isReader(lead)) return true
  // Of a couple with one address, the other may still be his client and read it.
  for (const other of await documents.list<LeadFields>([leadIndexCollection], [clientAt(to)]))
    if (await isReader(other)) return true
  return false
}

/** Letters go to whomever they were written to, campaigns only to his own clients. */
async function hasOtherAdviser(documents: Documents, item: MailQueueItem, { sender, now }: Circumstances) {
  const lead =
    item.leadId && scenarioOf(item)?.isCampaign ? await documents.find<LeadFields>(leadPath(item.leadId)) : null
  return !!lead && !worksOnLead(await actorOf({ ...sender, uid: sender.id }, documents, now), lead)
}

/** A newsletter that takes several days goes on at its own hour, not at midnight. */
function campaignHour({ scheduledAt }: MailQueueItem, freeAt: number): number {
  const planned = odczytajCzasMs(scheduledAt)
  // The count ends at midnight, to the second.
  const day = warsawDate(freeAt + minutaMs)
  return Math.max(freeAt, warsawMoment(Date.parse(`${day}T${planned === null ? '09:00' : warsawClock(planned)}Z`)))
}

const clientAt = (address: string) => allOf(where('deleted', '==', false), anyOf(...atAddresses(address)))

async function isStillKnown(
  documents: Documents,
  address: string,
  from: Parameters<typeof clientsOf>[0],
  lead: LeadFields | null,
): Promise<boolean> {
  if (addressesIn(lead?.email).includes(address)) return true
  return (await documents.count([leadIndexCollection], [clientsOf(from), clientAt(address)])) > 0
}

/** An assistant's letter that her adviser has not approved goes out only while she serves him. */
async function writesForSender(documents: Documents, item: MailQueueItem, now: Date): Promise<boolean> {
  const { createdBy, approvedBy, agentId, agentEmail } = item
  const scope = scenarioOf(item)?.scope
  if (!createdBy || createdBy === agentEmail || approvedBy || !scope) return true
  const [writer] = await documents.list<UserProfile>(dataPath(usersCollection), [where('email', '==', createdBy)])
  const actor = writer && (await actorOf({ ...writer, uid: writer.id }, documents, now))
  return !!actor && (actor.isSuperAdmin || actor.serves(agentId, scope))
}

/** The secretariat's letters are counted apart, so that a campaign holds none of them up. */
const countedAs = (item: MailQueueItem) => [scenarioOf(item)?.isCampaign ? 'campaign-mails' : 'letters', item.agentId]

function countMail({ counters, settings }: Services, item: MailQueueItem, { email }: UserProfile): Promise<Verdict> {
  const isCampaign = scenarioOf(item)?.isCampaign
  const { LIMIT_OWNER_MAILS_PER_DAY, LIMIT_MAILS_PER_DAY, LIMIT_LETTERS_PER_DAY } = settings
  const usualLimit = isCampaign ? LIMIT_MAILS_PER_DAY : LIMIT_LETTERS_PER_DAY
  const limit = isSuperAdminEmail(email) ? LIMIT_OWNER_MAILS_PER_DAY : usualLimit
  // The studio shows how many of the day's campaign mails are left.
  const windowMs = isCampaign ? warsawMidnight(Date.now(), 1) - Date.now() : msPerDay
  return counters.take(countedAs(item), { limit, windowMs })
}
