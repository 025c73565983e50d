/*
 * Describes every field a stored lead can hold, built bottom-up from smaller records. Riders feed
 * policy terms, claims feed insured members, and both feed the policy record, which the lead uses
 * for its current policy, its offer and its policy list. Meetings reuse the shared appointment
 * fields, and the rates kept on a policy reuse the office's commission fields, so edits in those
 * modules reach leads too. The constants are evaluated in order as the module loads, so a piece
 * must stand above whatever uses it. Lists that may grow large pass their own limit from
 * longerLists.
 */
import type { Appointment } from '@/core/records/calendar'
import type {
  ApprovedAnalysis,
  HistoryEntry,
  Lead,
  LeadDocument,
  LeadMeeting,
  NeedsSummary,
  OsintReport,
} from '@/core/records/lead'
import type { StawkiProwizji } from '@/core/records/organization'
import type { FactData, LifeFact, LifeProfile, OpportunityDecision } from '@/core/records/lifeProfile'
import type {
  DodatekPolisy,
  MemberClaim,
  OwuOdczyt,
  OwuPolisy,
  Policy,
  PolicyDocument,
  PolicyMember,
} from '@/core/records/policy'
import { longerLists } from '@/core/limits/textLimits'
import { appointmentFields } from './appointmentFields'
import {
  all,
  anything,
  either,
  type FieldTypes,
  flag,
  flags,
  listOf,
  longTexts,
  mapOf,
  number,
  numbers,
  oneOf,
  optional,
  record,
  text,
  texts,
  time,
} from '../fieldTypes'
import { serverFields } from '../leads/leadFields'
import { commissionRates } from './officeFieldTypes'

/**
 * Used for the lead's amount and for a policy's premium, reminder days and commission values: 250
 * and '250' both fit, so arithmetic on them needs a conversion first.
 */
const textOrNumber = either(text, number)

/**
 * Applies only to the category inside a life fact's data. The policy key with the same name, and
 * the lead's policyCategories, take plain text, so extending this list does not affect them.
 */
const policyCategory = oneOf(
  'life',
  'health',
  'accident',
  'motor',
  'property',
  'travel',
  'liability',
  'business',
  'group',
  'transport',
  'agri',
  'investment',
  'other',
)

/**
 * A short claim note kept on an insured person, with its own three statuses. They differ from the
 * nine of the full claim record: 'wyplacona' here, 'wyplata' there. The amount is text, not a
 * number.
 */
const memberClaim = record<MemberClaim>({
  ...texts('id', 'date', 'type', 'amount'),
  ...optional({
    ...texts('numerSzkody', 'dataZgloszenia', 'zglosDo', 'towarzystwo', 'sprawaId'),
    ...longTexts('opis'),
    status: oneOf('zgloszona', 'wyplacona', 'odmowa'),
    zrodlo: oneOf('pomocnik'),
    oKliencie: flag,
  }),
})

/**
 * Every key is optional, so even an empty object fits. Code that reads a member cannot count on an
 * id or a name being there.
 */
const policyMember = record<PolicyMember>(
  optional({
    ...texts('id', 'name', 'relation', 'role', 'birthdate'),
    ...longTexts('notes'),
    isMain: flag,
    claims: listOf(memberClaim),
  }),
)

/**
 * Suma and stawka are numbers here, while the riders listed under a policy's owuOdczyt keep sum
 * and dailyRate as text. Copying from one to the other therefore needs a conversion.
 */
const rider = record<DodatekPolisy>({
  ...texts('id', 'nazwa', 'produktId', 'kod'),
  zDokumentu: flag,
  ...optional({
    ...numbers('suma', 'stawka'),
    zrodlo: oneOf('biblioteka', 'owu', 'ogolny', 'zapisany'),
  }),
})

/**
 * The terms may lack any key, but once wersja is present its id, kod, dataOd and url are all
 * expected. NonNullable is needed because the type of an optional key includes undefined.
 */
const terms = record<OwuPolisy>(
  optional({
    ...texts('produktId', 'produktNazwa', 'wybrano', 'zatwierdzono', 'odczytZastosowany'),
    wersja: record<NonNullable<OwuPolisy['wersja']>>({ ...texts('id', 'kod', 'dataOd'), ...longTexts('url') }),
    dodatki: listOf(rider),
    zrodlo: oneOf('reczny', 'dokument'),
  }),
)

/**
 * Members may be full records or plain strings, so readers must handle both. RatesAtSale wraps the
 * office's commission fields in optional, so a sale may hold just some of them, and there
 * commissionPercent is text only, unlike the policy's own key of that name. The documents limit is
 * the same value the lead's own documents use, so changing it moves both.
 */
