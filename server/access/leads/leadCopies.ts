// The shortened leads that directors and sellers get. They list what stays, so a new field is hidden until it is named.
import { allOf, anyOf, not, type Data } from '@/core/database/documents'
import { toHistoryArray, whatOf } from '@/core/leads/leadHistory'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { czyOchronaDanych, nazwaKlientaZOchrona, shownOfHiddenLead } from '@/core/leads/maskLead'
import type { HistoryEntry, LeadFields, LeadSummaries } from '@/core/records/lead'
import type { Actor } from '../actor'
import { field, inDirectedOffices } from '../conditions'
import { onlyFields, recordsIn } from '../fields'
import type { ShortCopy } from '../rulesFor'
import { leadsSold, leadsWorkedOn } from './leadRoles'

type LeadRecord = LeadFields & LeadSummaries

const sellerFields = `
  orgId agentUid status deleted isSystemHidden originalOwnerId createdAt dateAdded updatedAt soldAt purchasedAt
  name phone originalOwnerName marketType price settlementType splitPercent marketNote verifiedDesc
`
  .trim()
  .split(/\s+/)

export function shortLeads(me: Actor): ShortCopy<LeadRecord> {
  const openOffices = me.directedOrganizations.filter((office) => !czyOchronaDanych(office)).map(({ id }) => id)
  const openToDirector = anyOf(field('orgId').in(openOffices), field('status').is(statusSprzedana))
  const inStructure = inDirectedOffices(me)
  return {
    rows: allOf(
      not(leadsWorkedOn(me)),
      anyOf(allOf(inStructure, not(openToDirector)), allOf(leadsSold(me), not(inStructure))),
    ),
    hiddenKeys: ['refusesContact', ...(me.directedOffices.length > 0 ? ['phoneKey'] : [])],
    copy: (lead) => (me.directs(lead.orgId) ? directorsCopy(lead) : onlyFields(lead, sellerFields)),
  }
}

function directorsCopy(lead: LeadRecord): Data {
  const name = lead.name || lead.fullName
  const copy = shownOfHiddenLead(lead)
  copy.name = typeof name === 'string' ? nazwaKlientaZOchrona({ name }) : ''
  if (lead.companyName) copy.companyName = lead.companyName
  if (lead.history) copy.history = recordsIn(toHistoryArray(lead.history)).map(bareEntry)
  if (lead.lastHistoryEntry) copy.lastHistoryEntry = bareEntry(lead.lastHistoryEntry)
  return copy
}

function bareEntry(entry: HistoryEntry): Data {
  return { ...onlyFields(entry, ['id', 'date', 'type', 'deleted']), what: whatOf(entry), content: '' }
}
