// What a manager keeps about the people of his office. Directors see none of it.
import { allOf, anyOf, not, removeField, where, type Condition } from '@/core/database/documents'
import {
  agentLicencesCollection,
  managerNotesCollection,
  oneToOneTalksCollection,
  praiseCollection,
  userPath,
  weeklySummariesCollection,
  weeklySummaryId,
} from '@/core/database/paths'
import type {
  Nieobecnosc,
  NotatkaMenadzera,
  Pelnomocnictwo,
  Pochwala,
  PodsumowanieTygodnia,
  PunktRozmowy,
  Rozmowa1na1,
  Szkolenie,
  UprawnieniaAgenta,
} from '@/core/records/team'
import type { UserProfile } from '@/core/records/user'
import { tydzienPodsumowania } from '@/core/time/periods'
import {
  changed,
  deleted,
  deletedWithBusiness,
  goesAlong,
  type Leaver,
  type Lifecycle,
  ofOffice,
} from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inManagedOffice } from '../conditions'
import { areIds, recordsIn, withoutFields } from '../fields'
import { all, flag, listOf, longText, longTexts, number, oneOf, optional, record, text, texts } from '../fieldTypes'
import { rulesFor, type Attempt, type Rules } from '../rulesFor'

/**
 * Only these two fields matter to the shared guards below, so one set of functions serves records
 * of different types.
 */
type AboutAgent = Pick<Pochwala, 'orgId' | 'agentUid'>

/**
 * Spread into `fields` outside `optional`, so a record in any of the five collections must say
 * whose it is and which office it belongs to.
 */
const about = texts('orgId', 'agentUid')
const rowId = optional({ id: text })

/**
 * Needs nothing but a uid, so the same selection works for a person whose account ends and for one
 * who moves to another office.
 */
const ofPerson = ({ uid }: { uid: string }) => field('agentUid').is(uid)

/**
 * The common base that every collection here spreads. The keys are a union: `termin` belongs to
 * talks and `tydzien` to weekly summaries, though all collections list both.
 */
const layout = {
  // They are read on the person's card, which goes with him.
  lifecycle: {
    ...ofOffice,
    inHand: 'stays',
    account: deleted(ofPerson),
  } satisfies Lifecycle,
  keys: ['orgId', 'agentUid', 'status', 'termin', 'tydzien'],
  indexes: [['orgId'], ['agentUid']],
}

/**
 * Returns a whole `lifecycle`, built from the one in `layout`. Spreads are shallow and the last
 * one wins, so it has to come after `keptByManager` or `layout`.
 */
const alsoMoves = (move: Lifecycle['move']) => ({ lifecycle: { ...layout.lifecycle, move } })

/**
 * Selects rows of an office that he manages together with rows about himself, so a manager whose
 * own manager keeps records finds those too.
 */
function agentAndManager(me: Actor): Condition {
  return anyOf(inManagedOffice(me), field('agentUid').is(me.uid))
}

/**
 * Two things must hold: the writer manages the office named in the record, and the person's stored
 * profile names the same office. Without the second, a manager could put his own office beside the
 * uid of somebody who works elsewhere.
 */
async function managesAgent(me: Actor, { orgId, agentUid }: AboutAgent, write: Attempt): Promise<boolean> {
  // The cheap checks come first, and `agentUid` becomes part of a path only after `areIds` has
  // accepted it.
  if (!me.manages(orgId) || !areIds(agentUid)) return false
  // A person without a profile gives undefined, which matches no office, so the write is refused.
  return (await write.before<UserProfile>(userPath(agentUid)))?.orgId === orgId
}

/**
 * Builds the rules for records that only a manager writes. `fits` is the extra test of each
 * collection, usually on the document's id, and it guards creating, changing and removing alike.
 */
function keptByManager(fits: (me: Actor, record: AboutAgent, id: string) => boolean) {
  const mayKeep = (me: Actor, record: AboutAgent, id: string) => me.manages(record.orgId) && fits(me, record, id)
  return {
    ...layout,
    read: agentAndManager,
    authorFields: ['ustawil', 'utworzyl'],
    // `fits` runs first, so an unsuitable id is refused without reading the profile.
    create: (me, record, write) => fits(me, record, write.id) && managesAgent(me, record, write),
    // Judged by the stored record, not by the one he sends. Office and person are frozen, so what
    // creation checked about them cannot be undone by a later change.
    change: (me, before, _after, write) => mayKeep(me, before, write.id) && !write.changesAny('orgId', 'agentUid'),
    remove: (me, record, write) => mayKeep(me, record, write.id),
  } satisfies Rules<AboutAgent>
}

/**
 * The id must equal `agentUid`, which leaves room for one record a person. When his account ends
 * the record stays, with its absences emptied and a name written in: an empty `name` gives way to
 * the e-mail. On a move each absence keeps its other fields, while `powod` and `zastepstwo` become
 * empty.
 */
