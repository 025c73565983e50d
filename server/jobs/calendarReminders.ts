// Reminds people whose app is closed. Each lead and entry with a reminder ahead has an alarm, so no run reads them all.
import { minutaMs } from '@/core/time/days'
import { type Path, type Transaction, where } from '@/core/database/documents'
import {
  calendarAlarmsCollection,
  dataPath,
  globalCalendarCollection,
  leadPath,
  leadsCollection,
  usersCollection,
} from '@/core/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { reminderTexts } from '@/core/time/reminderTexts'
import { changedFields } from '../access/fields'
import type { Follower } from '../database/contract'
import { pushTo } from '../pushTo'
import { sayTo } from '../say'
import { type Reminder, type ReminderContent, remindersOfEntry, remindersOfLead } from './calendarReminders/remindersOf'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

interface Source {
  kind: 'lead' | 'entry'
  sourceId: string
}

interface CalendarAlarm extends Source {
  nextAt: number
}

/** After a standstill, a reminder is still sent while its appointment has hardly begun. */
const graceMs = 3 * minutaMs

function alarmPath({ kind, sourceId }: Source): Path {
  return [calendarAlarmsCollection, `${kind}_${sourceId}`]
}

/** Infinity when there is none. */
function firstAfter(moment: number, reminders: Reminder[]): number {
  return Math.min(...reminders.map(({ at }) => at).filter((at) => at > moment))
}

/** Only ever to an earlier time: one that rings for nothing costs little, one that is put off may lose a reminder. */
async function setAlarm(tx: Transaction, source: Source, reminders: Reminder[]): Promise<void> {
  const alarm = await tx.find<CalendarAlarm>(alarmPath(source))
  const nextAt = Math.min(alarm?.nextAt ?? Infinity, firstAfter(Date.now(), reminders))
  if (nextAt !== Infinity) tx.set(alarmPath(source), { ...source, nextAt })
}

const followLeads: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    const changed = before && after && changedFields(before, after)
    if (changed && !changed.some((name) => ['meetings', 'deleted', 'isSystemHidden'].includes(name))) return
    await setAlarm(tx, { kind: 'lead', sourceId: id }, remindersOfLead(after, id))
  },
}

const followEntries: Follower<GlobalEvent> = {
  collection: `D/${globalCalendarCollection}`,
  copyFormat: 1,
  follow: ({ id, after }, tx) => setAlarm(tx, { kind: 'entry', sourceId: id }, remindersOfEntry(after, id)),
}

async function storedReminders(tx: Transaction, { kind, sourceId: id }: Source): Promise<Reminder[]> {
  return kind === 'lead'
    ? remindersOfLead(await tx.find<LeadFields>(leadPath(id)), id)
    : remindersOfEntry(await tx.find<GlobalEvent>(dataPath(globalCalendarCollection, id)), id)
}

/** Queues what is due and moves the alarm on in one transaction, so each reminder goes out once. */
async function ring(tx: Transaction, source: Source, now: number): Promise<void> {
  const path = alarmPath(source)
  const alarm = await tx.find<CalendarAlarm>(path)
  if (!alarm || alarm.nextAt > now) return
  const reminders = await storedReminders(tx, source)

  const due = reminders.filter(({ at, startsAt }) => alarm.nextAt <= at && at <= now && now <= startsAt + graceMs)
  for (const { recipients, contentFor, officeFor } of due) {
    for (const email of recipients) {
      enqueue(tx, 'calendarReminders', { email, orgId: officeFor?.(email), content: contentFor(email) })
    }
  }
  const nextAt = firstAfter(now, reminders)
  if (nextAt === Infinity) tx.delete(path)
  else tx.update(path, { nextAt })
}

export default job<{ email: string; orgId?: string; content: ReminderContent }>({
  followers: [followLeads, followEntries],
  tellsPeople: true,
  every: { minutes: 1 },
  async run({ documents, now }) {
    const isDue = where('nextAt', '<=', now.getTime())
    await forEachMatching<CalendarAlarm>(documents, [calendarAlarmsCollection], isDue, (alarm) =>
      documents.transaction((tx) => ring(tx, alarm, now.getTime())),
    )
  },
  async work(services) {
    const { email, orgId, content } = services.payload
    const { item, minutes, note, data } = content
    const isMeant = [where('email', '==', email), !orgId || where('orgId', '==', orgId)]
    const people = await services.documents.list<UserProfile>(dataPath(usersCollection), isMeant)
    for (const profile of people) {
      const { title, body } = reminderTexts(item, minutes, sayTo(profile))
      const text = [body, note].filter(Boolean).join('\n')
      await pushTo(services, profile, { type: 'CALENDAR_REMINDER', title, body: text, data, sound: true })
    }
  },
})
