import { z } from 'zod'
import type { Stored } from '@/core/database/documents'
import { referrersCollection } from '@/core/database/paths'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { codePath, countCodeTry, enforceCodePauses, isRightCode } from '../../oneTimeCodes'
import {
  agreementFile,
  agreementPath,
  agreementPdf,
  readAgreement,
  readStoredPdf,
  type StoredAgreement,
} from '../../referrers/agreement'
import { referrerInZone, sendReferrerCode } from '../../referrers/zone'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { type Call, serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'

const sendStep = z.object({ krok: z.literal('wyslijKod') })
const acceptStep = z.object({
  krok: z.literal('akceptuj'),
  kodSms: z.string().max(20),
  skrot: z.string().max(100),
})
type Step = z.output<typeof sendStep> | z.output<typeof acceptStep> | { krok?: undefined }

const changedText = () => new Refusal(409, say('server.referrers.agreementChanged'))

/** A referrer reads his agreement, and accepts it with a second code. */
export default serverFunction({
  method: ['GET', 'POST'],
  route: '/api/polecam/umowa',
  caller: 'anyone',
  throttle: perHour(300),
  query: z.object({ k: z.string().catch(''), pdf: z.string().optional() }),
  body: z.union([sendStep, acceptStep, z.object({ krok: z.undefined().optional() })]),
  async handle(call) {
    const { body, documents, files, query, request } = call
    const referrer = await referrerInZone(call).catch((refusal: unknown) => {
      if (!query.pdf || !(refusal instanceof Refusal)) throw refusal
    })
    // The file opens in a tab of its own: there his zone asks him to sign in.
    if (!referrer) {
      const location = `/polecam/${encodeURIComponent(query.k)}`
      return new Response(null, { status: 302, headers: { location, 'cache-control': 'no-store' } })
    }
    if (request.method === 'GET') {
      const agreement = await readAgreement(documents, referrer)
      const inForce = referrer.umowa?.plikPdf
      if (!query.pdf) return { ...agreement, obowiazujePoprzednia: !!inForce && !agreement.zaakceptowana }
      const wantsInForce = agreement.zaakceptowana || query.pdf === 'obowiazujaca'
      const stored = wantsInForce && inForce && (await readStoredPdf(files, inForce))
      const pdf = stored || (await agreementPdf(documents, referrer, agreement))
      return new Response(new Uint8Array(pdf), {
        headers: {
          'content-type': 'application/pdf',
          'content-disposition': 'inline; filename="umowa.pdf"',
          'cache-control': 'no-store',
        },
      })
    }

    const key = ['agreement', referrer.id] as const
    if (body.krok === 'wyslijKod') {
      await enforceCodePauses(call, key)
      const textWith = (code: string) => translate('server.referrers.agreementSms', { code })
      const doubt = await sendReferrerCode(call, key, referrer, textWith)
      return { message: doubt || say('server.referrers.codeToAccept') }
    }
    if (body.krok !== 'akceptuj') throw new Refusal(400, say('server.wrongInput'))
    await accept(call, referrer, body)
    return { message: say('server.referrers.agreementAccepted') }
  },
})

async function accept(
  call: Call<'anyone', Step>,
  referrer: Stored<ProfilPolecajacego>,
  { kodSms, skrot }: z.output<typeof acceptStep>,
): Promise<void> {
  const { documents, files } = call
  const key = ['agreement', referrer.id] as const
  await countCodeTry(call, key)
  if (!(await isRightCode(call, documents, key, kodSms.trim()))) {
    throw new Refusal(400, say('server.referrers.wrongCode'))
  }
  const read = await readAgreement(documents, referrer)
  if (read.skrot !== skrot || read.status === 'zaakceptowana') throw changedText()

  const kiedy = nowIso()
  const wersja = referrer.umowa?.wersja ?? 1
  const plikPdf = agreementFile(referrer, wersja)
  await files.save(plikPdf, await agreementPdf(documents, referrer, { ...read, zaakceptowana: kiedy }))
  await documents.transaction(async (tx) => {
    const stored = await tx.read<ProfilPolecajacego>([referrersCollection, referrer.id])
    const agreement = await tx.find<StoredAgreement>(agreementPath(referrer.id))
    // The office may have changed the terms, or another page used the code, since the text was read.
    if (!(await isRightCode(call, tx, key, kodSms.trim())) || (stored.umowa?.wersja ?? 1) !== wersja) {
      throw changedText()
    }
    tx.delete(codePath(key))
    tx.set(agreementPath(referrer.id), {
      orgId: referrer.orgId,
      agentUid: referrer.agentUid,
      ...agreement,
      przyjeta: { tresc: read.tresc, skrot, wersja, kiedy },
    })
    tx.update([referrersCollection, referrer.id], {
      ...(stored.noweWynagrodzenie && { wynagrodzenie: stored.noweWynagrodzenie }),
      noweWynagrodzenie: null,
      umowa: { status: 'zaakceptowana', wersja, zaakceptowana: kiedy, plikPdf },
    })
  })
}
