// Who may change which fields of a lead.
import type { ListingField } from '@/core/records/lead'
import type { LeadRole } from './leadRoles'

const inCharge: readonly LeadRole[] = ['owner', 'manager']
const advisers: readonly LeadRole[] = [...inCharge, 'supporter']
const caretakers: readonly LeadRole[] = [...advisers, 'clients']

export const ownerFields = ['agentEmail', 'agentUid']
export const loanFields = ['isSupportActive', 'supporterEmail', 'supportFinishedUnread']
export const moneyFields = ['amount', 'premiumType', 'soldAt', 'activePolicy', 'policies']

/** Only a listing on the exchange changes these, and that goes through the server. */
export const listingFields = [
  'originalOwnerId',
  'originalOwnerName',
  'marketType',
  'price',
  'settlementType',
  'splitPercent',
] as const satisfies ListingField[]

export const serverFields = [
  ...listingFields,
  'lat',
  'lng',
  'geocodeStatus',
  'lastContactAt',
  'soldBy',
  'createdFor',
  'statusSetAt',
  'cameFrom',
  'prosbaOpinia',
  'infoRodo',
  'potwierdzenieEmail',
  'polecenieId',
  'polecajacyId',
  'preferencjaDokumentow',
  'leftMailingsAt',
  'mistypedEmail',
  'purchasedAt',
  'adminComplaintDecision',
  'beforeListing',
  'marketListing',
  'statusBeforeComplaint',
  'alertNote',
  'gdprAnonymized',
  'gdprAnonymizedAt',
  'gdprAnonymizedBy',
  'undoableUntil',
  'undoableBy',
  'szkodySkrot',
  'hasDeadlines',
  'panelKlienta',
] as const

/** `isDemo` lets a lead be deleted for good, and `createdBy` lets somebody name him later on, so nobody may add them. */
const fixedAtCreation = ['orgId', 'isDemo', 'createdBy']

const writersByFields: [fields: readonly string[], writers: readonly LeadRole[]][] = [
  [[...serverFields, ...fixedAtCreation], []],
  [['revealedToManager', 'secretariatMode'], ['owner']],
  [[...ownerFields, ...loanFields, 'deleted', 'archivedAt', 'isSystemHidden', 'systemHiddenAt'], inCharge],
  [moneyFields, [...advisers, 'finance']],
  [
    ['meetings', 'afterCall'],
    [...caretakers, 'calendar'],
  ],
  [
    ['history', 'stickyNote', 'stickyOver', 'documents'],
    [...caretakers, 'notes'],
  ],
]

const writersOf = new Map(writersByFields.flatMap(([fields, writers]) => fields.map((name) => [name, writers])))

export function mayChangeField(roles: readonly LeadRole[], name: string): boolean {
  return (writersOf.get(name) ?? caretakers).some((role) => roles.includes(role))
}
