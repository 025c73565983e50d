/*
 * Decides who may read and write an office's recruitment records and which shape their fields must
 * have. Candidates and job offers are open to whoever manages their office. A change is judged by
 * the office already stored, while a new offer is judged by the one it brings. Fields that the
 * server fills are typed loosely, since the change rules keep other writers off them.
 */
import { sameValue } from '@/core/database/storedValues'
import {
  candidatesCollection,
  jobOffersCollection,
  recruitmentLogosCollection,
  recruitmentTemplatesCollection,
} from '@/core/database/paths'
import type { DecyzjaRekrutacji, Kandydat, OfertaPracy, Wdrozenie, WpisKandydata } from '@/core/records/recruitment'
import { offerFieldLimits } from '@/core/recruitment/limits'
import { etapyRekrutacji } from '@/core/recruitment/stages'
import { candidateFilesOf } from '../../files/candidateFiles'
import { ofOffice, underOfficeId } from '../../lifecycle/lifecycle'
import { inManagedOffice, ownId } from '../conditions'
import {
  anything,
  type FieldType,
  flag,
  listOf,
  longText,
  longTexts,
  number,
  oneOf,
  optional,
  record,
  text,
  texts,
  textUpTo,
  typed,
} from '../fieldTypes'
import { type Attempt, rulesFor, serverOnly } from '../rulesFor'

/**
 * The whole of what a manager's write may touch on a candidate. Name, contact data and orgId are
 * not here, so a write that alters one of them is refused entirely, even if its other changes are
 * fine.
 */
const byManager = ['etap', 'decyzja', 'wdrozenie', 'zaktualizowano', 'historia']

/** What only the server writes needs no check. */
const ofServer = <K extends keyof Kandydat>(..._names: K[]) => typed<NonNullable<Kandydat[K]>>(anything)

export const candidates = rulesFor<Kandydat>(candidatesCollection, {
  lifecycle: {
    ...ofOffice,
    inHand: 'namesNobody',
    inOfficeExport: { as: 'kandydaci' },
    files: ({ id }) => [candidateFilesOf(id)],
  },
  keys: ['orgId', 'usunacPo', 'email'],
  indexes: [['orgId'], ['usunacPo']],
  read: inManagedOffice,
  // The right comes from the stored orgId, not from the one being written. The decision must be
  // signed by its writer only when it changes, so another manager can still move the stage of
  // somebody already decided on.
  change: (me, before, after, write) =>
    me.manages(before.orgId) &&
    write.changesOnly(...byManager) &&
    addsOnly(before.historia, after.historia, write) &&
    (!write.changesAny('decyzja') || write.isAuthor(after.decyzja?.kto)),
  fields: {
    ...texts('orgId', 'imie', 'nazwisko', 'email', 'telefon', 'miasto', 'zrodlo', 'utworzono', 'zaktualizowano'),
    usunacPo: text,
    etap: oneOf(...etapyRekrutacji.map(({ id }) => id)),
    historia: listOf(record<WpisKandydata>(texts('kiedy', 'kto', 'co'))),
    ...optional({
      ...texts('linkedin', 'doswiadczenie', 'rejestr', 'zrodloWpisu', 'stronaId', 'jezyk'),
      ...longTexts('wiadomosc', 'notatka'),
      sprzedawal: listOf(text),
      mozliwyDuplikat: flag,
      decyzja: record<DecyzjaRekrutacji>({
        ...texts('kto', 'kiedy'),
        jaka: oneOf('przyjety', 'odrzucony'),
        ...optional({ powod: longText }),
      }),
      wdrozenie: record<Wdrozenie>(
        optional(texts('umowa', 'dokumenty', 'szkolenie', 'pierwszyKlient', 'knfNumer', 'knfData')),
      ),
      oferta: ofServer('oferta'),
      pliki: ofServer('pliki'),
      faktyCV: ofServer('faktyCV'),
      ocenaRozmowy: ofServer('ocenaRozmowy'),
      emailPotwierdzenie: ofServer('emailPotwierdzenie'),
      kontoAgenta: ofServer('kontoAgenta'),
      wniosekAgenta: ofServer('wniosekAgenta'),
      odmowaKonta: ofServer('odmowaKonta'),
      polecenie: ofServer('polecenie'),
      lawka: ofServer('lawka'),
      zgody: ofServer('zgody'),
    }),
  },
})

/** The timeline tells who has done what, also to the candidate who asks for his data. */
function addsOnly(before: WpisKandydata[] = [], after: WpisKandydata[] = [], write: Attempt): boolean {
  // Known entries must come back unchanged and in front: with 3 before and 5 after, the first 3
  // are compared and the last 2 count as new. A shortened list fails, as its slice is shorter than
  // what was stored. The defaults stand in for undefined but not for null, hence the array test.
  if (!Array.isArray(after) || !sameValue(before, after.slice(0, before.length))) return false
  // With nothing added the rest is empty and passes, so a write that leaves the timeline alone
  // gets through.
  return after.slice(before.length).every((entry) => write.isAuthor(entry?.kto))
}

/**
 * Each limit becomes a check of the field with the same name, so a field added to the limits is
 * accepted in offers too. Object.fromEntries loses the names of the keys, and the cast brings them
 * back.
 */
const offerTexts = Object.fromEntries(
  Object.entries(offerFieldLimits).map(([name, longest]) => [name, textUpTo(longest)]),
) as Record<keyof typeof offerFieldLimits, FieldType<string>>

/** The id is the code of the public page, and must not be guessed. */
const isPageCode = (id: string) => /^[a-z0-9]{32}$/.test(id)

export const jobOffers = rulesFor<OfertaPracy>(jobOffersCollection, {
  lifecycle: { ...ofOffice, inHand: 'namesNobody', inOfficeExport: { as: 'oferty_pracy' } },
  keys: ['orgId', 'utworzono'],
  indexes: [['orgId']],
  read: inManagedOffice,
  create: (me, { orgId }, write) =>
    me.manages(orgId) && isPageCode(write.id) && !write.changesAny('wejscia', 'forgotten'),
  // Since orgId cannot change, an offer never passes to another office by an edit, and the stored
  // office is enough to judge by.
  change: (me, before, _after, write) => me.manages(before.orgId) && !write.changesAny('orgId', 'wejscia', 'forgotten'),
  fields: {
    ...texts('orgId'),
    ...offerTexts,
    ...texts('utworzono', 'utworzyl', 'zaktualizowano'),
    aktywna: flag,
    ...optional({ jezyk: text, wejscia: number, forgotten: typed<NonNullable<OfertaPracy['forgotten']>>(anything) }),
  },
})

/** Everybody's menu has a copy of the logo in `logo_biura`. */
export const recruitmentLogos = rulesFor(recruitmentLogosCollection, {
  lifecycle: { ...underOfficeId, inHand: 'namesNobody' },
  // The record carries the id of its office, so the reader's own office is compared with the
  // document id.
  read: (me) => ownId.is(me.ownOrgId),
})

export const recruitmentTemplates = serverOnly(recruitmentTemplatesCollection, {
  lifecycle: { ...underOfficeId, inHand: 'namesNobody' },
})
