import { leadPermissions, type LeadWriter, mayEditLead } from '@/core/leads/leadPermissions'
import { leadPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import { writeEach } from '../writeEach'

/** The forms of advertising campaigns deliver a number as "p:+48…". */
const formPrefix = /^p:\s*/i

/** The list shows a repair only a moment later, and a refused one would be refused again. */
const attempted = new Set<string>()

/** `leads` must be the unmasked ones. */
export async function repairLeadPhones(writer: LeadWriter, leads: readonly Lead[]): Promise<void> {
  const broken = leads.filter(
    (lead) =>
      formPrefix.test(lead.phone ?? '') &&
      !attempted.has(lead.id) &&
      mayEditLead(writer, lead) &&
      leadPermissions(writer, lead).card,
  )
  for (const { id } of broken) attempted.add(id)
  await writeEach(broken, (batch, { id, phone = '' }) =>
    batch.update(leadPath(id), { phone: phone.replace(formPrefix, '') }),
  )
}
