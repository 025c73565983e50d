// An absence that the manager enters on somebody's card is one of the office's, like those that people report themselves.
import { type Stored, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { absencesCollection, agentLicencesCollection, dataPath, userPath, usersCollection } from '@/core/database/paths'
import { daysOff } from '@/core/people/daysOff'
import { namesAgree, nazwaLubEmail } from '@/core/people/people'
import type { Absence } from '@/core/records/office'
import type { Nieobecnosc, UprawnieniaAgenta } from '@/core/records/team'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { recordsIn } from '../access/fields'
import type { Follower, Reader } from '../database/contract'
import { job } from './frame/job'

const keepCopies: Follower<UprawnieniaAgenta> = {
  collection: agentLicencesCollection,
  // With the second form an absence without its last day is one, too.
  copyFormat: 2,
  async follow({ id, after }, tx) {
    const ofPerson = await tx.list<Absence>([absencesCollection], [where('userUid', '==', id)])
    const copies = ofPerson.filter(({ fromCard }) => fromCard)
    const person = await tx.find<UserProfile>(userPath(id))
    const entered = person && after ? recordsIn<Nieobecnosc>(after.nieobecnosci) : []
    const kept = new Set<string>()
    for (const [index, entry] of entered.entries()) {
      const { from, to } = daysOff(entry)
      if (!from) continue
      const copyId = `card_${id}_${index}`
      kept.add(copyId)
      tx.set([absencesCollection, copyId], {
        orgId: after!.orgId,
        userUid: id,
        userEmail: toLowerTrimmed(person!.email),
        userName: nazwaLubEmail(person),
        from,
        to,
        // The reason may tell of his health, and is for him and his manager.
        kind: /^(urlop.*)?$/i.test((entry.powod ?? '').trim()) ? 'Urlop' : 'Inne',
        note: '',
        ...(await substituteNamed(entry.zastepstwo, after!, tx)),
        createdAt: copies.find((copy) => copy.id === copyId)?.createdAt ?? nowIso(),
        createdBy: toLowerTrimmed(person!.email),
        fromCard: true,
      } satisfies Absence)
    }
    for (const copy of copies) if (!kept.has(copy.id)) tx.delete([absencesCollection, copy.id])
  },
}

/** The card names him in words. Only where they mean one colleague is he the one who stands in. */
async function substituteNamed(typed: string | undefined, { agentUid, orgId }: UprawnieniaAgenta, reader: Reader) {
  const substituteName = (typed ?? '').trim()
  const staff = substituteName
    ? await reader.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
    : []
  const named = staff.filter(
    (person) => person.id !== agentUid && !person.isBlocked && namesAgree(nazwaLubEmail(person), substituteName),
  )
  const meant: Stored<UserProfile> | null = named.length === 1 ? named[0] : null
  return { substituteUid: meant?.id ?? null, substituteEmail: toLowerTrimmed(meant?.email) || null, substituteName }
}

export default job({ followers: [keepCopies] })
