// Reminds people whose app is closed. Each lead and entry with a reminder ahead has an alarm, so no run reads them all.
import { minutaMs } from '@/core/time/days'
import { type Path, type Transaction, where } from '@/core/database/documents'
import {
  calendarAlarmsCollection,
  dataPath,
  globalCalendarCollection,
  leadPath,
  leadsCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { toLowerTrimmed } from '@/core/contact/emails'
import { reminderTexts } from '@/core/time/reminderTexts'
import { changedFields } from '../access/fields'
import type { DocumentChange, Follower } from '../database/contract'
import { takeTurns } from '../database/takeTurns'
import { reach } from '../reach'
import { sayTo } from '../say'
import { assistantUidsOf } from '../secretariat/assistantUidsOf'
import type { Services } from '../services'
import {
  concerned,
  type LateComers,
  type Reminder,
  type ReminderContent,
  remindersOfEntry,
  remindersOfLead,
  startOfLateComer,
} from './calendarReminders/remindersOf'
import { enqueue, enqueueJoined } from './frame/enqueue'
import { forEachRecord } from './frame/forEachMatching'
import { clockErrorMs, job } from './frame/job'

interface Source {
  kind: 'lead' | 'entry'
  sourceId: string
}

interface CalendarAlarm extends Source {
  nextAt: number
  /** Whoever wrote last what it reminds of: what rings others counts for him. */
  writer?: string
  late?: string[]
}

/** After a standstill, or when the clock is ahead, a reminder is still sent while its appointment has hardly begun. */
const graceMs = clockErrorMs

function alarmPath({ kind, sourceId }: Source): Path {
  return [calendarAlarmsCollection, `${kind}_${sourceId}`]
}

/** Others go on between the pieces. */
async function forEachReminder(pieces: Iterable<Reminder[]>, look: (reminder: Reminder) => void): Promise<void> {
  const turn = takeTurns()
  for (const reminders of pieces) {
    reminders.forEach(look)
    await turn()
  }
}

/** Only ever to an earlier time: one that rings for nothing costs little, one that is put off may lose a reminder. */
async function setAlarm<T>(
  { before, after }: Pick<DocumentChange<T>, 'before' | 'after'>,
  source: Source,
  remindersOf: (record: T | null, id: string) => Iterable<Reminder[]>,
  tx: Transaction,
  writer: string | null,
): Promise<void> {
  const now = Date.now()
  // Alarms that are made anew are nobody's news.
  const isNews = before || writer
  const informed = new Set<string>()
  const coming = new Set<string>()
  let nextAt = Infinity
  await forEachReminder(remindersOf(isNews ? before : after, source.sourceId), (reminder) => {
    for (const one of concerned(reminder)) informed.add(one)
  })
  await forEachReminder(remindersOf(after, source.sourceId), (reminder) => {
    if (reminder.at > now) nextAt = Math.min(nextAt, reminder.at)
    const people = reminder.at > now ? informed : coming
    if (reminder.startsAt > now) for (const one of concerned(reminder)) people.add(one)
  })
  // For whom the appointment is new, or stands at another time, and who would hear nothing of it any more.
  const newcomers = [...coming].filter((one) => !informed.has(one))
  for (const one of newcomers) nextAt = Math.min(nextAt, startOfLateComer(one))
  // Most clients have none ahead.
  if (nextAt === Infinity) return
  const alarm = await tx.find<CalendarAlarm>(alarmPath(source))
  const late = [...(alarm?.late ?? []), ...newcomers]
  const wroteLast = writer ?? alarm?.writer
  tx.set(alarmPath(source), {
    ...source,
    nextAt: Math.min(nextAt, alarm?.nextAt ?? Infinity),
    ...(wroteLast && { writer: wroteLast }),
    ...(late.length > 0 && { late }),
  })
}

const followLeads: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  async follow(change, tx, writer) {
    const { id, before, after } = change
    const changed = before && after && changedFields(before, after)
    if (changed && !changed.some((name) => ['meetings', 'deleted', 'isSystemHidden'].includes(name))) return
    await setAlarm(change, { kind: 'lead', sourceId: id }, remindersOfLead, tx, writer)
  },
}

const followEntries: Follower<GlobalEvent> = {
  collection: `D/${globalCalendarCollection}`,
  copyFormat: 1,
  follow: (change, tx, writer) =>
    setAlarm(change, { kind: 'entry', sourceId: change.id }, remindersOfEntry, tx, writer),
}

async function storedReminders(tx: Transaction, alarm: CalendarAlarm): Promise<Iterable<Reminder[]>> {
  const { kind, sourceId: id } = alarm
  const late: LateComers = new Set(alarm.late)
  return kind === 'lead'
    ? remindersOfLead(await tx.find<LeadFields>(leadPath(id)), id, late)
    : remindersOfEntry(await tx.find<GlobalEvent>(dataPath(globalCalendarCollection, id)), id, late)
}

