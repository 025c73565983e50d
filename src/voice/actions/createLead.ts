import { toLowerTrimmed } from '@/core/contact/emails'
import { initialEntryId, makeHistoryEntry } from '@/core/leads/leadHistory'
import { isNameHeard, nameTokens } from '@/core/leads/leadNames'
import { leadsCollection } from '@/core/database/paths'
import { allowsScope } from '@/core/people/delegationRules'
import {
  callerPhoneKey,
  cleanPhone,
  phoneDigits,
  phoneKeys,
  phoneNumbersIn,
  shortestPhone,
} from '@/core/contact/phoneNumbers'
import { type LeadFields, withLeadDefaults } from '@/core/records/lead'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import { isoDateInDays, nowIso } from '@/core/time/today'
import { voiceLeadSource } from '@/core/ai/voiceCommands'
import { tellsMore } from '../notes/noteText'
import { addUndoable, type Intent } from './batch'

const validDays = 90

/** Said with their names, or as long as a PESEL without its own: what a model may take for a phone. */
const otherNumbers =
  /pesel\D{0,9}(?:\d[ -]?){11}|(?:nip|krs)\D{0,9}(?:\d[ -]?){10}|regon\D{0,9}(?:\d[ -]?){9}|(?<![\d+])(?!48)\d{11}(?!\d)/giu

/**
 * A wrong figure would be dialled for good. Other figures that were said, as a PESEL or a day, are nothing like the
 * number; and whoever spells it in words is only known to the model.
 */
function phoneAsSaid(phone = '', utterance: string): string {
  const [given, whole] = [callerPhoneKey(phone), phoneDigits(phone)]
  const others = utterance.match(otherNumbers)?.map(phoneDigits) ?? []
  const words = utterance.replace(otherNumbers, ' ')
  const isOther = whole !== '' && others.some((other) => other.includes(whole) || other.endsWith(given))
  if (isOther && !phoneKeys(words).includes(given)) return ''
  const isLike = (key: string) => key.slice(0, 3) === given.slice(0, 3) || key.slice(-3) === given.slice(-3)
  const numbers = phoneNumbersIn(words).filter((number) => callerPhoneKey(number).length === shortestPhone)
  const said = given ? numbers.filter((number) => isLike(callerPhoneKey(number))) : []
  return said.length === 0 || said.some((number) => callerPhoneKey(number) === given) ? phone : said[0]
}

function withoutNumber(utterance: string, phone: string): string {
  const isPhone = (figures: string) => phoneKeys(figures).includes(callerPhoneKey(phone))
  return utterance.replace(/\+?\d(?:[\s().–-]*\d){8,}/g, (figures) => (isPhone(figures) ? ' ' : figures))
}

export const createLead: Intent = async (batch, payload, { __confirmed: isConfirmed }) => {
  const { clientName: name, product = '' } = payload
  if (!name) return { line: translate('quickCapture.createLeadMissingName') }
  // For the yes too, when the words are gone.
  const phone = (payload.phone = phoneAsSaid(payload.phone, batch.utterance))
  const isHeard = nameTokens(name).length === 0 || isNameHeard(name, batch.utterance)
  // A name, a number and a product may not be all that was said of him: one word more can be his company.
  const words = withoutNumber(batch.utterance, phone)
  const { heldElsewhere } = batch
  if (heldElsewhere !== null && tellsMore(words, name, `${product} ${heldElsewhere}`)) payload.content = batch.utterance
  if (!isHeard && !isConfirmed) return { question: translate('quickCapture.confirmCreateLead', { name }) }
  const { user, actingAs } = batch
  // As in the form: whom an assistant enters for her adviser is his client.
  const owner =
    actingAs && allowsScope(actingAs, 'clients')
      ? { uid: actingAs.bossUid, email: actingAs.bossEmail, name: actingAs.bossName }
      : user
  const headline = `DODANO GŁOSOWO (Zrzut myśli). Agent: ${owner.name || owner.email}.`
  const lead: LeadFields = {
    name,
    clientType: 'Osoba',
    phone: cleanPhone(phone),
    email: '',
    address: '',
    amount: '',
    needs: product,
    agentEmail: toLowerTrimmed(owner.email),
    agentUid: owner.uid,
    orgId: officeIdOf(user),
    source: voiceLeadSource,
    status: 'Nowy',
    createdAt: nowIso(),
    validUntil: isoDateInDays(validDays),
    isSystemHidden: false,
    deleted: false,
    documents: [],
    meetings: [],
    history: [
      { ...makeHistoryEntry('system', headline, user.email), id: initialEntryId },
      ...(payload.content ? [makeHistoryEntry('note', `🎙️ Notatka głosowa: ${payload.content}`, user.email)] : []),
    ],
  }
  const id = await addUndoable(batch, [leadsCollection], lead, name)
  batch.leads.push(withLeadDefaults({ ...lead, id }))
  return { isDone: true, line: `👤 ${translate('quickCapture.toastLeadCreated', { name })}`, leadId: id }
}