const policy = record<Policy>(
  optional({
    ...texts('id', 'insurer', 'product', 'number', 'policyCategory', 'sumInsured', 'startDate', 'endDate'),
    ...longTexts('scope'),
    ...texts('lastReview', 'owuProductId'),
    ...longTexts('notes', 'followUp'),
    ...texts('vehicleModel', 'vehiclePlate', 'vehicleVin', 'vehicleYear', 'propertyAddress', 'propertyKind'),
    ...texts('propertyArea', 'travelDestination', 'travelPersons', 'businessLocation'),
    ...texts('idZPanelu', 'soldAt', 'soldBy', 'enteredOn', 'saleEnteredAt', 'activeSince'),
    ...longTexts('businessActivity', 'subjectDescription'),
    ...all(textOrNumber, 'premium', 'anniversaryReminderDays', 'birthdayReminderDays'),
    ...all(textOrNumber, 'commissionPercent', 'commissionBonus'),
    ratesAtSale: record<Partial<StawkiProwizji>>(optional(commissionRates)),
    ...flags('isCompleted', 'zPaneluKlienta', 'soldToPerson', 'renewsNothing', 'isPricedByHead'),
    paymentFrequency: oneOf('monthly', 'quarterly', 'semi_annual', 'annual', 'yearly'),
    paymentMethod: oneOf('manual', 'direct_debit', 'standing_order', 'card', 'company_transfer'),
    policyStatus: oneOf('active', 'processing', 'followup', 'unpaid', 'resignation', 'upsell'),
    commissionType: oneOf('upfront', 'inkaso'),
    members: listOf(either(policyMember, text), longerLists.policyMembers),
    documents: listOf(
      record<PolicyDocument>({ ...texts('id', 'name', 'type', 'uploadedAt'), ...longTexts('url') }),
      longerLists.clientDocuments,
    ),
    owu: terms,
    owuOdczyt: record<OwuOdczyt>({
      ...texts('kiedy', 'produkt'),
      dodatki: listOf(record<OwuOdczyt['dodatki'][number]>(texts('name', 'sum', 'dailyRate'))),
    }),
  }),
)

/**
 * Serves both the history list and lastHistoryEntry, so the two always share one shape. A new kind
 * of entry has to be added to the type list here; what is a separate list that can hold several
 * values at once.
 */
const historyEntry = record<HistoryEntry>({
  ...texts('id', 'date'),
  ...longTexts('content'),
  type: oneOf(
    'system',
    'status',
    'note',
    'call',
    'call_note',
    'meeting',
    'email',
    'sms',
    'sold',
    'support',
    'anniversary_review',
    'anniversary_auto_log',
    'critical',
  ),
  ...optional({
    ...texts('user', 'orgId', 'deletedBy', 'dateDeleted', 'dateEdited'),
    ...longTexts('original'),
    ...flags('deleted', 'hiddenFromImportant'),
    what: listOf(oneOf('sold', 'mail', 'sms', 'met', 'failed', 'noAnswer', 'auto')),
  }),
})

/**
 * Wraps the shared fields as a record of their own for nextMeeting and overdueMeeting, where no id
 * is expected.
 */
const appointment = record<Appointment>(appointmentFields)

/**
 * Only id is required. Spreading the appointment fields carries over their length limits on topic,
 * notes, reminderNote2 and outcome.
 */
const meeting = record<LeadMeeting>({
  id: text,
  ...appointmentFields,
  ...optional({ ...texts('meetingId', 'leadName', 'editedAt', 'source', 'oppKey', 'noteId'), deleted: flag }),
})

/**
 * A fact needs id, label, type and group, while its data may be partial: a 'child' in 'family'
 * with just birthYear 2015 fits. Type and group are checked separately, so nothing here enforces
 * that they match. 'hobby' and 'savings' appear in both lists, so a rename has to consider each.
 */
const lifeProfile = record<LifeProfile>(
  optional({
    facts: listOf(
      record<LifeFact>({
        ...texts('id', 'label'),
        type: oneOf(
          'child',
          'spouse',
          'wedding',
          'house',
          'flat',
          'mortgage',
          'car',
          'farm',
          'company',
          'employees',
          'no_group',
          'purchase_plan',
          'build',
          'renewal',
          'later',
          'trip',
          'hobby',
          'savings',
        ),
        group: oneOf('family', 'assets', 'work', 'plans', 'travel', 'savings', 'hobby'),
        ...optional({
          data: record<FactData>(
            optional({
              ...texts('name', 'relation', 'when', 'area'),
              ...numbers('birthYear', 'count'),
              category: policyCategory,
            }),
          ),
          source: oneOf('note', 'apk', 'manual'),
          sourceDate: text,
          dismissed: flag,
        }),
      }),
    ),
    opportunities: listOf(
      record<OpportunityDecision>({
        ...texts('ruleId', 'factId', 'decidedAt'),
        cycle: number,
        status: oneOf('done', 'snoozed', 'never'),
        ...optional(texts('snoozeUntil')),
      }),
    ),
    reminded: mapOf(text),
    updatedAt: text,
  }),
)

