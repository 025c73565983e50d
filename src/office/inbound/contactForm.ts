import { mergeDictatedText } from '@/core/ai/dictatedText'
import { cardOfAdviser } from '@/core/leads/clientMarks'
import { areTwoPeople, leadDisplayName, nameTokens } from '@/core/leads/leadNames'
import { findLeadByPhone, leadsWithPhone } from '@/core/leads/leadsByPhone'
import { changedValues } from '@/core/merging/changedValues'
import { commonFirstNames } from '@/core/people/firstNames'
import { isGroupClient } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { findNamedClient, namesSaid } from '@/secretariat/namedPeople'
import { parseSecretariatDictation } from '@/secretariat/parseSecretariatDictation'
import { recognitionSummary } from '@/secretariat/requestVocabulary'

export const emptyContactForm = {
  fromName: '',
  fromPhone: '',
  topic: '',
  channel: 'Telefon',
  /** Empty for a general matter of the office. */
  bossUid: '',
  /** Of the client who was named in a dictation. */
  leadId: '',
  recognised: '',
}

export type ContactForm = typeof emptyContactForm

interface Known {
  bosses: readonly Delegation[]
  leads: readonly Lead[]
}

/**
 * Two advisers may each have a card of whoever called: then he is the client of the one for whom he asks. He may also ask for
 * that of his firm, and be a colleague's client himself.
 */
export function clientOf(form: ContactForm, leads: readonly Lead[]): Lead | null {
  const { bossUid, fromName, topic } = form
  const own = leads.filter(({ agentUid }) => bossUid && agentUid === bossUid)
  const his = callerAmong(own, form)
  if (his && !isSomebodyElse(his, fromName || namesSaid(topic, []).join(' '))) return his
  const caller = callerAmong(leads, form)
  const card = caller && cardOfAdviser(bossUid, caller.id, leads)
  return leads.find(({ id }) => id === card) ?? null
}

/** A call from his number under another name, such as his wife's, is not his. But anybody may call for a company. */
export function isSomebodyElse(client: Lead, fromName: string): boolean {
  const names = [leadDisplayName(client), client.contactPerson, client.managerName]
  return !isGroupClient(client) && names.every((name) => !name || areTwoPeople(name, fromName))
}

/**
 * Whoever was named counts before the owner of the number, and of several owners the one who gave his name. But a chairman
 * who calls about his club calls for it.
 */
function callerAmong(leads: readonly Lead[], { leadId, fromName, fromPhone, topic }: ContactForm): Lead | null {
  // A dictation may name him only in what it says of the matter.
  const said = fromName.trim() ? fromName : topic
  const hasOwnName = ({ name, ...lead }: Lead) =>
    isGroupClient(lead) && !nameTokens(name).some((word) => commonFirstNames.has(word))
  const clubs = leadsWithPhone(leads, fromPhone, 'phone').filter(hasOwnName)
  const meant = findNamedClient(
    topic,
    clubs.map(({ id, name, clientType }) => ({ id, name, clientType })),
  )
  const chosen = leadId || meant?.id
  return leads.find(({ id }) => id === chosen) ?? findLeadByPhone(leads, fromPhone, said)
}

/**
 * "Anuluj" leaves the form as it is. Whoever is dictated next, another client or under a name that is not that caller's,
 * has only what was typed since; null where he may be the same.
 */
export function formOfNext(form: ContactForm, givenUp: ContactForm, phrase: string, known: Known): ContactForm | null {
  const advisers = known.bosses.map(({ bossName, bossEmail }) => bossName || bossEmail)
  const namesIn = (text: string) => namesSaid(text, advisers).join(' ')
  const { leadId } = parseSecretariatDictation(phrase, known)
  const earlier = clientOf(givenUp, known.leads)
  const isOther =
    (leadId && earlier && leadId !== earlier.id) ||
    areTwoPeople(givenUp.fromName.trim() || namesIn(givenUp.topic), namesIn(phrase))
  return isOther ? { ...emptyContactForm, ...changedValues(givenUp, form) } : null
}

/** What was typed stays. Only the name and number of a client go when another one is named. */
export function withDictated(form: ContactForm, phrase: string, { bosses, leads }: Known): ContactForm {
  const said = parseSecretariatDictation(phrase, { bosses, leads })
  const named = leads.find(({ id }) => id === said.leadId)
  const earlier = clientOf(form, leads)
  const isOther = named && earlier && form.fromName === leadDisplayName(earlier)
  const { fromName, fromPhone } = isOther ? emptyContactForm : form
  return {
    ...form,
    bossUid: said.bossUid ?? form.bossUid,
    leadId: said.leadId ?? form.leadId,
    fromName: fromName || leadDisplayName(named),
    fromPhone: fromPhone || (named?.phone ?? ''),
    topic: mergeDictatedText(form.topic, said.content, '. '),
    recognised: recognitionSummary(said),
  }
}
