import { newId } from '@/core/database/ids'
import {
  isNameHeard,
  isSameName,
  matchLeadsByName,
  nameTokens,
  normalizeForNameMatch,
  singleSureMatch,
} from '@/core/leads/leadNames'
import { markNames, type SaidWord, titles } from '@/core/people/everydayNames'
import type { LoadedLead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { VoicePayload, ZapytanieWyboruKlienta } from '@/core/ai/voiceCommands'
import type { Batch, Outcome } from './batch'

interface Question extends Pick<ZapytanieWyboruKlienta, 'tytul' | 'tresc' | 'przyciskTak' | 'przyciskNie'> {
  /** Asks even when only one client can be meant. */
  zawszePytaj?: boolean
}

/**
 * The lead that a spoken name means; null without a name, and when the person chose nobody. Whom only the model has
 * named is asked about. Marks the payload.
 */
export async function ustalKlientaAkcji(
  batch: Batch,
  payload: VoicePayload,
  { zawszePytaj, ...texts }: Question,
): Promise<LoadedLead | null> {
  if (payload.__leadId) return batch.leads.find(({ id }) => id === payload.__leadId) ?? null
  const uslyszane = payload.clientName?.trim()
  if (!uslyszane) return null

  const key = normalizeForNameMatch(uslyszane) || uslyszane
  const kandydaci = matchLeadsByName(batch.leads, uslyszane)
  const ask = () =>
    new Promise<LoadedLead | null>((resolve) =>
      batch.setWyborKlienta({ ...texts, id: newId(), uslyszane, kandydaci, resolve }),
    )
  const known = zawszePytaj ? null : (batch.settledNames.get(key) ?? heardClient(batch, uslyszane))
  const lead = known ?? (await ask())
  if (lead) {
    payload.__leadId = lead.id
    batch.settledNames.set(key, lead)
  }
  return lead
}

function heardClient({ leads, utterance }: Batch, name: string): LoadedLead | null {
  if (!isNameHeard(name, utterance)) return null
  // "Z panem Bujakiem" isn't Anna Bujak's, though the name alone would be.
  const words = markNames(utterance)
  const isHis = ({ said }: SaidWord) => nameTokens(name).some((token) => isSameName(said, token))
  const title = words.find(({ said }, place) => titles.test(said) && words[place + 1] && isHis(words[place + 1]))
  return singleSureMatch(matchLeadsByName(leads, [title?.said, name].filter(Boolean).join(' ')))
}

/** For a question that comes before the client's: the words that name him are gone when the yes comes. */
export function markHeardClient(batch: Batch, payload: VoicePayload): void {
  payload.__leadId ??= heardClient(batch, payload.clientName ?? '')?.id
}

export function clientNotFound({ clientName }: VoicePayload): Outcome {
  return { line: translate('quickCapture.clientNotFound', { name: clientName || '?' }) }
}
