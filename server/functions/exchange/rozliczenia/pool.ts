// The bonus pool of an office, for its manager, or of a structure, for its director.
import { z } from 'zod'
import { csvText } from '@/core/texts/csv'
import { allOf, anyOf, documentId, limitTo, orderBy, where } from '@/core/database/documents'
import { formatAmount2 } from '@/core/amounts/formatAmounts'
import { dataPath, usersCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { OsobaPuli, PoolLevel, StanPuli, StronaDziennika } from '@/core/records/exchange'
import type { UserProfile } from '@/core/records/user'
import { addDaysIso, isIsoDay } from '@/core/time/days'
import { type Bonus, poolId, readPool, shareOut, takeBack } from '../../../money/pools'
import { type LedgerEntry, ledgerCollection, readWallet } from '../../../money/wallets'
import { wasCarriedOut } from '../../../money/wasCarriedOut'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { poolEntry } from './poolEntry'

type PoolCall = Call<'signed-in'>

/**
 * Level and id name a pool only together. The schema proves the form; whether the caller has a
 * right to that pool is settled by officesOfPool.
 */
export const poolPlace = z.object({ poziom: z.enum(['biuro', 'struktura']), id: z.string().min(1).max(200) })

type PoolPlace = z.output<typeof poolPlace>

/**
 * Counted in the unit of `kwota` as it is sent, before shareOutBonuses multiplies by 100.
 */
const largestBonus = 100_000

/** The id that an order keeps when it is given again after a lost answer. */
export const orderId = z.string().min(1).max(100).optional()

/**
 * The refinement refuses a person named twice: two shares for the same uid make a set of size 1
 * against a list of length 2.
 */
export const distribution = poolPlace.extend({
  zlecenie: orderId,
  opis: z.string().trim().min(3).max(200),
  przydzialy: z
    .array(z.object({ uid: z.string().min(1), kwota: z.number().min(0.01).max(largestBonus) }))
    .min(1)
    .max(500)
    .refine((shares) => new Set(shares.map(({ uid }) => uid)).size === shares.length),
})

const day = z.string().refine(isIsoDay)
export const dateRange = poolPlace.extend({ od: day, do: day })

/** The offices to whose people the pool's money may go. */
function officesOfPool({ caller }: PoolCall, { poziom, id }: PoolPlace): string[] {
  // An office pool reaches that one office, a structure's pool each office its director directs.
  // Whatever matches neither line ends in the refusal, so calling this is also the check of
  // rights.
  if (poziom === 'biuro' && caller.manages(id)) return [id]
  if (poziom === 'struktura' && caller.structure?.id === id) return caller.directedOffices
  throw new Refusal(403, say('server.noRight'))
}

export async function readPoolState(call: PoolCall, place: PoolPlace): Promise<StanPuli> {
  const { caller, documents } = call
  // Comes before the first read, so a stranger to the pool learns nothing. The same offices then
  // limit whose wallets are looked up.
  const offices = officesOfPool(call, place)
  const { balance } = await readPool(documents, poolId(place.poziom, place.id))
  const people = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', 'in', offices)])
  // The map starts a wallet read for each person without waiting; Promise.all below collects them
  // together.
  const osoby = people.map(async (person): Promise<OsobaPuli> => {
    const { premia } = await readWallet(documents, person.id)
    return {
      uid: person.id,
      imie: nazwaLubEmail(person),
      rola: person.role,
      zablokowany: person.isBlocked === true,
      premia: premia / 100,
      biuroId: officeIdOf(person),
    }
  })
  // The caller's own organization may be missing, hence the `?.` in the search below. An office
  // found in neither place, or one without a name, is shown by its id.
  const named = [...caller.directedOrganizations, caller.organization]
  const nameOf = (id: string) => {
    const office = named.find((one) => one?.id === id)
    return office?.companyName || office?.name || id
  }
  return {
    nazwa: place.poziom === 'biuro' ? nameOf(place.id) : (caller.structure?.nazwa ?? ''),
    saldo: balance / 100,
    osoby: (await Promise.all(osoby)).toSorted((a, b) => a.imie.localeCompare(b.imie, 'pl')),
    nazwyBiur: Object.fromEntries(offices.map((id) => [id, nameOf(id)])),
  }
}

const pageSize = 30

/** The pool's own entries, and what was bought with its money or refunded. */
const shownToPool = anyOf(where('purse', '==', 'pula'), where('kind', 'in', ['zakup_z_premii', 'zwrot']))

/** The cursor names the last entry that was shown: its time and its id. */
export async function listPoolEntries(
  call: PoolCall,
  place: PoolPlace,
  cursor?: string | null,
): Promise<StronaDziennika> {
  // The returned offices are not needed here; the call stands for its refusal.
  officesOfPool(call, place)
  // The cursor is cut at the space, so the time and the id must not contain one: "T7 e42" gives at
  // "T7" and id "e42". Without a cursor both stay empty and isOlder is simply true.
  const [at = '', id = ''] = cursor?.split(' ') ?? []
  // Several entries can share one time. Comparing times alone would skip the rest of such a group
  // when a page ends inside it, so entries of the same time with a smaller id count as older too.
  const isOlder = !cursor || anyOf(where('at', '<', at), allOf(where('at', '==', at), where(documentId, '<', id)))
  const entries = await call.documents.list<LedgerEntry>(
    [ledgerCollection],
    [
      where('pool', '==', poolId(place.poziom, place.id)),
      shownToPool,
      isOlder,
      orderBy('at', 'desc'),
      limitTo(pageSize + 1),
    ],
  )
  const page = entries.slice(0, pageSize)
  const last = page.at(-1)
  // One entry more than a page is asked for, just to learn whether another page exists: 31 found
  // means 30 shown and a cursor naming the 30th, while 30 found means null.
  return { wpisy: page.map(poolEntry), nastepne: entries.length > pageSize && last ? `${last.at} ${last.id}` : null }
}

export async function shareOutBonuses(
  call: PoolCall,
  { zlecenie, opis, przydzialy, ...place }: z.output<typeof distribution>,
): Promise<void> {
  const offices = officesOfPool(call, place)
  await call.documents.transaction(async (tx) => {
    // A repeated order ends here as if it had just succeeded, without booking the bonuses twice.
    // The check belongs inside the transaction, together with the booking it guards.
    if (await wasCarriedOut(tx, call.caller.uid, zlecenie)) return
    // Promise.all keeps the order of the shares, which is why people[n] below is the person of
    // share n.
    const people = await Promise.all(przydzialy.map(({ uid }) => tx.find<UserProfile>(userPath(uid))))
    const bonuses = przydzialy.map(({ uid, kwota }, n): Bonus => {
      const person = people[n]
      // One missing, blocked or foreign recipient refuses the whole order: the throw leaves the
      // transaction before anything is shared out. The profile is read in the transaction, so the
      // office and the block are judged there and not from what the caller's screen showed.
      if (!person || person.isBlocked || !offices.includes(officeIdOf(person))) {
        throw new Refusal(409, say('server.pool.notForHim', { name: person ? nazwaLubEmail(person) : uid }))
      }
      // Rounding is needed because decimals are inexact: 1.15 * 100 gives 114.99999999999999,
      // which must become 115.
      return { uid, name: nazwaLubEmail(person), amount: Math.round(kwota * 100) }
    })
    const details = { details: opis, by: call.caller.email }
    // A false result means the pool holds too little. It has to become a throw, since a plain
    // return would let the transaction finish as a success, with the order noted as carried out.
    if (!(await shareOut(tx, poolId(place.poziom, place.id), bonuses, details))) {
      throw new Refusal(409, say('server.pool.tooLittle'))
    }
  })
}

export async function takeBonusBack(call: PoolCall, wpisId: string): Promise<{ cofnieto: number }> {
  const { caller, documents } = call
  const entry = await documents.find<LedgerEntry>([ledgerCollection, wpisId])
  // The call names just an entry, so the pools the caller runs are worked out from himself and
  // compared with the entry's owner.
  const levels: [PoolLevel, string | undefined | null][] = [
    ['biuro', caller.managedOffice],
    ['struktura', caller.structure?.id],
  ]
  // The check on `id` skips a level at which he runs nothing. An entry that does not exist has no
  // owner to match, so it gets the same 403 as another pool's entry.
  const isHis = levels.some(([level, id]) => id && entry?.owner === poolId(level, id))
  if (!isHis) throw new Refusal(403, say('server.noRight'))
  // The lookup above settles the right alone; takeBack is given the id, not the entry read
  // earlier, and works inside the transaction. Its result is in hundredths: 1250 is answered as
  // 12.5, and 0 means that nothing was left to take.
  const amount = await documents.transaction((tx) => takeBack(tx, wpisId, caller.email))
  if (amount === 0) throw new Refusal(409, say('server.pool.spent'))
  return { cofnieto: amount / 100 }
}

const exportedKinds = ['rozdzial', 'cofniecie']

export async function exportBonuses(
  call: PoolCall,
  { od, do: to, ...place }: z.output<typeof dateRange>,
): Promise<{ csv: string }> {
  // Called for its refusal alone, as in listPoolEntries.
  officesOfPool(call, place)
  // Both days are included. Entry times begin with the ISO day and compare as text, so the upper
  // bound is the day after `do`, itself excluded: for the 31st it is the 1st of the next month,
  // and an entry late on the 31st still fits.
  const entries = await call.documents.list<LedgerEntry>(
    [ledgerCollection],
    [
      where('owner', '==', poolId(place.poziom, place.id)),
      where('at', '>=', od),
      where('at', '<', addDaysIso(to, 1)),
      orderBy('at'),
    ],
  )
  // The sign is turned for the reader: an amount of -1250 becomes 12.5 before it is formatted, and
  // 1250 becomes -12.5. The decimal point is then replaced by a comma.
  const rows = entries
    .filter(({ kind }) => exportedKinds.includes(kind))
    .map(({ at, kind, recipient, amount, details, by }) => [
      at.slice(0, 10),
      say(kind === 'rozdzial' ? 'rozl.typRozdzial' : 'rozl.typCofniecie'),
      recipient?.name ?? '',
      formatAmount2(-amount / 100).replace('.', ','),
      details,
      by,
    ])
  // The page adds the byte-order mark when it saves the file.
  return { csv: csvText([say('rozl.csvKolumny').split(','), ...rows], { byteOrderMark: false }) }
}
