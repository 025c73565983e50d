import { z } from 'zod'
import type { Stored, Writer } from '@/core/database/documents'
import { hasExchangeId } from '@/core/leads/marketLeads'
import { leadPath, officeInboundCollection, userPath } from '@/core/database/paths'
import { officeIdOf } from '@/core/people/roles'
import type { Lead, LeadIndexRecord } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import { ownsOrManagesLead } from '../../access/leadRights'
import { addAuditEntry, writeAuditEntry } from '../../addAuditEntry'
import { type MarketPurchase, purchasePath } from '../../exchange/marketRecords'
import { eraseSellersPart, idWithSeller, noteForgottenByBuyer, officeOfSale } from '../../exchange/sellersPart'
import { managerOf } from '../../incoming/managerOf'
import { forgottenClientAction, noteErased, noteForgottenClient } from '../../lifecycle/erasedOnRequest'
import { eraseClient } from '../../lifecycle/eraseRecords'
import { say, sayTo } from '../../say'
import { tellPerson } from '../../tellPerson'
import { leadFor } from '../frame/leadFor'
import { Refusal } from '../frame/Refusal'
import { type Call, serverFunction } from '../frame/serverFunction'
import { recordsAtContact } from './gdprOtherRecords/recordsAtContact'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.union([
    // `others`: those that `gdprOtherRecords` has named, and that are about the same person.
    z.object({ leadId: z.string().min(1), others: z.array(z.string()).max(1000).optional() }),
    z.object({ saleId: z.string().min(1) }),
  ]),
  async handle(call) {
    const { body } = call
    if ('saleId' in body) return forgetSold(call, body.saleId)
    const lead = await leadFor({ ...call, body }, ownsOrManagesLead)
    const found = await recordsAtContact(call, lead)
    if (body.others?.length) await forgetOthers(call, found, body.others)
    const tell = await managerToTell(call, lead, found.ofColleagues)
    // Last, since the others are found by it: after a failure on the way it can be asked for again.
    await forget(call, lead, tell)
  },
})

/** Only he may look at a colleague's card, and whoever asked to be forgotten believes that he is. */
async function managerToTell(
  { caller, documents, settings }: Call<'signed-in', unknown>,
  { orgId }: Lead,
  cards: readonly Stored<LeadIndexRecord>[],
): Promise<(writer: Writer) => void> {
  // Nothing leads to a card that is deleted for good but the journal, and nobody writes to him.
  const waiting = cards.filter(({ isSystemHidden }) => !isSystemHidden)
  const manager = waiting.length > 0 ? await managerOf(documents, orgId, warsawToday()) : null
  return (writer) => {
    for (const { id } of manager ? waiting : []) {
      const link = `${settings.PUBLIC_URL}/?pushType=NEW_LEAD&leadId=${encodeURIComponent(id)}`
      tellPerson(writer, manager!.email, sayTo(manager)('server.forgottenElsewhere', { who: caller.email, link }), id)
    }
  }
}

async function forgetOthers(
  call: Call<'signed-in', unknown>,
  { cards, calls }: Awaited<ReturnType<typeof recordsAtContact>>,
  chosen: readonly string[],
): Promise<void> {
  for (const card of cards) if (chosen.includes(card.id)) await forget(call, card)
  await call.documents.batch((batch) => {
    for (const { id } of calls) {
      if (!chosen.includes(id)) continue
      batch.delete([officeInboundCollection, id])
      noteErased(batch, [officeInboundCollection, id])
    }
  })
}

async function forget(call: Call<'signed-in', unknown>, lead: Lead, tell?: (writer: Writer) => void): Promise<void> {
  await eraseClient(call, lead)
  // Whoever has bought back a client whom he had sold kept something of the first time.
  if (hasExchangeId(lead.id)) await eraseClient(call, { id: idWithSeller(lead.id, lead.agentUid) })
  await noteForgottenByBuyer(call, lead.id, lead.purchasedAt)
  await call.documents.batch((batch) => {
    batch.delete(leadPath(lead.id))
    tell?.(batch)
    noteForgottenClient(batch, lead.id)
    writeAuditEntry(batch, call.caller, {
      type: 'critical',
      action: forgottenClientAction,
      details: `Usunięto dane klienta na jego żądanie (ID: ${lead.id}).`,
      orgId: officeIdOf(lead),
    })
  })
}

/** The seller of a client, or his manager, erases what stayed with them, whatever has become of the buyer's card. */
async function forgetSold(call: Call<'signed-in', unknown>, saleId: string): Promise<void> {
  const { caller, documents } = call
  const sale = await documents.find<MarketPurchase>(purchasePath(saleId))
  if (!sale?.sellerUid) throw new Refusal(400, say('server.unknownRecord'))
  const seller = await documents.find<UserProfile>(userPath(sale.sellerUid))
  const orgId = officeOfSale(sale, seller)
  if (sale.sellerUid !== caller.uid && !caller.manages(orgId)) throw new Refusal(403, say('server.noRight'))
  await eraseSellersPart(call, sale)
  await addAuditEntry(documents, caller, {
    type: 'critical',
    action: forgottenClientAction,
    details: `Usunięto dane sprzedanego klienta na jego żądanie (zakup ${saleId}).`,
    orgId,
  })
}
