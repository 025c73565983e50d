import { z } from 'zod'
import { referralsCollection } from '@/core/database/paths'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Naliczenie, Polecenie, StatusNaliczenia } from '@/core/records/referrer'
import { limityPol, naliczeniaPolecenia } from '@/core/referrers/referrers'
import { przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { id, isInChargeOfReferrer, typed } from './referrerFor'

/** Without a policy's id the referral's first reward is meant. */
const reward = { polecenieId: id, polisaId: z.string().max(200).optional() }
const approval = z.object({
  akcja: z.enum(['zatwierdzNaliczenie', 'poprawNaliczenie']),
  ...reward,
  kwota: z.union([z.string().max(40), z.number()]),
})
const rejection = z.object({ akcja: z.literal('odrzucNaliczenie'), ...reward, powod: typed })
const payment = z.object({ akcja: z.literal('oznaczWyplacone'), ...reward })
export const accrualBody = z.discriminatedUnion('akcja', [approval, rejection, payment])

const largestReward = 1_000_000

/** Only from one of these states: two devices that press at the same moment do it once. */
async function move(
  { body, caller, documents }: Call<'signed-in', { polecenieId: string; polisaId?: string }>,
  from: readonly StatusNaliczenia[],
  change: (old: Naliczenie) => Partial<Naliczenie>,
): Promise<void> {
  const path = [referralsCollection, body.polecenieId]
  await documents.transaction(async (tx) => {
    const referral = await tx.find<Polecenie>(path)
    if (!referral) throw new Refusal(400, say('server.unknownRecord'))
    if (!isInChargeOfReferrer(caller, referral)) throw new Refusal(403, say('server.noRight'))
    const rewards = referral.znany ? [] : naliczeniaPolecenia(referral)
    const place = body.polisaId === undefined ? 0 : rewards.findIndex(({ polisaId }) => polisaId === body.polisaId)
    const old = rewards[place]
    if (!old || !from.includes(old.status)) throw new Refusal(409, say('server.referrers.accrualChanged'))
    const [naliczenie, ...others] = rewards.with(place, { ...old, ...change(old), kiedy: nowIso(), kto: caller.email })
    tx.update(path, { naliczenie, ...(others.length > 0 && { kolejneNaliczenia: others }) })
  })
}

async function approve(call: Call<'signed-in', z.output<typeof approval>>) {
  const kwota = readMoney(call.body.kwota)
  if (kwota === null || kwota < 0 || kwota > largestReward) {
    const message = say('server.referrers.amount')
    throw new Refusal(400, message, { pola: { kwota: message } })
  }
  const from = call.body.akcja === 'poprawNaliczenie' ? 'do_wyplaty' : 'do_zatwierdzenia'
  // The new amount has been given in sight of the corrected premium or commission.
  await move(call, [from], ({ nowaSkladka, nowaProwizja }) => ({
    ...{ status: 'do_wyplaty', kwota },
    ...(typeof nowaSkladka === 'number' && { skladka: nowaSkladka, nowaSkladka: null }),
    ...(typeof nowaProwizja === 'number' && { prowizja: nowaProwizja, nowaProwizja: null }),
  }))
}

async function reject(call: Call<'signed-in', z.output<typeof rejection>>) {
  const powod = przytnij(call.body.powod, limityPol.powod)
  if (!powod) {
    const message = say('server.referrers.reason')
    throw new Refusal(400, message, { pola: { powod: message } })
  }
  await move(call, ['do_zatwierdzenia', 'do_wyplaty'], () => ({ status: 'odrzucone', powod }))
}

const markPaid = (call: Call<'signed-in', z.output<typeof payment>>) =>
  move(call, ['do_wyplaty'], () => ({ status: 'wyplacone' }))

export const accrualActions = { approve, reject, markPaid }
