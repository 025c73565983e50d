// The AI reads a note about a client and turns it into work on the lead. The note is stored before, so it is never lost.
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { openMeetings } from '@/core/leads/leadMeetings'
import { leadPermissions, type LeadWriter } from '@/core/leads/leadPermissions'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import type { SavedNote } from '@/core/leads/savedNote'
import { section, translate } from '@/core/texts/text'
import { termText } from '@/core/time/formatDates'
import { errorMessage, UserError } from '@/core/texts/userError'
import { appendLeadHistory, fetchFullLead } from '@/leads/leadData'
import type { TakenTerm } from '@/leads/meetings/takenTerms'
import { updateLeadMeetings } from '@/leads/meetings/updateLeadMeetings'
import { replacedFields } from '@/leads/replacedFields'
import { afterOthersOf, keepUnread, noteRead } from '@/leads/unreadNotes'
import { type ReadingMarks, whileRead } from '@/leads/whileRead'
import { db } from '@/platform/database'
import { pause } from '@/platform/pause'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { readRecord } from '../answerValues'
import { AiFailure, askNoteAi, isAiOutOfReach } from '../askNoteAi'
import { askAboutClash, askAboutMissed, askAboutOverlap, askingAbout, type QuestionDeps } from './meetingQuestions'
import { shortestAiNote } from './noteAi'
import { cardChanges, dropsNote, type NoteAnalysis, planEvents, readNoteAnalysis } from './noteAnalysis'
import { noteAnalysisPrompt } from '../prompts/noteAnalysisPrompt'

const text = section('sek.analizaTekstuDoKalendarza')

const pageEndMs = 1000

interface AnalysisDeps extends LeadWriter, QuestionDeps, ReadingMarks {
  leads: readonly Lead[]
  takenTime: readonly TakenTerm[]
  meetingOwnerForLead: (lead: Lead) => string
  rememberLifeFacts: (text: string, leadId: string, saidAt?: Date) => unknown
}

/** Unless the caller has done so, the note first goes into the history. Never rejects. */
export async function analizaTekstuDoKalendarza(
  deps: AnalysisDeps,
  noteText: string,
  leadId: string,
  noteAlreadySaved = false,
  redactNote = false,
): Promise<void> {
  const note = { leadId, text: noteText.trim(), redact: redactNote }
  if (note.text.length < shortestAiNote) return
  if (noteAlreadySaved) return analyseSavedNote(deps, { ...note, closesTask: true })

  const entry = makeHistoryEntry('note', note.text, deps.user.email)
  try {
    await appendLeadHistory(db, leadId, entry)
  } catch (error) {
    console.error('Błąd AI Calendar:', error)
    return deps.setAiToast({ type: 'error', message: text('notatkaNieZapisana') })
  }
  await analyseSavedNote(deps, { ...note, entry })
}

/**
 * Never rejects. Without an AI to ask it does and says nothing, but without a connection it owns up: whoever plans in his
 * notes would wait for an appointment.
 */
export async function analyseSavedNote(deps: AnalysisDeps, saved: SavedNote): Promise<void> {
  if (saved.text.length < shortestAiNote) return
  const note = keepUnread(deps.user.uid, saved)
  const questions = askingUntil(deps, () => noteRead(deps.user.uid, note))
  deps.rememberLifeFacts(note.text, note.leadId, saidAtOf(note))
  const lead = deps.leads.find(({ id }) => id === note.leadId)
  if (await isAiOutOfReach()) deps.setAiToast({ type: 'info', message: text('notatkaBezAi') })
  else if (lead) {
    const read = () => analyseFor({ ...deps, requestConfirm: questions.ask }, lead, note)
    await whileRead(deps, lead.id, () => afterOthersOf(lead.id, read))
  }
  questions.end()
}

/** A note whose question is still open when the page ends is read again, and asks again. */
function askingUntil({ requestConfirm }: QuestionDeps, onAnswered: () => void) {
  let open = 1
  const end = () => {
    open -= 1
    if (open === 0) onAnswered()
  }
  const ask: RequestConfirm = (message, onConfirm, type, onCancel, onAlternative) => {
    open += 1
    const endingAfter = (answer?: () => unknown) => async () => {
      await answer?.()
      end()
    }
    requestConfirm(
      message,
      endingAfter(onConfirm),
      type,
      endingAfter(onCancel),
      onAlternative && endingAfter(onAlternative),
    )
  }
  return { ask, end }
}

