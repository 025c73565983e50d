import { z } from 'zod'
import { firstAddress } from '@/core/contact/emails'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { leadPath, organizationPath, referrersCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail, senderName } from '@/core/people/people'
import { isRealOfficeId } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import type { UserProfile } from '@/core/records/user'
import { imieIInicjal } from '@/core/referrers/referrers'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import type { Caller } from '../../../access/caller'
import { mayChangeLeadFields } from '../../../access/leadRights'
import { askClient as linkFor, isStrangersAnswer } from '../../../needs/clientAnswer'
import { say } from '../../../say'
import { sendingBy } from '../../../sendingLimits'
import { sendNow } from '../../../sendNow'
import { leadFor } from '../../frame/leadFor'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { perDay } from '../../frame/throttle'
import type { LeadFields } from '@/core/records/lead'
import { id } from './referrerFor'

const informedBody = z.object({
  akcja: z.literal('oznaczInfoRodo'),
  leadId: id,
  sposob: z.enum(['ustnie', 'sms', 'email']),
})
const questionBody = z.object({ akcja: z.literal('wyslijProsbePotwierdzenia'), leadId: id })
export const dutyBody = z.discriminatedUnion('akcja', [informedBody, questionBody])

const mayChange = (caller: Caller, lead: LeadFields) => mayChangeLeadFields(caller, lead, ['phone'])

async function markInformed(call: Call<'signed-in', z.output<typeof informedBody>>) {
  const lead = await leadFor(call, mayChange)
  await call.documents.update(leadPath(lead.id), { infoRodo: { kiedy: nowIso(), sposob: call.body.sposob } })
}

/** The same mail tells him where we have his number from, so both duties are done with it. */
async function askClient(call: Call<'signed-in', z.output<typeof questionBody>>) {
  const { caller, documents, settings } = call
  const lead = await leadFor(call, mayChange)
  const address = firstAddress(lead.email)
  if (!lead.polecenieId || !address) throw new Refusal(400, say('server.needs.noAddress'))
  if (lead.potwierdzenieEmail?.odpowiedz && !(await isStrangersAnswer(documents, lead.id, address)))
    throw new Refusal(409, say('server.referrers.alreadyAnswered'))

  const agentUid = lead.agentUid || caller.uid
  const [agent, office, referrer] = await Promise.all([
    documents.find<UserProfile>(userPath(agentUid)),
    lead.orgId && isRealOfficeId(lead.orgId) ? documents.find<Organization>(organizationPath(lead.orgId)) : null,
    lead.polecajacyId ? documents.find<ProfilPolecajacego>([referrersCollection, lead.polecajacyId]) : null,
  ])
  const names = {
    agent: senderName(agent) || caller.email,
    biuro: office?.companyName || office?.name || nazwaLubEmail(agent),
    polecajacy: referrer
      ? imieIInicjal(referrer.imie, referrer.nazwisko)
      : translate('polecajacy.polecajacyBezImienia'),
  }
  const token = await linkFor(documents, { kind: 'polecenie', leadId: lead.id, agentUid, address })
  const link = `${settings.PUBLIC_URL}/potwierdzam/${token}`
  const text = (key: string) => escapeHtml(translate(key, names))
  await sendNow(call, {
    message: {
      channel: 'email',
      from: names.agent,
      to: address,
      replyTo: agent?.email,
      subject: translate('server.referrers.questionSubject'),
      html: `<div style="font:15px/1.5 sans-serif">
<p>${text('polecajacy.rodoTekst')}</p>
<p>${text('server.referrers.questionMail')}</p>
<p><a href="${link}">${text('server.referrers.questionLink')}</a></p>
</div>`,
      holdsSecret: true,
    },
    counts: [[['referral-question', lead.id], perDay(3)], sendingBy(caller.uid, 'letters')],
    left(tx) {
      const at = nowIso()
      tx.update(leadPath(lead.id), {
        // Beside an answer that has come meanwhile by an earlier mail.
        'potwierdzenieEmail.wyslano': at,
        ...(!lead.infoRodo?.kiedy && { infoRodo: { kiedy: at, sposob: 'email' } }),
      })
    },
    unsure: (_tx, why) => why,
    cannot: (_tx, why) => why,
  })
}

export const dutyActions = { markInformed, askClient }
