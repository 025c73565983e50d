// Whoever may see a client no more has no call to him in the calendar. It may be the only word of it, so whoever has the
// client now reads on his card that it was planned.
import { allOf, arrayRemove, arrayUnion, not, type Stored, where } from '@/core/database/documents'
import { dataPath, globalCalendarCollection, leadPath } from '@/core/database/paths'
import { lineOfCall } from '@/core/leads/callList'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import { termText } from '@/core/time/formatDates'
import { ownerOf } from '../access/leads/findOwner'
import type { Documents } from '../database/contract'
import { couldDo } from './inHand'

export interface PlannedCalls {
  /** Whose clients they are, or were. */
  advisers: string[]
  /** Who had something to plan with his clients. An entry can name any client. */
  planners: string[]
  /** Else all clients whom he has. */
  leadId?: string
  /** On the exchange: his buyer learns nothing of what his seller had planned. */
  isSold?: boolean
  /** The planners' accounts end, and their calendars with them. */
  isEnd?: boolean
}

/** That somebody has not answered, in whatever language, rings for nobody once he is gone from it. */
const isReminderAlone = (notes: string) => /^📵.*$/u.test(notes.trim())

const entryPath = (id: string) => dataPath(globalCalendarCollection, id)

export async function passPlannedCallsOn(documents: Documents, asked: PlannedCalls, now = new Date()): Promise<void> {
  const isOpen = allOf(where('user', 'in', asked.planners), not(where('completed', '==', true)))
  for (const entry of await documents.list<GlobalEvent>(dataPath(globalCalendarCollection), [isOpen]))
    for (const id of entry.leadIds ?? [])
      if (!asked.leadId || id === asked.leadId) await passCallOn(documents, asked, entry, id, now)
}

async function passCallOn(
  documents: Documents,
  asked: PlannedCalls,
  { id, user }: Stored<GlobalEvent>,
  leadId: string,
  now: Date,
): Promise<void> {
  const client = await documents.find<LeadFields>(leadPath(leadId))
  const { agentUid: adviserUid } = ownerOf(client)
  if (!client || (!asked.leadId && !asked.advisers.includes(adviserUid))) return
  const matter = { needs: 'client', adviserUid, orgId: client.orgId ?? '', client } as const
  if (!asked.isEnd && (await couldDo(documents, user, matter, now))) return
  await documents.transaction(async (tx) => {
    const [entry, lead] = [await tx.find<GlobalEvent>(entryPath(id)), await tx.find<LeadFields>(leadPath(leadId))]
    const line = lead && lineOfCall(lead, entry?.notes)
    if (!line || entry?.completed || entry?.user !== user || ownerOf(lead).agentUid !== adviserUid) return
    const text = `ZAPLANOWANO TELEFON: ${termText(entry)}. Miała zadzwonić osoba, która nie prowadzi już klienta.`
    const note = { ...makeHistoryEntry('system', text, user, now), what: ['auto'] }
    const notes = entry.notes!.split('\n')
    const rest = notes.toSpliced(notes.indexOf(line), 1).join('\n')
    if (!asked.isSold) tx.update(leadPath(leadId), { history: arrayUnion(note) })
    if (isReminderAlone(rest) && !entry.participants?.length) tx.delete(entryPath(id))
    else tx.update(entryPath(id), { notes: rest, leadIds: arrayRemove(leadId) })
  })
}