/** Queues what is due and moves the alarm on in one transaction, so each reminder goes out once. */
async function ring(tx: Transaction, source: Source, now: number): Promise<void> {
  const path = alarmPath(source)
  const alarm = await tx.find<CalendarAlarm>(path)
  if (!alarm || alarm.nextAt > now) return
  const due: Reminder[] = []
  let nextAt = Infinity
  await forEachReminder(await storedReminders(tx, alarm), (reminder) => {
    const { at, startsAt } = reminder
    if (at > now) nextAt = Math.min(nextAt, at)
    else if (alarm.nextAt <= at && now <= startsAt + graceMs) due.push(reminder)
  })
  const writer = due.length > 0 && alarm.writer ? await tx.find<UserProfile>(userPath(alarm.writer)) : null
  const joined = new Map<string, Ringing & { count: number }>()
  for (const { recipients, contentFor, officeFor } of due) {
    for (const email of recipients) {
      const ringing: Ringing = { email, orgId: officeFor?.(email), content: contentFor(email) }
      if (!writer || email === toLowerTrimmed(writer.email)) {
        enqueue(tx, 'calendarReminders', ringing, undefined, alarm.writer)
        continue
      }
      const key = JSON.stringify([email, ringing.orgId])
      const first = joined.get(key)
      if (first) first.count++
      else joined.set(key, { ...ringing, count: 1 })
    }
  }
  const minute = String(Math.floor(now / minutaMs))
  for (const ringing of joined.values()) {
    const key = [ringing.email, ringing.orgId ?? '', minute]
    await enqueueJoined(tx, 'calendarReminders', ringing, key, writer!.id)
  }
  const late = alarm.late?.filter((one) => startOfLateComer(one) > now) ?? []
  if (nextAt === Infinity) tx.delete(path)
  else tx.update(path, { nextAt, ...(alarm.late && { late }) })
}

/** First one of each writer: nobody's appointment waits until another's thousand have rung. */
function byTurns(alarms: readonly CalendarAlarm[]): CalendarAlarm[] {
  const turns = new Map<string, number>()
  const withTurn = alarms.map((alarm) => {
    const key = alarm.writer ?? alarm.sourceId
    const turn = turns.get(key) ?? 0
    turns.set(key, turn + 1)
    return { alarm, turn }
  })
  return withTurn.sort((a, b) => a.turn - b.turn).map(({ alarm }) => alarm)
}

interface Ringing {
  email: string
  orgId?: string
  content: ReminderContent
  /** How many reminders there are, of which it names the first. */
  count?: number
}

/** An assistant rings her adviser's client, whom he shares with her, by name. */
async function nameForAssistant(
  { documents, now }: Pick<Services, 'documents'> & { now: Date },
  leadId: string,
  uid: string,
): Promise<string | undefined> {
  const lead = await documents.find<LeadFields>(leadPath(leadId))
  const assistants = lead?.agentUid ? await assistantUidsOf(documents, lead.agentUid, now, lead) : []
  return assistants.includes(uid) ? lead?.name : undefined
}

export default job<Ringing>({
  followers: [followLeads, followEntries],
  tellsPeople: true,
  every: { minutes: 1 },
  async run({ documents, store, now, wasClockAhead }) {
    // What was due until then rang too early or not at all, and its alarm is gone.
    if (wasClockAhead) await store.renewCopies([followLeads, followEntries] as Follower[])
    const due = await documents.list<CalendarAlarm>([calendarAlarmsCollection], [where('nextAt', '<=', now.getTime())])
    await forEachRecord(byTurns(due), (alarm) => documents.transaction((tx) => ring(tx, alarm, now.getTime())))
  },
  async work(services) {
    const { account } = services
    const { email, orgId, content, count = 1 } = services.payload
    const { item, minutes, note, data } = content
    const isMeant = [where('email', '==', email), !orgId || where('orgId', '==', orgId)]
    const people = await services.documents.list<UserProfile>(dataPath(usersCollection), isMeant)
    for (const profile of people) {
      const t = sayTo(profile)
      const leadName = item.leadName ?? (data.leadId && (await nameForAssistant(services, data.leadId, profile.id)))
      const { title, body } = reminderTexts({ ...item, ...(leadName && { leadName }) }, minutes, t)
      const text = [count > 1 && t('server.push.remindersNow', { n: count }), body, note].filter(Boolean).join('\n')
      const push = { type: 'CALENDAR_REMINDER', title, body: text, data, sound: true }
      const causedBy = account === profile.id ? undefined : account
      const leadId = data.leadId ?? item.leadIds?.[0]
      // Once the phone can be reached, the appointment is over.
      await reach(services, profile, push, { leadId, causedBy, isShown: true, isQuiet: true })
    }
  },
})