function saidAtOf({ entry, savedAt }: SavedNote): Date | undefined {
  const saidAt = entry?.date ?? savedAt
  return saidAt ? new Date(saidAt) : undefined
}

async function analyseFor(deps: AnalysisDeps, known: Lead, note: SavedNote): Promise<void> {
  try {
    // The note before this one may just have changed him.
    const { meetings } = (await fetchFullLead(db, known.id).catch(() => null)) ?? known
    const lead = { ...known, meetings }
    const options = { json: true, temperature: 0.1, about: [lead] }
    const answer = await askNoteAi(noteAnalysisPrompt(note.text, lead, note.redact, saidAtOf(note)), options)
    if (answer === null) return
    const asking = askingAbout(deps, lead)
    await applyAnalysis(asking, note, deps.meetingOwnerForLead(lead), parseAnalysis(answer))
  } catch (error) {
    // A page that ends breaks off its requests first: then nothing after this runs, and the next page has the note.
    if (error instanceof TypeError) await pause(pageEndMs)
    console.error('Błąd AI Calendar:', error)
    deps.setAiToast(
      note.entry || note.isUnasked
        ? { type: 'info', message: text('notatkaBezAi') }
        : { type: 'error', message: failureText(error) },
    )
  }
}

function parseAnalysis(answer: string): NoteAnalysis {
  try {
    return readNoteAnalysis(readRecord(answer))
  } catch {
    throw new UserError(text('zlaOdpowiedz', { tekst: answer.slice(0, 200) }))
  }
}

function failureText(error: unknown): string {
  if (error instanceof UserError) return error.message
  if (!(error instanceof AiFailure)) return text('bladKalendarza', { blad: errorMessage(error) })
  return text('bladSerwera', { kod: error.status, blad: error.details || text('brakSzczegolow') })
}

async function applyAnalysis(deps: AnalysisDeps, note: SavedNote, owner: string, analysis: NoteAnalysis) {
  const elsewhere = deps.takenTime.filter(({ leadId }) => leadId !== note.leadId)
  const { changed, added, clashes, overlaps, undated, missed } = await updateLeadMeetings(
    db,
    note.leadId,
    (stored, lead) => {
      const may = leadPermissions(deps, lead)
      const plan = withoutOwn(
        planEvents(may.meetings ? analysis.events : [], stored, owner, note, elsewhere),
        note,
        stored,
      )
      // A meeting that the note moves was not passed over: marked as done, it would not be seen on its new day.
      const moved = plan.clashes.map(({ meeting }) => meeting.id)
      const isMissed = ({ id }: LeadMeeting) => analysis.missedIds.includes(id) && !moved.includes(id)
      const extra = cardChanges(analysis, lead, note, may, deps.user.email)
      return {
        ...plan,
        meetings: [...stored, ...plan.added],
        extra,
        changed: replacedFields(lead, extra),
        missed: may.meetings ? openMeetings(lead).filter(isMissed) : [],
      }
    },
  )

  const told = [
    dropsNote(analysis, note) && text('notatkaPominieta'),
    added.length > 0 && text('dodanoTerminy', { terminy: added.map(termText).join(', ') }),
    ...undated.map(({ topic, summary }) => translate('quickCapture.askTerm', { title: topic || summary || note.text })),
    changed.length > 0 && `${text('profilZaktualizowany')} ${changed.map((field) => field.text).join(', ')}.`,
  ].filter(Boolean)
  // One toast: a second would take the first away.
  if (told.length > 0) deps.setAiToast({ type: added.length > 0 ? 'success' : 'info', message: told.join(' ') })
  askAboutMissed(deps, note.leadId, missed)
  for (const clash of clashes) askAboutClash(deps, note.leadId, clash, owner)
  for (const overlap of overlaps) askAboutOverlap(deps, note.leadId, overlap, owner)
}

/** A note that is read again, because its page had ended, makes no appointment a second time. */
function withoutOwn(plan: ReturnType<typeof planEvents>, { id }: SavedNote, stored: readonly LeadMeeting[]) {
  const isOwn = ({ noteId }: LeadMeeting) => noteId !== undefined && noteId === id
  return {
    ...plan,
    added: stored.some(isOwn) ? [] : plan.added.map((meeting) => ({ ...meeting, noteId: id })),
    clashes: plan.clashes.filter(({ meeting }) => !stored.some((old) => old.id === meeting.id && isOwn(old))),
  }
}
