// Where records lie. Paths are lists of segments, because ids may hold dots, "/" and "+".
import type { Path } from './documents'
import { appId } from '../settings'

// At the top level: `[leadsCollection]` is the collection, `[leadsCollection, id]` a record.
export const leadsCollection = 'klienci'
export const leadIndexCollection = 'klienci_index'
export const recentHistoriesCollection = 'recent_histories'
export const formerSalesCollection = 'former_sales'
export const leadLoansCollection = 'leadLoans'
export const consentsCollection = 'consents'
export const callEventsCollection = 'call_events'
export const goalsCollection = 'cele_sprzedazy'
export const occupancyCollection = 'zajetosc_zespolu'
export const auditLogsCollection = 'audit_logs'
export const loginHistoryCollection = 'login_history'
export const privateUsersCollection = 'users_prywatne'
export const supportAccessCollection = 'support_access'
export const supportAccessLogCollection = 'support_access_log'
export const delegationsCollection = 'delegations'
export const delegationMirrorsCollection = 'delegations_by_email'
export const organizationsCollection = 'organizations'
export const structuresCollection = 'struktury'
export const agentRequestsCollection = 'wnioski_agentow'
export const directorViewsCollection = 'wglad_dyrektora'
export const officeLogosCollection = 'logo_biura'
export const recruitmentLogosCollection = 'rekrutacja_logo'
export const candidatesCollection = 'kandydaci'
export const jobOffersCollection = 'rekrutacja_strony'
export const recruitmentTemplatesCollection = 'recruitment_templates'
export const mailQueueCollection = 'mail_queue'
export const unsubscribedEmailsCollection = 'unsubscribed_emails'
export const reviewLinksCollection = 'review_links'
export const needsAnalysesCollection = 'analizy_potrzeb'
export const clientAnswersCollection = 'client_answers'
export const claimsCollection = 'szkody'
export const referrersCollection = 'polecajacy'
export const referralsCollection = 'polecenia'
export const referrerTemplatesCollection = 'umowy_polecajacych'
export const referrerAgreementsCollection = 'referrer_agreements'
export const panelAccessCollection = 'panel_access'
export const panelRequestsCollection = 'panel_requests'
export const panelPoliciesCollection = 'panel_policies'
export const hardDeadlinesCollection = 'hard_deadlines'
export const secretariatRequestsCollection = 'secretariat_requests'
export const officeTasksCollection = 'office_tasks'
export const officeDocumentsCollection = 'office_documents'
export const officeKnowledgeCollection = 'office_knowledge'
export const officeRecurringCollection = 'office_recurring'
export const officeInboundCollection = 'office_inbound'
export const officePollsCollection = 'office_polls'
export const officeGoalsCollection = 'office_goals'
export const absencesCollection = 'absences'
export const marketPurchasesCollection = 'market_purchases'
export const marketComplaintsCollection = 'quarantine'
export const agentLicencesCollection = 'uprawnienia_agentow'
export const oneToOneTalksCollection = 'rozmowy_1na1'
export const weeklySummariesCollection = 'podsumowania_tygodnia'
export const managerNotesCollection = 'notatki_menadzera'
export const praiseCollection = 'pochwaly'

// Under the app's data path: `dataPath(usersCollection)` is the collection, `dataPath(usersCollection, id)` a record.
export const usersCollection = 'users'
export const messagesCollection = 'messages'
export const typingStatusCollection = 'typing_status'
export const presenceCollection = 'presence'
export const globalCalendarCollection = 'kalendarz_ogolny'
export const personalNotesCollection = 'personal_notes'
export const invitationsCollection = 'invitations'
export const calendarAlarmsCollection = 'calendar_alarms'
export const voiceTasksCollection = 'tasks'
export const guideProgressCollection = 'guide_progress'
export const testerFeedbackCollection = 'tester_feedback'
export const announcementsCollection = 'system_announcements'
export const devBoardsCollection = 'dev_boards'
export const termsProductsCollection = 'owu_products'
export const termsIndexCollection = 'owu_index'
export const legalActsCollection = 'legal_acts'
export const legalIndexCollection = 'legal_index'

export function dataPath(...segments: string[]): Path {
  return ['artifacts', appId, 'public', 'data', ...segments]
}

export function systemConfigPath(): Path {
  return ['artifacts', appId, 'public', 'system_config']
}

/** The board of whoever works without an office. An office's has its id. */
export function soloBoardId(uid: string): string {
  return `solo_${uid}`
}

/** The board of the super administrators. */
export function ownersBoardPath(): Path {
  return ['artifacts', appId, 'public', 'dev_board_data']
}