export const agentLicences = rulesFor<UprawnieniaAgenta>(agentLicencesCollection, {
  ...keptByManager((_me, { agentUid }, id) => id === agentUid),
  lifecycle: {
    ...layout.lifecycle,
    // Auditors ask for it years later, and for nobody's absences.
    account: changed<Leaver>(ofPerson, (_licences, { name, email }) => ({
      nieobecnosci: [],
      agentName: name || email,
    })),
    accountByOthers: 'account',
    office: deletedWithBusiness(ofPerson),
    // Why he was away, his former manager knows, and who stood in for him was a colleague there.
    move: goesAlong(ofPerson, ({ nieobecnosci }: UprawnieniaAgenta) => ({
      nieobecnosci: recordsIn(nieobecnosci).map((absence) => ({ ...absence, powod: '', zastepstwo: '' })),
    })),
    inOfficeExport: { as: 'uprawnienia', copy: (licences) => withoutFields(licences, ['nieobecnosci']) },
  },
  fields: {
    ...about,
    ...optional({
      ...texts('agentName', 'rejestrNumer', 'rejestrSprawdzono', 'ocDo', 'ustawil', 'zaktualizowano'),
      pelnomocnictwa: listOf(record<Pelnomocnictwo>({ ...texts('towarzystwo', 'do'), ...rowId })),
      szkolenia: listOf(record<Szkolenie>({ ...texts('nazwa', 'data'), godziny: number, ...rowId })),
      nieobecnosci: listOf(
        record<Nieobecnosc>({ ...texts('od', 'do', 'zastepstwo'), ...longTexts('powod'), ...rowId }),
      ),
    }),
  },
})

/**
 * `fits` accepts every id, so one person can have many talks. He reads them whole, `notatka`
 * included, because `read` is still the shared one.
 */
export const oneToOneTalks = rulesFor<Rozmowa1na1>(oneToOneTalksCollection, {
  ...keptByManager(() => true),
  fields: {
    ...about,
    termin: text,
    status: oneOf('zaplanowana', 'odbyta', 'odwolana'),
    ...optional({
      ...all(listOf(record<PunktRozmowy>({ tekst: longText, zrobione: flag, ...rowId })), 'agenda', 'ustalenia'),
      ...texts('utworzyl', 'utworzono', 'ustawil', 'zaktualizowano'),
      ...longTexts('notatka'),
    }),
  },
})

/** An agent who becomes a manager still does not read what was noted about him. */
export const managerNotes = rulesFor<NotatkaMenadzera>(managerNotesCollection, {
  ...keptByManager((me, { agentUid }, id) => id === agentUid && agentUid !== me.uid),
  ...alsoMoves({ rows: ofPerson, isPutAside: true }),
  // Must follow the spread, whose `read` would show a person the rows about himself. The same
  // exclusion in `fits` keeps him from writing them.
  read: (me) => allOf(inManagedOffice(me), not(field('agentUid').is(me.uid))),
  fields: { ...about, ...optional({ ...texts('ustawil', 'zaktualizowano'), ...longTexts('tekst') }) },
})

/**
 * These fields belong to the manager, though the rest of the record is the agent's. Creation, both
 * branches of `change` and the move all use this list, so a new field of the manager has to be
 * added here.
 */
const managersPart = ['odpowiedz', 'doRozmowy']

export const weeklySummaries = rulesFor<PodsumowanieTygodnia>(weeklySummariesCollection, {
  ...layout,
  // He may still correct it, for whoever is his manager now.
  ...alsoMoves(
    goesAlong(
      (mover) => allOf(ofPerson(mover), where('tydzien', '==', tydzienPodsumowania())),
      () => Object.fromEntries(managersPart.map((name) => [name, removeField()])),
    ),
  ),
  read: agentAndManager,
  // The id is derived from person and week, so a second summary for the same week cannot stand
  // beside the first. The manager's fields must be absent at the start.
  create: (me, { orgId, agentUid, tydzien }, write) =>
    agentUid === me.uid &&
    me.belongsTo(orgId) &&
    write.id === weeklySummaryId(agentUid, tydzien) &&
    !write.changesAny(...managersPart),
  // The manager's branch applies only when the write touches nothing but his fields. Setting
  // `doRozmowy` alone passes; a new `odpowiedz` must also name its writer in `kto`. Anything else
  // falls through to the owner's branch.
  change(me, before, after, write) {
    if (me.manages(before.orgId) && write.changesOnly(...managersPart)) {
      return !write.changesAny('odpowiedz') || write.isAuthor(after.odpowiedz?.kto)
    }
    // The week is frozen because the id was derived from it. A manager who edits `nastroj` in his
    // own summary arrives here too.
    return before.agentUid === me.uid && !write.changesAny('orgId', 'agentUid', 'tydzien', ...managersPart)
  },
  fields: {
    ...about,
    tydzien: text,
    ...optional({
      nastroj: oneOf(1, 2, 3, 4, 5),
      ...longTexts('blokuje', 'potrzebuje'),
      odpowiedz: record<NonNullable<PodsumowanieTygodnia['odpowiedz']>>({
        ...texts('kto', 'kiedy'),
        ...longTexts('tekst'),
      }),
      doRozmowy: flag,
    }),
  },
})

/**
 * There is no `remove`, so praise once given cannot be withdrawn through these rules.
 */
export const praise = rulesFor<Pochwala>(praiseCollection, {
  ...layout,
  keys: [...layout.keys, 'przeczytana'],
  read: agentAndManager,
  authorFields: ['od'],
  create: managesAgent,
  // Only the person praised may change the record, and only its read mark; the words stay as they
  // were written.
  change: (me, before, _after, write) => before.agentUid === me.uid && write.changesOnly('przeczytana'),
  fields: { ...about, ...texts('od', 'odImie', 'utworzono'), ...longTexts('tekst'), przeczytana: flag },
})
