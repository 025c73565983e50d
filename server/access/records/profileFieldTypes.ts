import type { BlokadaKalendarza } from '@/core/time/calendarBlocks'
import type {
  AgentDeclaration,
  ExternalContact,
  FinancialPreferences,
  LeadLabel,
  PortfolioPreferences,
  ProfilIdd,
  RemoteCallSignal,
  RemoteSmsSignal,
  RowPreferences,
  UserProfile,
} from '@/core/records/user'
import {
  all,
  type FieldTypes,
  flag,
  flags,
  listOf,
  longTexts,
  mapOf,
  number,
  oneOf,
  optional,
  record,
  text,
  texts,
} from '../fieldTypes'
import { clientOffer, commissionRates, needsWatch } from './officeFieldTypes'

const contact = record<ExternalContact>({
  ...texts('uid', 'email', 'name', 'addedAt'),
  accessLevel: oneOf('chat', 'support', 'full'),
})

const calendarBlock = record<BlokadaKalendarza>({
  ...texts('id', 'od', 'do', 'dataOd', 'dataDo', 'etykieta'),
  dni: listOf(number),
  ...optional({ aktywna: flag }),
})

const rowPreferences = record<RowPreferences>(
  optional({
    ...flags('showSource', 'showStatusBadge', 'showNextMeeting', 'showIdentity', 'showLastNote', 'showPhone'),
    ...flags('showPreferredTime', 'showRiskAlerts', 'priorityMode'),
    soldCategories: listOf(text),
  }),
)

const declaration = {
  status: oneOf('wylaczny', 'multiagencja', 'broker', ''),
  ...texts('imieNazwisko', 'numerRpu'),
  ...longTexts('towarzystwa'),
}

const phoneSignal = {
  number: text,
  timestamp: number,
  status: oneOf('pending', 'received'),
  ...optional({ leadId: text }),
}

export const profileFieldTypes: FieldTypes<UserProfile> = {
  ...texts('name', 'email', 'orgId'),
  role: oneOf('Administrator Systemu', 'Manager Zespołu', 'Administrator Biura', 'Doradca'),
  ...optional({
    ...texts('strukturaId', 'createdAt', 'addedBy', 'status', 'sesjeUniewaznioneAt', 'activatedAt', 'supportPin'),
    ...texts('displayName', 'phone', 'companyName', 'nip', 'color', 'theme', 'language', 'smsActivationCode'),
    ...texts('avatarUrl'),
    ...flags('isStatic', 'isBlocked', 'isLegacyVerified', 'isLanguageChosen'),
    blockedAt: text,
    marketBalance: number,

    labels: listOf(record<LeadLabel>(texts('id', 'name', 'color'))),
    rowPreferences,
    portfolioPreferences: record<PortfolioPreferences>(optional(flags('showStatus', 'showSource', 'showNotes'))),
    financialPreferences: record<FinancialPreferences>(optional({ ...commissionRates, portfolioServiceFee: text })),
    kalendarzBlokady: listOf(calendarBlock),
    idd: record<ProfilIdd>(
      optional({
        ...declaration,
        towarzystwaLista: listOf(text),
        colleagues: mapOf(record<AgentDeclaration>(optional(declaration))),
      }),
    ),
    apk: needsWatch,
    ofertaKlienta: clientOffer,

    externalContacts: listOf(contact),
    contactUids: listOf(text),
    ...all(mapOf(text), 'aliases', 'aliasMap', 'czatPrzeczytaneDo'),

    ...texts('fcmToken', 'nativePushToken', 'lastDevice', 'lastMobileActive'),
    remoteCallSignal: record<RemoteCallSignal>({ ...phoneSignal, name: text }),
    remoteSmsSignal: record<RemoteSmsSignal>({ ...phoneSignal, text }),
    ...flags('notificationsEnabled', 'demoSeeded', 'hologramGuideOptOut', 'testerProgram', 'testerFeedbackSubmitted'),
    testerProgramJoinedAt: text,

    ...texts('smsSenderName', 'smsUnpaidSince', 'smsNowhereSince', 'googleReviewUrl'),
    ...longTexts('smsTemplateOpinia'),
    ...all(mapOf(text), 'smsTexts', 'smsTones', 'smsSince'),
    ...flags('autoWelcome', 'autoNoContact', 'autoMeetingReminder', 'autoBirthday', 'autoPolicyRenewal'),
  }),
}