export function userPath(uid: string): Path {
  return dataPath(usersCollection, uid)
}

export function presencePath(email: string): Path {
  return dataPath(presenceCollection, email)
}

/** A person's saved whiteboards; with an id, one of them. */
export function diagramSavesPath(uid: string, ...id: string[]): Path {
  return ['users', uid, 'diagramSaves', ...id]
}

export function drawioSavesPath(uid: string, ...id: string[]): Path {
  return ['users', uid, 'drawioSaves', ...id]
}

export function leadPath(leadId: string): Path {
  return [leadsCollection, leadId]
}

export function organizationPath(orgId: string): Path {
  return [organizationsCollection, orgId]
}

export function claimPath(caseId: string): Path {
  return [claimsCollection, caseId]
}

/** A claim's log, its documents, or what it tells of the client's health. */
export function claimPartPath(caseId: string, part: 'zdarzenia' | 'dokumenty' | 'medyczne', ...id: string[]): Path {
  return [claimsCollection, caseId, part, ...id]
}

export const claimDeadlinePrefix = 'szk_'

/** The mirror of a claim's deadline among the hard deadlines. */
export function claimDeadlineId(caseId: string, kind: string): string {
  return `${claimDeadlinePrefix}${caseId}_${kind}`
}

/** Also what lies under it: `termsProductPath(id, 'wersje', 'v1')`. */
export function termsProductPath(productId: string, ...below: string[]): Path {
  return dataPath(termsProductsCollection, productId, ...below)
}

export function termsCataloguePath(): Path {
  return termsProductPath('_katalog')
}

/** The collection of changes that the monitoring found. */
export function termsChangesPath(...id: string[]): Path {
  return termsProductPath('_zmiany', 'lista', ...id)
}

/** The collection of the chunks that hold a word. Its documents' ids are the chunks'. */
export function termsPostingsPath(productId: string, token: string): Path {
  return dataPath(termsIndexCollection, productId, 'tokens', token, 'postings')
}

export function legalActPath(actId: string, ...below: string[]): Path {
  return dataPath(legalActsCollection, actId, ...below)
}

/** The collection of the articles that hold a word. */
export function legalPostingsPath(actId: string, token: string): Path {
  return dataPath(legalIndexCollection, actId, 'tokens', token, 'postings')
}

/** The talks that a person saved in the trainer. */
export function trainerSessionsPath(uid: string, ...id: string[]): Path {
  return ['users', uid, 'trenerSessions', ...id]
}

/** The hint that his prompter shows. */
export function prompterHintPath(uid: string): Path {
  return ['users', uid, 'suflerLive', 'current']
}

export function delegationDocId(bossUid: string, assistantUid: string): string {
  return `${bossUid}_${assistantUid}`
}

export function delegationMirrorDocId(bossEmail: string, assistantUid: string): string {
  return `${bossEmail.trim().toLowerCase()}__${assistantUid}`
}

export function leadLoanDocId(leadId: string, helperUid: string): string {
  return `${leadId}_${helperUid}`
}

/** What a colleague sold to a client who is not hers any more. */
export function formerSalesId(leadId: string, seller: string): string {
  return `${leadId}_${seller}`
}

export function typingStatusDocId(from: string, to: string): string {
  return `${from.trim()}__${to.trim()}`.toLowerCase().replace(/[^\w@-]/g, '_')
}

/** `miesiac` is `YYYY-MM`. */
export function idCeluAgenta(agentUid: string, miesiac: string): string {
  return `${agentUid}_${miesiac}`
}

export function idCeluBiura(orgId: string, miesiac: string): string {
  return `org_${orgId}_${miesiac}`
}

/** The week as `tydzienPodsumowania` gives it. */
export function weeklySummaryId(agentUid: string, week: string): string {
  return `${agentUid}_${week}`
}

/** Accepted agreements with referrers: `<folder>/<orgId>/<referrer>/<version>.pdf`. */
export const referrerFilesFolder = 'umowy_polecajacych'

/** Folders of stored files that stand among those of an office's leads: its shelf, and those of leads not made yet. */
export const officeShelf = 'sekretariat'
const newLeadFolder = 'new_temp_'

/** No lead may have an id that opens another folder than its own. */
export function isLeadId(id: string): boolean {
  return id === storagePath(id) && !id.includes('*') && id !== officeShelf && !id.startsWith(newLeadFolder)
}

/** The path of a stored file. No segment, a file's own name least of all, can lead out of its folder. */
export function storagePath(...segments: string[]): string {
  return segments.map((segment) => segment.replace(/[/\\\p{Cc}]|\.\.+|^\.?$/gu, '_')).join('/')
}
