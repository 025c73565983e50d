/*
 * Stores the base that the office rests on: its organization, the structure it belongs to, a
 * profile and a support PIN for each person, and the assistant's rights. Two helpers build the
 * profiles and the delegations, and the step stores all of it in one call. One creation date is
 * shared by the organization, the profiles and the delegations, so nothing in the office is older
 * than the office itself.
 */
import { defaultDelegationScope } from '@/core/people/delegationRules'
import {
  delegationDocId,
  delegationMirrorDocId,
  delegationMirrorsCollection,
  delegationsCollection,
  organizationPath,
  privateUsersCollection,
  structuresCollection,
  userPath,
} from '@/core/database/paths'
import type { Organization, Struktura } from '@/core/records/organization'
import type { Delegation, DelegationMirror, DelegationScope } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { drawSupportPin } from '@/core/people/supportPin'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import { imposedOn } from '../../teams/structureOffices'
import { iddOf } from '../iddOf'
import { demoLabels, type DemoPerson } from '../staff'
import { otherOffices, strukturaId, structureName } from '../structure'

/** The office in its structure, its people's profiles, and what the assistant may do for two advisers. */
export default {
  order: 10,
  fill(office) {
    const { documents, orgId, people, clock } = office
    // Lies further back than the workday -700 on which leaver.ts creates its adviser, so he joins
    // an office that already exists.
    const createdAt = clock.moment(clock.workday(-760), 9 * 60)
    // What the structure imposes is spread last and wins over the office's own fields of the same
    // name.
    const organization: Organization & { id: string } = {
      id: orgId,
      name: 'Biuro Lipowa',
      companyName: 'Ubezpieczenia Lipowa sp. z o.o.',
      ownerEmail: people.manager.email,
      status: 'active',
      createdAt,
      stawkaProwizjiBiura: 20,
      ...imposedOn({ id: strukturaId, nazwa: structureName, biura: [] }),
    }
    // This office has to be in the list itself, since it is also named below as the director's
    // office.
    const biura = [orgId, ...otherOffices.map((other) => other.orgId)]
    const structure: Struktura = { nazwa: structureName, biura, biuroDyrektora: orgId, polityka: {} }
    return storeAll(documents, [
      [organizationPath(orgId), organization],
      [[structuresCollection, strukturaId], structure],
      ...Object.values(people).map((person) => [userPath(person.uid), profileOf(person, office, createdAt)] as const),
      ...Object.values(people).map(
        ({ uid }) => [[privateUsersCollection, uid], { supportPin: drawSupportPin() }] as const,
      ),
      ...delegationRecords(office, people.agent, {}, createdAt),
      ...delegationRecords(office, people.agent2, { notes: false, finance: true }, createdAt),
    ])
  },
} satisfies DemoStep

/**
 * The person is compared as an object with the entries of people, so pass the very entry: a copy
 * would lose the review link or the director's structure.
 */
function profileOf(person: DemoPerson, { orgId, people }: DemoOffice, createdAt: string): UserProfile {
  // Percentages and fees are kept as text. The service fee depends on the share of clients: anyone
  // above zero has 500, the others 0.
  return {
    name: person.name,
    email: person.email,
    role: person.role,
    phone: person.phone,
    orgId,
    idd: iddOf(person),
    ...(person === people.agent && { googleReviewUrl: 'https://g.page/r/kelvo-example/review' }),
    ...(person === people.director && { strukturaId }),
    createdAt,
    addedBy: people.owner.email,
    // They have clients of their own, so the samples of a new account are not wanted.
    demoSeeded: true,
    hologramGuideOptOut: true,
    labels: [...demoLabels],
    rowPreferences: {
      showSource: true,
      showStatusBadge: true,
      showNextMeeting: true,
      showIdentity: true,
      showLastNote: true,
      priorityMode: true,
      showPhone: true,
      showPreferredTime: true,
      soldCategories: ['life', 'health', 'accident', 'motor', 'property', 'travel', 'business', 'group'],
    },
    financialPreferences: {
      commissionPercent: '35',
      bonusUpfront: '10',
      inkasoPercent: '8',
      inkasoBonus: '0',
      groupCommissionPercent: '15',
      groupBonusUpfront: '5',
      groupInkasoPercent: '10',
      groupInkasoBonus: '0',
      portfolioServiceFee: person.share > 0 ? '500' : '0',
    },
  }
}

/**
 * Returns two records for one boss, ready for storeAll. The given scope needs to name only what
 * differs from the default: the first adviser passes nothing and keeps it whole, while the second
 * turns notes off and finance on.
 */
function delegationRecords(
  { orgId, people: { assistant } }: DemoOffice,
  boss: DemoPerson,
  scope: Partial<DelegationScope>,
  createdAt: string,
) {
  // Both records spread this grant, so the parties, the scope and the status can't differ between
  // them. A field that both need belongs here.
  const grant = {
    bossUid: boss.uid,
    bossEmail: boss.email,
    assistantUid: assistant.uid,
    assistantEmail: assistant.email,
    orgId,
    scope: { ...defaultDelegationScope, ...scope },
    status: 'active',
  } as const
  // The names, the intake and who created it are kept only in this record, not in the mirror.
  const delegation: Delegation = {
    ...grant,
    bossName: boss.name,
    assistantName: assistant.name,
    intake: 'all',
    createdAt,
    createdBy: boss.email,
  }
  const mirror: DelegationMirror = { ...grant, updatedAt: createdAt }
  // The delegation's id is made from the boss's uid, the mirror's from his email, each with the
  // assistant's uid. A pair of boss and assistant therefore has one record in each collection.
  return [
    [[delegationsCollection, delegationDocId(boss.uid, assistant.uid)], delegation],
    [[delegationMirrorsCollection, delegationMirrorDocId(boss.email, assistant.uid)], mirror],
  ] as const
}
