import { z } from 'zod'
import { where } from '@/core/database/documents'
import { foldAccents, slugNazwy } from '@/core/texts/foldText'
import { newId } from '@/core/database/ids'
import { organizationPath, referrerTemplatesCollection } from '@/core/database/paths'
import { isPolicyAspectImposed } from '@/core/people/structurePolicy'
import type { Organization } from '@/core/records/organization'
import type { WzorUmowyPolecajacego } from '@/core/records/referrer'
import { wbudowanyWzorUmowy } from '@/core/referrers/builtInAgreement'
import { brakujacePolaWzoru, maksDlugoscUmowy, obowiazujacyWzor } from '@/core/referrers/referrerAgreement'
import { pelneImie } from '@/core/referrers/referrers'
import { nowIso } from '@/core/time/today'
import { readStoredPdf } from '../../../referrers/agreement'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { mergeTyped, openedWith } from '../../frame/sharedForm'
import { id, mayReadReferrer, referrerFor } from './referrerFor'

const downloadBody = z.object({ akcja: z.literal('pobierzUmowe'), polecajacyId: id })
const typedTemplate = z.object({ tresc: z.string().max(maksDlugoscUmowy * 2) })
const templateBody = typedTemplate.extend({ akcja: z.literal('zapiszWzorUmowy'), ...openedWith(typedTemplate) })
const modeBody = z.object({ akcja: z.literal('ustawFunkcje'), tryb: z.enum(['wszyscy', 'menadzer', 'wylaczone']) })
export const agreementBody = z.discriminatedUnion('akcja', [downloadBody, templateBody, modeBody])

type CallWith<Body extends z.ZodType> = Call<'signed-in', z.output<Body>>

async function download({ body, caller, documents, files }: CallWith<typeof downloadBody>) {
  const referrer = await referrerFor(documents, caller, body.polecajacyId, mayReadReferrer)
  const path = referrer.umowa?.plikPdf
  const pdf = path ? await readStoredPdf(files, path) : null
  if (!pdf) throw new Refusal(400, say('server.unknownFile'))
  return {
    pdfBase64: pdf.toString('base64'),
    nazwa: `umowa-${slugNazwy(foldAccents(pelneImie(referrer))) || 'polecajacy'}.pdf`,
  }
}

/** Managers write the office's template, and whoever works without an office his own. */
async function saveTemplate({ body, caller, documents }: CallWith<typeof templateBody>) {
  const me = caller.actors.at(-1) ?? caller
  if (me.office && !me.manages(me.office)) throw new Refusal(403, say('server.noRight'))
  const tresc = body.tresc.replaceAll('\r\n', '\n')
  if (tresc.length > maksDlugoscUmowy) {
    throw new Refusal(400, say('polecajacy.plikBlad.zaDluga', { n: tresc.length, limit: maksDlugoscUmowy }))
  }
  const missing = brakujacePolaWzoru(tresc)
  if (missing.length > 0) throw new Refusal(400, say('polecajacy.wzorBrakPol', { pola: missing.join(', ') }))

  const whose = me.office ? where('orgId', '==', me.office) : where('agentUid', '==', me.uid)
  return documents.transaction(async (tx) => {
    // Two versions saved at once would otherwise get the same number.
    const turnPath = ['referral_turns', `wzor_${me.office ?? me.uid}`]
    const turn = await tx.find<{ count: number }>(turnPath)
    const stored = await documents.list<WzorUmowyPolecajacego>([referrerTemplatesCollection], [whose])
    const inForce = obowiazujacyWzor(stored)
    const now = { tresc: inForce?.tresc ?? wbudowanyWzorUmowy }
    const { zastapi } = mergeTyped({ tresc }, body, now)
    if (zastapi) return { zastapi }
    const next = Math.max(turn?.count ?? 0, inForce?.wersja ?? 0) + 1
    tx.set(turnPath, { count: next })
    const version: WzorUmowyPolecajacego = {
      orgId: me.office ?? '',
      agentUid: me.office ? '' : me.uid,
      tresc,
      wersja: next,
      utworzono: nowIso(),
    }
    tx.create([referrerTemplatesCollection, newId()], version)
    return { wersja: next }
  })
}

async function setMode({ body: { tryb }, caller, documents }: CallWith<typeof modeBody>) {
  const office = (caller.actors.at(-1) ?? caller).managedOffice
  if (!office) throw new Refusal(403, say('server.noRight'))
  await documents.transaction(async (tx) => {
    const record = await tx.read<Organization>(organizationPath(office))
    if (isPolicyAspectImposed(record, 'polecajacy')) throw new Refusal(403, say('server.referrers.imposed'))
    tx.update(organizationPath(office), {
      polecajacyWylaczone: tryb === 'wylaczone',
      polecajacyTylkoMenadzer: tryb === 'menadzer',
    })
  })
}

export const agreementActions = { download, saveTemplate, setMode }
