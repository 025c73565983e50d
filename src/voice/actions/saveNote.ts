import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadDisplayName } from '@/core/leads/leadNames'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { appendLeadHistory } from '@/leads/leadData'
import { db } from '@/platform/database'
import { isEditOf, isWholeOf, titleFor } from '../notes/noteText'
import { addPersonalNote } from './addPersonalNote'
import type { Batch, Intent } from './batch'
import { ustalKlientaAkcji } from './ustalKlientaAkcji'

/** Always a personal note; it goes on a client's card as well only when the person says so. */
export const saveNote: Intent = async (batch, payload) => {
  const { listItems = [] } = payload
  const usualTitle = translate('quickCapture.defaultNoteTitle')
  const title = titleFor(batch.utterance, payload.title, usualTitle)
  const content = noteOf(batch, payload)
  await addPersonalNote(batch, { title, content, isChecklist: listItems.length > 0 }, listItems)
  const line = `📝 ${translate('quickCapture.toastNote')} — "${title}"`
  const saved = { isDone: true, line, view: 'notes' } as const

  const lead = await ustalKlientaAkcji(batch, payload, {
    zawszePytaj: true,
    tytul: translate('sek.wykonajAkcjeGlosowe.dopisacNotatke'),
    tresc: content,
    przyciskTak: translate('sek.wykonajAkcjeGlosowe.dopiszDoKarty'),
    przyciskNie: translate('sek.wykonajAkcjeGlosowe.tylkoDoNotatek'),
  })
  if (!lead) return saved
  if (!(await addToCard(batch, lead, content)))
    return { ...saved, line: [line, translate('sek.wykonajAkcjeGlosowe.notatkaNieDopisana')] }
  const added = translate('sek.wykonajAkcjeGlosowe.dopisanoDoKarty', { name: leadDisplayName(lead) })
  return { ...saved, line: [line, `📇 ${added}`], leadId: lead.id }
}

/** In the model's words, unless they say something else than the person, or leave out what no other action holds. */
function noteOf({ utterance, isOneOfMany }: Batch, { content: given = '', clientName }: VoicePayload): string {
  const isNote = isEditOf(given, utterance) && (isOneOfMany || isWholeOf(given, utterance, clientName))
  return (isNote ? given : utterance).trim()
}

async function addToCard(batch: Batch, lead: Lead, text: string): Promise<boolean> {
  const entry = makeHistoryEntry('note', `🎙️ Notatka głosowa: ${text}`, batch.user.email)
  try {
    await appendLeadHistory(db, lead.id, entry)
  } catch (error) {
    console.error('[panel głosowy] dopisanie notatki do karty:', error)
    return false
  }
  batch.stored.push({ name: leadDisplayName(lead), entry: { leadId: lead.id, entryId: entry.id } })
  batch.rememberLifeFacts(text, lead.id)
  return true
}