/**
 * Holds the same five base keys as a policy's document, plus an optional user and udostepnione,
 * which policy documents do not list.
 */
const leadDocument = record<LeadDocument>({
  ...texts('id', 'name', 'type', 'uploadedAt'),
  ...longTexts('url'),
  ...optional({ user: text, udostepnione: flag }),
})

/**
 * The score may be absent, but engine is expected and has a single accepted value, 'agent'.
 */
const osintReport = record<OsintReport>({
  ...texts('date', 'author', 'reliability'),
  ...longTexts('content'),
  ...optional(numbers('score')),
  engine: oneOf('agent'),
})

/**
 * Left as a plain map of fields rather than a record so it can be both spread into the current
 * summary and wrapped for each earlier one.
 */
const approvedAnalysis = optional({
  ...texts('dataRozmowy', 'zatwierdzono', 'wyslano'),
  wersja: number,
  mozeWyslano: flag,
})
/**
 * Entries in poprzednie use the smaller approved shape, not this one, so an earlier analysis has
 * no poprzednie or drukTU of its own and the nesting stops at one level.
 */
const needsSummary = record<NeedsSummary>(
  optional({
    ...approvedAnalysis,
    poprzednie: listOf(record<ApprovedAnalysis>(approvedAnalysis)),
    drukTU: record<NonNullable<NeedsSummary['drukTU']>>(texts('data', 'kiedy', 'przez')),
  }),
)

/**
 * The id is left out of the type, so it has no entry here. Order matters at the end: the server
 * fields are spread last, and with object spread a later key replaces an earlier one, so any name
 * in serverFields that also appears above ends up as anything. Moving that line up would bring the
 * stricter type back. CreatedAt and dateAdded accept text or a time value, while updatedAt is text
 * only.
 */
export const leadFieldTypes: FieldTypes<Omit<Lead, 'id'>> = optional({
  ...texts('name', 'fullName', 'companyName', 'company', 'contactPerson', 'managerName', 'managerPhone'),
  ...texts('managerEmail', 'nip', 'clientIdentity', 'phone', 'email', 'address', 'city', 'postalCode', 'region'),
  ...texts('voivodeship', 'profession', 'job', 'birthdate'),
  clientType: oneOf('Osoba', 'Instytucja'),

  ...texts('startDate', 'policyStartDate'),
  ...longTexts('needs', 'policyType', 'message', 'stickyNote', 'stickyOver', 'notInterestedReason'),
  ...flags('partnerReady', 'followUpLater'),
  amount: textOrNumber,
  premiumType: oneOf('miesięczna', 'kwartalna', 'półroczna', 'roczna'),
  leadScore: number,
  ...all(policy, 'activePolicy', 'offer'),
  policies: listOf(policy, longerLists.clientPolicies),

  ...texts('agentEmail', 'agentOver', 'agentUid', 'orgId', 'supporterEmail', 'lastActionBy', 'createdBy'),
  ...flags('isSupportActive', 'supportFinishedUnread', 'revealedToManager'),
  secretariatMode: oneOf('private', 'shared'),

  ...texts(
    'status',
    'statusOver',
    'source',
    'validUntil',
    'updatedAt',
    'lastEdit',
    'soldAt',
    'archivedAt',
    'systemHiddenAt',
  ),
  ...all(either(text, time), 'createdAt', 'dateAdded'),
  ...flags('isStatusChosen', 'deleted', 'isSystemHidden', 'isDemo', 'isPinned', 'duplicateMuted'),
  labelIds: listOf(text),

  ...texts('firstName', 'lastName', 'location', 'category'),
  ...texts('preferredContactTime'),
  ...longTexts('marketNote', 'verifiedDesc', 'preferredMeeting'),
  ...texts('complaintDate', 'complaintAt'),
  ...longTexts('complaintReason', 'complaintNote'),

  zgodaKontakt: record<NonNullable<Lead['zgodaKontakt']>>({
    zgoda: flag,
    ...texts('data', 'kto'),
    ...longTexts('tresc'),
  }),

  analizaPotrzeb: needsSummary,
  analizaSzkic: mapOf(anything),
  lifeProfile,
  ...texts('aiSummaryDate', 'osintReliability'),
  ...longTexts('aiSummary'),
  isAiJSON: flag,
  osintReport,
  osintScore: number,
  osintEvidence: anything,

  history: listOf(historyEntry, longerLists.clientHistory),
  meetings: listOf(meeting, longerLists.clientMeetings),
  afterCall: anything,
  documents: listOf(leadDocument, longerLists.clientDocuments),

  lastHistoryEntry: historyEntry,
  ...all(appointment, 'nextMeeting', 'overdueMeeting'),
  policyCategories: listOf(text),
  ...flags('hasRecentAnniversaryReview', 'isMaskedByRodo', '_fromIndex'),

  // No client may write these.
  ...all(anything, ...serverFields),
})
