// The AI changes no existing meeting by itself: it asks.
import type { RequestConfirm } from '@/ui/confirmRequest'
import { newId } from '@/core/database/ids'
import { calendarEntryFromAiTask } from '@/core/leads/leadMeetings'
import { translateMask } from '@/core/leads/maskLead'
import { leadDisplayName } from '@/core/leads/leadNames'
import { topicInWords } from '@/core/leads/leadVocabulary'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import { section, translate } from '@/core/texts/text'
import { przytnij } from '@/core/texts/textTools'
import type { SetToast } from '@/ui/toastMessage'
import { dataPL, formatRecentTerm, termText } from '@/core/time/formatDates'
import { noteOf } from '@/core/time/dayItems'
import { standsAs, wholeTermOf } from '@/core/time/term'
import { errorMessage } from '@/core/texts/userError'
import { changedByOther } from '@/leads/meetings/calendarEntries'
import { takenLabel } from '@/leads/meetings/takenTerms'
import { updateLeadMeetings } from '@/leads/meetings/updateLeadMeetings'
import { db } from '@/platform/database'
import { type Clash, movedMeeting, type Overlap, termOf, usualTime } from './noteAnalysis'

const text = section('sek.analizaTekstuDoKalendarza')

export interface QuestionDeps {
  requestConfirm: RequestConfirm
  setAiToast: SetToast
}

/** By the time a question opens, the screen may show another client. */
export function askingAbout<Deps extends QuestionDeps>(deps: Deps, lead: Lead): Deps {
  const name = translateMask(leadDisplayName(lead))
  return {
    ...deps,
    requestConfirm: (message, ...answers) =>
      deps.requestConfirm([name, message].filter(Boolean).join('\n\n'), ...answers),
  }
}

const longestMatter = 100

/** "Spotkanie: umowa OC" */
function titleWith(topic: string | null | undefined, matter: string | null | undefined): string {
  return [topicInWords(topic ?? ''), matter && przytnij(matter, longestMatter)].filter(Boolean).join(': ')
}

const titleOf = (meeting: LeadMeeting) => titleWith(meeting.topic, noteOf(meeting))

export function askAboutMissed(deps: QuestionDeps, leadId: string, missed: readonly LeadMeeting[]): void {
  if (missed.length === 0) return
  const zadania = missed.map((meeting) => `"${titleOf(meeting)}" (${meeting.date})`).join(', ')
  const complete = (meeting: LeadMeeting) =>
    missed.some(({ id }) => id === meeting.id) ? { ...meeting, completed: true } : meeting
  deps.requestConfirm(
    text('pominieteZadania', { zadania }),
    () => changeMeetings(deps, leadId, text('zadaniaWykonane'), (meetings) => meetings.map(complete)),
    'question',
  )
}

export function askAboutClash(deps: QuestionDeps, leadId: string, { meeting, event }: Clash, owner: string): void {
  const termin = termText(termOf(event))
  const planned = titleWith(termin, event.summary)
  const taken = {
    temat: titleOf(meeting),
    data: dataPL(meeting.date),
    godzina: meeting.time || usualTime,
    termin: planned,
  }
  const replace = () =>
    changeMeetings(deps, leadId, text('przelozonoNa', { termin }), (meetings) => {
      const found = meetings.find(({ id }) => id === meeting.id)
      if (!found) throw new Error(text('terminJuzNieIstnieje'))
      // The question named the term that goes, and may have waited long for its answer.
      if (!standsAs(found, wholeTermOf(meeting))) throw new Error(changedByOther({ ...found, leadId }))
      return meetings.map((stored) => (stored.id === meeting.id ? movedMeeting(stored, event) : stored))
    })
  const addSecond = () =>
    changeMeetings(deps, leadId, text('dodanoTerminy', { terminy: termin }), (meetings) => [
      ...meetings,
      calendarEntryFromAiTask(event, owner, newId()),
    ])
  const cancel = () => deps.setAiToast({ type: 'info', message: text('bezZmian') })
  const question = `⚠️ ${text('kolizjaTerminow')}\n\n${text('kolizjaOpis', taken)}`
  deps.requestConfirm(question, replace, 'question', cancel, addSecond)
}

/** His time is taken by something that has nothing to do with this client, or the day is unsure. */
export function askAboutOverlap(deps: QuestionDeps, leadId: string, { taken, event }: Overlap, owner: string): void {
  const title = titleWith(event.topic, event.summary)
  const question = taken
    ? translate('quickCapture.confirmOverlap', {
        termin: formatRecentTerm(termOf(event)),
        co: takenLabel(taken),
        tytul: title,
      })
    : translate('quickCapture.confirmDay', { title, date: termText(termOf(event)) })
  const add = () =>
    changeMeetings(deps, leadId, text('dodanoTerminy', { terminy: termText(termOf(event)) }), (meetings) => [
      ...meetings,
      calendarEntryFromAiTask(event, owner, newId()),
    ])
  const cancel = () => deps.setAiToast({ type: 'info', message: text('bezZmian') })
  deps.requestConfirm(question, add, 'question', cancel)
}

async function changeMeetings(
  { setAiToast }: QuestionDeps,
  leadId: string,
  success: string,
  change: (meetings: LeadMeeting[]) => LeadMeeting[],
): Promise<void> {
  try {
    await updateLeadMeetings(db, leadId, (meetings) => ({ meetings: change(meetings) }))
    setAiToast({ type: 'success', message: success })
  } catch (error) {
    setAiToast({ type: 'error', message: text('bladKalendarza', { blad: errorMessage(error) }) })
  }
}
