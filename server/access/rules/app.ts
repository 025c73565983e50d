import { anyOf, where } from '@/core/database/documents'
import {
  announcementsCollection,
  auditLogsCollection,
  guideProgressCollection,
  officeLogosCollection,
  testerFeedbackCollection,
} from '@/core/database/paths'
import { matches } from '@/core/database/query'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import type { SystemAnnouncement, SystemConfig } from '@/core/records/systemConfig'
import type { RolloutSwitch } from '@/core/people/rollout'
import { longerLists, longerTexts } from '@/core/limits/textLimits'
import { nowIso } from '@/core/time/today'
import { forgottenClientAction } from '../../lifecycle/erasedOnRequest'
import { stays, blankedWithClient, ofOffice, underOfficeId } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { inDirectedOffices, inManagedOffice, ownId } from '../conditions'
import {
  all,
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
  textUpTo,
  time,
} from '../fieldTypes'
import { leadsReadWhole } from '../leadRights'
import { ownDocument, rulesFor, type ShortCopy, superAdminWrites } from '../rulesFor'

const theSwitchboard = () => ownId.is('system_config')

const rollout = optional({ ...flags('wszyscy', 'pelny'), ...all(listOf(text, longerLists.rollout), 'biura', 'konta') })

/** Whatever else lies beside the switchboard is the super administrators' alone. */
export const systemConfig = rulesFor<SystemConfig>('artifacts/*/public', {
  lifecycle: { ...stays, inHand: 'namesNobody' },
  ...superAdminWrites,
  read: theSwitchboard,
  outOfStanding: { read: theSwitchboard },
  trim: (me) => ({
    rows: !me.isSuperAdmin,
    variant: [me.email, me.orgId],
    copy: (config) => ({
      ...config,
      ...(config.pilotSzkody && { pilotSzkody: ownEntries(config.pilotSzkody, me) }),
      ...(config.panelKlienta && { panelKlienta: ownEntries(config.panelKlienta, me) }),
    }),
  }),
  fields: optional({
    lastForceRefresh: time,
    lockdown: flag,
    pilotSzkody: record<RolloutSwitch>(rollout),
    panelKlienta: record<NonNullable<SystemConfig['panelKlienta']>>({ ...rollout, ...optional({ luki: flag }) }),
  }),
})

function ownEntries(rollout: RolloutSwitch, me: Actor): RolloutSwitch {
  const only = (own: string, list?: string[]) => (Array.isArray(list) && list.includes(own) ? [own] : [])
  return { ...rollout, biura: only(me.orgId, rollout.biura), konta: only(me.email, rollout.konta) }
}

export const announcements = rulesFor<SystemAnnouncement>(`D/${announcementsCollection}`, {
  lifecycle: { ...stays, inHand: 'namesNobody' },
  ...superAdminWrites,
  keys: ['createdAt', 'active'],
  read: () => true,
  fields: {
    ...texts('author'),
    ...longTexts('title', 'body'),
    type: oneOf('info', 'warning', 'update'),
    active: flag,
    ...optional({ createdAt: time }),
  },
})

export const auditLogs = rulesFor<AuditLogEntry>(auditLogsCollection, {
  lifecycle: {
    ...ofOffice,
    inHand: 'namesNobody',
    handOver: 'stay',
    client: blankedWithClient({ details: 'Wpis dotyczył klienta, którego dane usunięto.' }),
    inClientExport: false,
    inOfficeExport: { as: 'dziennik_zdarzen' },
  },
  keys: ['orgId', 'timestamp', 'type', 'action', 'user', 'leadId'],
  indexes: [['orgId', 'timestamp'], ['timestamp'], ['leadId']],
  read: (me) => anyOf(inManagedOffice(me), inDirectedOffices(me)),
  trim: (me) => ({ rows: where('leadId', '>', ''), ...withoutClientsNames(me) }),
  // A restore brings back none of those whom the log calls forgotten, so only the server says it of anybody.
  create: (_me, entry, write) => write.isAuthor(entry.user) && entry.action !== forgottenClientAction,
  // Whoever opens a client's document notes that here, a director too.
  mayName: (me, lead) => matches(leadsReadWhole(me), lead, ''),
  complete: (me, entry, { now }) => ({
    ...entry,
    // An entry that names another office is kept, in its author's.
    orgId: (me.isSuperAdmin && entry.orgId) || me.orgId,
    // The newest are shown first: dated ahead, an entry would hide all that follow.
    timestamp: nowIso(now),
  }),
  fields: {
    ...texts('action', 'user', 'timestamp'),
    details: textUpTo(longerTexts.auditDetails),
    type: oneOf('info', 'warning', 'critical'),
    ...optional({ ...texts('orgId', 'leadId'), liczbaRekordow: number, ochronaDanychAgentow: flag }),
  },
})

/**
 * Entries of consents once named the client, and those of documents quote names of files, in which his often stands. Where
 * the office hides him from its manager, the journal does too.
 */
function withoutClientsNames(me: Actor): Pick<ShortCopy<AuditLogEntry>, 'variant' | 'copy'> {
  const offices = [me.organization, ...me.directedOrganizations]
  const open = offices.flatMap((office) => (office && !czyOchronaDanych(office) ? [office.id] : []))
  return {
    variant: open,
    copy: (entry) => {
      const lastQuote = open.includes(entry.orgId ?? '') ? '" (ID: ' : '"'
      return { ...entry, details: withoutQuoted(entry.details, lastQuote) }
    },
  }
}

/** From the first quotation mark to the last. A pattern would take minutes over a long text of nothing but such marks. */
function withoutQuoted(text: string, lastQuote: string): string {
  const [start, end] = [text.indexOf(' "'), text.lastIndexOf(lastQuote)]
  return start >= 0 && end > start + 1 ? text.slice(0, start) + text.slice(end + 1) : text
}

export const guideProgress = rulesFor(`D/${guideProgressCollection}`, {
  ...ownDocument,
  fields: optional({
    ...texts('email', 'name', 'orgId', 'firstOpenedAt', 'lastOpenedAt'),
    openCount: number,
    watchedSteps: mapOf(text),
  }),
})

export const testerFeedback = rulesFor(`D/${testerFeedbackCollection}`, {
  ...ownDocument,
  fields: optional({
    ...texts('uid', 'name', 'email', 'orgId', 'companyName', 'submittedAt'),
    ...longTexts('bestFeature', 'missing', 'recommend'),
    ...numbers('rating', 'testDay'),
    quoteConsent: flag,
  }),
})

export const officeLogos = rulesFor(officeLogosCollection, {
  lifecycle: { ...underOfficeId, inHand: 'namesNobody' },
  read: (me) => ownId.is(me.ownOrgId),
})
