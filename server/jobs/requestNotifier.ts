// Rings the adviser's phone when his assistant asks him something. At night only what is urgent rings.
import { allOf, where } from '@/core/database/documents'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { secretariatRequestsCollection, userPath } from '@/core/database/paths'
import { senderName } from '@/core/people/people'
import type { SecretariatRequest } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { publicUrl } from '@/core/settings'
import { minutaMs } from '@/core/time/days'
import { nowIso, warsawClock, warsawDateInDays } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { isNotGone } from '../lifecycle/lifecycle'
import { tellOnceIn } from '../pushTo'
import { reach } from '../reach'
import { sayTo } from '../say'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

const escalationMs = 10 * minutaMs
const nudgePauseMs = minutaMs

const followRequests: Follower<SecretariatRequest> = {
  collection: secretariatRequestsCollection,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx, authorUid) {
    // With a client who is handed over it comes to another adviser.
    const isNew =
      !!after?.bossUid && after.bossUid !== before?.bossUid && after.status === 'open' && after.urgency !== 'fyi'
    const isNudge = !!before && after?.status === 'open' && !!after.nudgedAt && after.nudgedAt !== before.nudgedAt
    if (isNew || isNudge) enqueue(tx, 'requestNotifier', { requestId: id, isNudge }, undefined, authorUid)
  },
}

export function isQuietHour(now: Date): boolean {
  const time = warsawClock(now)
  return time >= '21:00' || time < '07:00'
}

const requestPath = (id: string) => [secretariatRequestsCollection, id]

export default job<{ requestId: string; isNudge: boolean }>({
  followers: [followRequests],
  tellsPeople: true,

  async work(services) {
    const { account, accounts, documents, now, payload } = services
    const { requestId, isNudge } = payload
    const request = await documents.find<SecretariatRequest>(requestPath(requestId))
    if (request?.status !== 'open') return
    const isUrgent = request.urgency === 'urgent'
    if (isQuietHour(now) && !isUrgent) {
      return documents.update(requestPath(requestId), { notifyFailed: 'quiet_hours' })
    }

    // His phone has just rung. However often she reminds him by then, it rings once more in a moment.
    const lastRing = request.notifiedAt ?? ''
    const nextRing = Date.parse(lastRing) + nudgePauseMs
    if (isNudge && nextRing > now.getTime()) {
      return tellOnceIn(nudgePauseMs, ['reminder', requestId, lastRing], services, () =>
        documents.batch((batch) => enqueue(batch, 'requestNotifier', payload, nextRing, account)),
      )
    }

    const assistant = await documents.find<UserProfile>(userPath(request.assistantUid))
    const profile = await documents.find<UserProfile>(userPath(request.bossUid))
    if (!profile) return documents.update(requestPath(requestId), { notifyFailed: 'adviser_left' })
    const t = sayTo(profile)
    const title = t(isUrgent ? 'server.push.urgentRequest' : 'server.push.request', {
      name: senderName(assistant) || request.assistantEmail,
    })
    const push = {
      type: 'SECRETARIAT_REQUEST',
      title,
      body: request.question,
      data: { requestId },
      sound: isUrgent || isNudge,
    }
    // Whose address has not been confirmed may be anybody: he gets nothing that the assistant has written.
    const isKnown = (await accounts.findByEmail(request.bossEmail))?.emailVerified
    const subject = isKnown ? title : t('server.push.requestUnnamed')
    const text = isKnown ? request.question : subject
    const html = `<p>${escapeHtml(text)}</p><p><a href="${escapeHtml(publicUrl)}">KELVO</a></p>`
    const byMail = { to: request.bossEmail, subject, html }
    const ways = { leadId: request.leadId, causedBy: request.assistantUid, byMail }
    const outcome = await reach(services, profile, push, ways)
    const notifyFailed = outcome === 'mailed' ? 'sent_by_email' : 'no_token'
    await documents.update(requestPath(requestId), {
      notifiedAt: nowIso(now),
      notifyFailed: outcome === 'rung' ? null : notifyFailed,
    })
  },

  // An urgent matter that he has not seen after ten minutes rings once more.
  every: { minutes: 1 },
  async run({ documents, now }) {
    const isRecent = where('createdAt', '>=', warsawDateInDays(-1, now))
    const isOpen = allOf(where('status', '==', 'open'), isRecent, isNotGone)
    await forEachMatching<SecretariatRequest>(documents, [secretariatRequestsCollection], isOpen, async (found) => {
      if (!isDueAgain(found, now)) return
      await documents.transaction(async (tx) => {
        const request = await tx.find<SecretariatRequest>(requestPath(found.id))
        if (!request || !isDueAgain(request, now)) return
        tx.update(requestPath(found.id), { escalatedAt: nowIso(now) })
        enqueue(tx, 'requestNotifier', { requestId: found.id, isNudge: true })
      })
    })
  },
})

function isDueAgain({ status, urgency, seenAt, notifiedAt, escalatedAt }: SecretariatRequest, now: Date): boolean {
  const isUnseen = status === 'open' && urgency === 'urgent' && !seenAt && !escalatedAt
  return isUnseen && Date.parse(notifiedAt ?? '') <= now.getTime() - escalationMs
}
