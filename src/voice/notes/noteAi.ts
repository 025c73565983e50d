import { maskSensitiveData, parseAiJson } from '@/core/ai/aiText'
import { clientsNamedWithIllness } from '@/core/ai/personalData'
import { dataPath, globalCalendarCollection } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import type { SetToast, ToastMessage } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { aiAnswerText } from '@/platform/aiGateway'
import { refusalNotice } from '@/platform/aiRefusal'
import { db, newDocumentId, readList, runBatch, where } from '@/platform/database'
import { fieldsOf, textOf } from '../answerValues'
import { askNoteAi, isAiOutOfReach, postNotePrompt } from '../askNoteAi'
import { isEditOf } from './noteText'
import { isInCalendar, type NoteTask, readNoteTasks } from './noteTasks'
import { noteCleanupPrompt } from '../prompts/noteCleanupPrompt'
import { noteTasksPrompt } from '../prompts/noteTasksPrompt'

export const shortestAiNote = 5

const noteTaskColor = '#6366f1'

/** A dictated note without the commands spoken to the assistant. At worst the text comes back as it was. */
export async function rewriteVoiceNote(text: string, lead?: LeadFields): Promise<string> {
  if (text.length < shortestAiNote) return text
  try {
    const about = lead && [lead]
    const answer = await askNoteAi(noteCleanupPrompt(maskSensitiveData(text)), { temperature: 0.1, about })
    const edited = plainNote(answer ?? '')
    return isEditOf(edited, text) ? edited : text
  } catch (error) {
    console.error('Błąd połączenia z redaktorem:', error)
    return text
  }
}

/** Models wrap their text in JSON or put a label before it, although they were told not to. */
export function plainNote(answer: string): string {
  return withoutJson(answer)
    .trim()
    .replace(/^(notatka|redakcja|wynik):\s*/i, '')
}

function withoutJson(answer: string): string {
  const block = /\{.*\}/s.exec(answer)?.[0]
  if (!block) return answer
  try {
    const fields = fieldsOf(JSON.parse(block))
    return textOf(fields.notatka || fields.tresc || fields.content || Object.values(fields)[0])
  } catch {
    return answer.replace(/[{}[\]"]/g, '')
  }
}

interface Deps {
  /** Whom the note may name. */
  leads?: readonly LeadFields[]
  user: { email: string; orgId?: string | null }
  setAiToast: SetToast
  setIsAiProcessing: (isProcessing: boolean) => void
}

/** Turns the dated intentions of a personal note into private calendar entries. `unasked`: a missing AI stays unsaid. */
export async function extractTasksFromNote(deps: Deps, noteText: string, { unasked = false } = {}): Promise<void> {
  if (noteText.length < shortestAiNote) return
  if (unasked && (await isAiOutOfReach()))
    return deps.setAiToast({ type: 'info', message: translate('app.toastNoteSavedNoTasks') })
  deps.setIsAiProcessing(true)
  try {
    const reply = await postNotePrompt(noteTasksPrompt(noteText), {
      json: true,
      about: clientsNamedWithIllness(noteText, deps.leads),
    })
    const refusal = refusalNotice(reply)
    if (refusal) return unasked ? undefined : deps.setAiToast(refusal)
    if (!reply.ok || reply.answer.error) throw new Error(`AI Gateway error: ${reply.status}`)
    deps.setAiToast(await planTasks(deps.user, aiAnswerText(reply.answer), noteText))
  } catch (error) {
    console.error('AI Notes Error:', error)
    deps.setAiToast({ type: 'error', message: translate('app.toastAiConnError') })
  } finally {
    deps.setIsAiProcessing(false)
  }
}

async function planTasks(user: Deps['user'], answer: string, note: string): Promise<ToastMessage> {
  if (!answer) return { type: 'error', message: translate('app.toastAiNoResponse') }
  const tasks = readNoteTasks(parseAiJson(answer), note)
  if (tasks.length === 0) return { type: 'info', message: translate('app.toastNoteSavedNoTasks') }

  const calendar = dataPath(globalCalendarCollection)
  const stored = await readList<GlobalEvent>(db, calendar, [where('user', '==', user.email)])
  const fresh = tasks.filter((task) => !isInCalendar(task, stored, note))
  await runBatch(db, (batch) => {
    for (const task of fresh) batch.create([...calendar, newDocumentId()], calendarEntry(task, user))
  })
  return { type: 'ai', message: translate('sek.aiNotatki.zadaniaPrywatneDodane') }
}

function calendarEntry({ summary, ...task }: NoteTask, user: Deps['user']): GlobalEvent {
  return {
    ...task,
    notes: `🤖 ${summary}`,
    topic: 'Zadanie z notatki',
    color: noteTaskColor,
    completed: false,
    user: user.email,
    createdBy: user.email,
    createdAt: nowIso(),
    orgId: officeIdOf(user),
    isGlobalEvent: true,
  }
}
