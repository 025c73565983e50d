/*
 * Counts what is still tied to each of the given advisers: clients, open meetings, deadlines,
 * waiting letters and clients he supports for others. The uids are handled side by side and the
 * answer is keyed by uid. Meetings and deadlines are taken only from the clients counted first, so
 * a client left out there takes his own along.
 */
import { z } from 'zod'
import { where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { isAhead, openMeetings } from '@/core/leads/leadMeetings'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { hardDeadlinesCollection, leadIndexCollection, mailQueueCollection, userPath } from '@/core/database/paths'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { LeftBehind } from '@/core/records/team'
import type { UserProfile } from '@/core/records/user'
import { localDateKey } from '@/core/time/today'
import { isNotGone } from '../../../lifecycle/lifecycle'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'

/**
 * At most 200 uids at once; an empty list gives an empty answer.
 */
export const leftBehind = z.object({ akcja: z.literal('zostawia'), uidy: z.array(z.string().min(1).max(200)).max(200) })

/** A manager may not read the deadlines of his people, so he learns their number alone. */
export async function countLeftBehind(
  { caller, documents }: Call<'signed-in'>,
  { uidy }: z.infer<typeof leftBehind>,
): Promise<{ zostawia: Record<string, LeftBehind> }> {
  // Taken once, so that all advisers are measured against the same minute. The first five
  // characters of the server's local time give '14:05' from '14:05:33'.
  const now = { date: localDateKey(), time: new Date().toTimeString().slice(0, 5) }
  const count = async (uid: string): Promise<[string, LeftBehind]> => {
    const profile = await documents.find<UserProfile>(userPath(uid))
    // One adviser outside the caller's reach refuses the whole request, because `Promise.all`
    // fails with the first error.
    if (!profile || !(caller.isSuperAdmin || caller.manages(profile.orgId) || caller.directs(profile.orgId))) {
      throw new Refusal(403, say('server.noRight'), { blad: 'brak_uprawnien' })
    }
    // The system's owner asks before he deletes somebody, who may have clients in a former office too.
    const ofAgent = [
      where('agentUid', '==', uid),
      ...(caller.isSuperAdmin ? [] : [where('orgId', '==', profile.orgId)]),
    ]
    const leads = (await documents.list<LeadIndexRecord>([leadIndexCollection], ofAgent)).filter(isCountedClient)
    // This query is not limited to an office; the limit comes from matching against the counted
    // clients below.
    const open = [where('ownerUid', '==', uid), where('status', '==', 'active'), isNotGone]
    const deadlines = await documents.list<HardDeadline>([hardDeadlinesCollection], open)
    // A supporter is recorded by e-mail and not by uid, so the address is lower-cased before it is
    // compared.
    const lent = [where('supporterEmail', '==', toLowerTrimmed(profile.email)), where('isSupportActive', '==', true)]
    const planned = [where('agentId', '==', uid), where('status', '==', 'pending')]
    // A deadline counts only if its client is in this set. One without a client is the adviser's
    // own and is left out.
    const ids = new Set(leads.map(({ id }) => id))
    return [
      uid,
      {
        klienci: leads.length,
        spotkania: leads.flatMap(openMeetings).filter((meeting) => !meeting.deleted && isAhead(meeting, now)).length,
        terminy: deadlines.filter(({ leadId }) => leadId && ids.has(leadId)).length,
        listy: await documents.count([mailQueueCollection], planned),
        wypozyczeni: await documents.count([leadIndexCollection], lent),
      },
    ]
  }
  return { zostawia: Object.fromEntries(await Promise.all(uidy.map(count))) }
}
