import { arrayUnion, removeField, type Stored, type Writer } from '@/core/database/documents'
import { areSlipsApart, firstAddress } from '@/core/contact/emails'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { foldAccents, slugNazwy } from '@/core/texts/foldText'
import type { WersjaApk } from '@/core/needs/needsDocument'
import { needsAnalysesCollection } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { askClient } from '../../../needs/clientAnswer'
import { needsPdf } from '../../../needs/needsPdf'
import { say } from '../../../say'
import { sendingBy } from '../../../sendingLimits'
import { sendNow } from '../../../sendNow'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'

export function needsFileName({ dane, wersja }: WersjaApk): string {
  return `analiza-potrzeb-${slugNazwy(foldAccents(dane.klient.imieNazwisko)) || 'klient'}-${wersja}.pdf`
}

/** Mails the document with a link by which the client confirms that he has it. */
export async function sendVersion(
  call: Call<'signed-in'>,
  { id: leadId, email }: Pick<Lead, 'id' | 'email'>,
  version: Stored<WersjaApk>,
) {
  const { documents, settings, caller } = call
  const adres = firstAddress(email)
  if (!adres) throw new Refusal(400, say('server.needs.noAddress'))
  const content = await needsPdf(version)
  const { agent, klient } = version.dane
  const token = await askClient(documents, {
    kind: 'apk',
    leadId,
    agentUid: caller.uid,
    address: adres,
    versionId: version.id,
  })
  const link = `${settings.PUBLIC_URL}/potwierdzam/${token}`
  const text = (key: string) => escapeHtml(translate(key, { client: klient.imieNazwisko, agent: agent.imieNazwisko }))
  const former = version.wysylki?.findLast((delivery) => delivery.adres)?.adres
  function note(tx: Writer, how: { niepewna?: true } = {}) {
    noteDelivery(tx, version.id, { kanal: 'email', kiedy: nowIso(), adres, ...how })
    // Who has confirmed at a mistyped address was a stranger. Once it went to the right one, it was the client.
    if (former && areSlipsApart(former, adres))
      tx.update([needsAnalysesCollection, version.id], { potwierdzenieKlienta: removeField() })
  }
  await sendNow(call, {
    message: {
      channel: 'email',
      from: agent.imieNazwisko,
      to: adres,
      replyTo: caller.email,
      subject: translate('server.needs.mailSubject'),
      html: `<div style="font:15px/1.5 sans-serif">
<p>${text('server.needs.mailText')}</p>
<p><a href="${link}">${text('server.needs.mailConfirm')}</a></p>
<p>${text('server.needs.mailSignature')}</p>
</div>`,
      attachments: [{ filename: needsFileName(version), content, contentType: 'application/pdf' }],
      holdsSecret: true,
    },
    counts: [sendingBy(caller.uid, 'letters')],
    left: (tx) => note(tx),
    unsure(tx, why) {
      note(tx, { niepewna: true })
      return why
    },
    cannot: (_tx, why) => why,
  })
  return { kanal: 'email', adres }
}

export function noteDelivery(writer: Writer, id: string, delivery: WersjaApk['wysylki'][number]): void {
  writer.update([needsAnalysesCollection, id], { wysylki: arrayUnion(delivery) })
}
