// A request for a review that waited for the agent's phone, and was given up there or at his desk, was never made.
import { leadPath, reviewLinksCollection, usersCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const takeBack: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ before, after }, tx) {
    const waiting = before?.remoteSmsSignal
    if (!after || waiting?.status !== 'pending' || waiting.timestamp === after.remoteSmsSignal?.timestamp) return
    const code = /\/o\/(\w{8})\b/.exec(waiting.text)?.[1]
    const link = code && (await tx.find<{ leadId: string }>([reviewLinksCollection, code]))
    if (!link || link.leadId !== waiting.leadId) return
    const lead = await tx.find<LeadFields>(leadPath(link.leadId))
    const { kanal, klik } = lead?.prosbaOpinia ?? {}
    if (kanal === 'telefon' && !klik) tx.update(leadPath(link.leadId), { prosbaOpinia: null })
  },
}

export default job({ followers: [takeBack] })
