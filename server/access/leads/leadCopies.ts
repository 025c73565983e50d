// The shortened leads that directors and sellers get. They list what stays, so a new field is hidden until it is named.
import { allOf, anyOf, not, type Data } from '@/core/database/documents'
import { toHistoryArray, whatOf } from '@/core/leads/leadHistory'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { czyOchronaDanych, nazwaKlientaZOchrona } from '@/core/leads/maskLead'
import type { HistoryEntry, LeadFields, LeadSummaries } from '@/core/records/lead'
import type { Actor } from '../actor'
import { field, inDirectedOffices } from '../conditions'
import { onlyFields, recordsIn } from '../fields'
import type { ShortCopy } from '../rulesFor'
import { leadsSold, leadsWorkedOn } from './leadRoles'

type LeadRecord = LeadFields & LeadSummaries

const words = (text: string) => text.trim().split(/\s+/)

const lifecycleFields = words(`
  orgId agentUid status deleted isSystemHidden originalOwnerId createdAt dateAdded updatedAt soldAt purchasedAt
`)
const sellerFields = [
  ...lifecycleFields,
  ...words(`
    name phone originalOwnerName marketType price settlementType splitPercent marketNote verifiedDesc
    complaintReason complaintDate complaintAt adminComplaintDecision
  `),
]
const directorFields = [
  ...lifecycleFields,
  ...words(`
    agentEmail supporterEmail isSupportActive secretariatMode clientType companyName source needs policyType amount
    premiumType leadScore notInterestedReason validUntil lastContactAt archivedAt isDemo startDate policyStartDate
    policyCategories hasRecentAnniversaryReview analizaPotrzeb polecenieId polecajacyId
  `),
]
const meetingFields = words('id date time endTime topic user completed resolvedAt deleted')
const policyFields = words(`
  id insurer product policyCategory policyStatus premium paymentFrequency startDate endDate commissionType
  commissionPercent commissionBonus soldAt soldBy zPaneluKlienta
`)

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
  const copy = onlyFields(lead, directorFields)
  copy.name = typeof name === 'string' ? nazwaKlientaZOchrona({ name }) : ''
  if (lead.history) copy.history = recordsIn(toHistoryArray(lead.history)).map(bareEntry)
  if (lead.lastHistoryEntry) copy.lastHistoryEntry = bareEntry(lead.lastHistoryEntry)

  for (const [one, kept] of [
    ['nextMeeting', meetingFields],
    ['overdueMeeting', meetingFields],
    ['activePolicy', policyFields],
  ] as const) {
    if (lead[one]) copy[one] = onlyFields(lead[one], kept)
  }
  for (const [list, kept] of [
    ['meetings', meetingFields],
    ['policies', policyFields],
  ] as const) {
    if (lead[list]) copy[list] = recordsIn<object>(lead[list]).map((item) => onlyFields(item, kept))
  }
  return copy
}

function bareEntry(entry: HistoryEntry): Data {
  return { ...onlyFields(entry, ['id', 'date', 'type', 'deleted']), what: whatOf(entry), content: '' }
}
