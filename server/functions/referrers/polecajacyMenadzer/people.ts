import { z } from 'zod'
import { toLowerTrimmed } from '@/core/contact/emails'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { newId } from '@/core/database/ids'
import { organizationPath, referrersCollection, referrerTemplatesCollection, userPath } from '@/core/database/paths'
import { senderName } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import { trybPolecajacych } from '@/core/people/structurePolicy'
import { normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import type { Organization } from '@/core/records/organization'
import type { ProfilPolecajacego, WynagrodzeniePolecajacego, WzorUmowyPolecajacego } from '@/core/records/referrer'
import type { UserProfile } from '@/core/records/user'
import { where } from '@/core/database/documents'
import { wbudowanyWzorUmowy } from '@/core/referrers/builtInAgreement'
import { obowiazujacyWzor } from '@/core/referrers/referrerAgreement'
import {
  adresStrefyPolecajacego,
  limityPol,
  typyWynagrodzenia,
  walidujWynagrodzenie,
  warunkiWyplaty,
} from '@/core/referrers/referrers'
import { rewardValue } from '@/core/referrers/referrerTerms'
import { oczyscTekst, przytnij } from '@/core/texts/textTools'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { agreementPath, agreementStatusOf, type StoredAgreement } from '../../../referrers/agreement'
import { officeOfReferrer } from '../../../referrers/officeOfReferrer'
import { personErrors, refuseFields } from '../../../referrers/referredContact'
import { newZoneCode } from '../../../referrers/zoneCode'
import { say } from '../../../say'
import { type Sending, sendNow } from '../../../sendNow'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { mergeTyped, openedWith } from '../../frame/sharedForm'
import { perDay } from '../../frame/throttle'
import { id, referrerFor, typed } from './referrerFor'

const person = { imie: typed, nazwisko: typed, telefon: typed, email: typed, firma: typed, nip: typed }
const wynagrodzenie = z.object({
  typ: typed,
  wartosc: z.union([z.string().max(40), z.number()]).nullish(),
  warunek: typed,
  opis: typed,
})

const addBody = z.object({
  akcja: z.literal('dodaj'),
  /** Drawn by the form: sent once more, because the answer was lost, it makes no second referrer. */
  id: z.uuid().optional(),
  ...person,
  agentUid: z.string().max(200).nullish(),
  wynagrodzenie,
})
const editBody = z.object({
  akcja: z.literal('edytuj'),
  polecajacyId: id,
  ...person,
  ...openedWith(z.object(person)),
})
const termsBody = z.object({ akcja: z.literal('zmienWynagrodzenie'), polecajacyId: id, wynagrodzenie })
const statusBody = z.object({ akcja: z.enum(['wstrzymaj', 'wznow', 'zakoncz']), polecajacyId: id })
const invitationBody = z.object({
  akcja: z.literal('wyslijZaproszenie'),
  polecajacyId: id,
  kanaly: z.array(z.enum(['sms', 'email'])).min(1),
})
export const peopleBody = z.discriminatedUnion('akcja', [addBody, editBody, termsBody, statusBody, invitationBody])

type CallWith<Body extends z.ZodType> = Call<'signed-in', z.output<Body>>

function checkedPerson(given: Record<keyof typeof person, string>) {
  return {
    errors: personErrors(given),
    person: {
      imie: oczyscTekst(given.imie),
      nazwisko: oczyscTekst(given.nazwisko),
      telefon: normalizujTelefonPl(given.telefon) ?? '',
      email: toLowerTrimmed(given.email),
      firma: przytnij(oczyscTekst(given.firma), limityPol.firma),
      nip: przytnij(given.nip, limityPol.nip),
    },
  }
}

const termsTexts = {
  typ: 'polecajacy.wybierzForme',
  opis: 'polecajacy.opisBlad',
  wartosc: 'polecajacy.wartoscBlad',
}

function checkedTerms(given: z.output<typeof wynagrodzenie>) {
  const typ = typyWynagrodzenia.find((type) => type === given.typ)!
  const terms = {
    typ,
    wartosc: typ === 'indywidualne' ? 0 : (rewardValue({ typ, wartosc: given.wartosc ?? '' }) ?? NaN),
    warunek: warunkiWyplaty.find((condition) => condition === given.warunek) ?? 'po_oplaceniu_1_skladki',
    opis: given.typ === 'indywidualne' ? przytnij(oczyscTekst(given.opis), limityPol.opisWynagrodzenia) : '',
  } satisfies WynagrodzeniePolecajacego
  const wrong = Object.keys(walidujWynagrodzenie(terms)) as (keyof typeof termsTexts)[]
  return { terms, errors: Object.fromEntries(wrong.map((name) => [name, say(termsTexts[name])])) }
}

async function add({ body, caller, documents }: CallWith<typeof addBody>) {
  const me = caller.actors.at(-1) ?? caller
  const office = me.office ? await documents.find<Organization>(organizationPath(me.office)) : null
  const mode = trybPolecajacych(office)
  const isManager = me.manages(me.office ?? undefined)
  if (mode === 'wylaczone') throw new Refusal(403, say('server.referrers.switchedOff'))
  if (mode === 'menadzer' && !isManager) throw new Refusal(403, say('server.referrers.managerAdds'))

  const { person: data, errors } = checkedPerson(body)
  const { terms, errors: termsErrors } = checkedTerms(body.wynagrodzenie)
  refuseFields({ ...errors, ...termsErrors })

  let agent = { agentUid: me.uid, agentEmail: me.email }
  if (body.agentUid && body.agentUid !== me.uid) {
    const chosen = await documents.find<UserProfile>(userPath(body.agentUid))
    if (!isManager || !chosen || chosen.isBlocked || officeIdOf(chosen) !== me.office) {
      throw new Refusal(403, say('server.noRight'))
    }
    agent = { agentUid: chosen.id, agentEmail: toLowerTrimmed(chosen.email) }
  }

  const whose = me.office ? where('orgId', '==', me.office) : where('agentUid', '==', me.uid)
  const templates = await documents.list<WzorUmowyPolecajacego>([referrerTemplatesCollection], [whose])
  const referrer: ProfilPolecajacego = {
    ...data,
    ...agent,
    orgId: me.orgId,
    status: 'aktywny',
    wynagrodzenie: terms,
    umowa: { status: 'do_akceptacji', wersja: 1 },
    kod: newZoneCode(),
    utworzono: nowIso(),
  }
  const agreement: StoredAgreement = {
    orgId: me.orgId,
    agentUid: agent.agentUid,
    wzor: obowiazujacyWzor(templates)?.tresc ?? wbudowanyWzorUmowy,
  }
  const newReferrerId = body.id ?? newId()
  const known = await documents.find<ProfilPolecajacego>([referrersCollection, newReferrerId])
  if (known) {
    // Two windows with one half-filled form have made two people of it.
    const isSame = (['imie', 'nazwisko', 'telefon'] as const).every((name) => known[name] === referrer[name])
    return isSame ? { id: newReferrerId } : { zapisanoInnego: true }
  }
  await documents.batch((batch) => {
    batch.create([referrersCollection, newReferrerId], referrer)
    batch.create(agreementPath(newReferrerId), agreement)
  })
  return { id: newReferrerId }
}

function demandGoingOn({ status }: ProfilPolecajacego): void {
  if (status === 'zakonczony') throw new Refusal(409, say('server.referrers.ended'))
}

async function edit({ body, caller, documents }: CallWith<typeof editBody>) {
  const { person: data, errors } = checkedPerson(body)
  const przed = body.przed && checkedPerson(body.przed).person
  return documents.transaction(async (tx) => {
    const referrer = await referrerFor(tx, caller, body.polecajacyId)
    demandGoingOn(referrer)
    refuseFields(errors)
    const stored = checkedPerson(z.object(person).parse(referrer)).person
    const { merged, zastapi } = mergeTyped(data, { przed, pokazane: body.pokazane }, stored)
    if (zastapi) return { zastapi }
    tx.update([referrersCollection, body.polecajacyId], merged)
  })
}

/** What he has accepted holds until he accepts the new terms; what he never accepted is simply replaced. */
async function changeTerms({ body, caller, documents }: CallWith<typeof termsBody>) {
  const { terms, errors } = checkedTerms(body.wynagrodzenie)
  await documents.transaction(async (tx) => {
    const referrer = await referrerFor(tx, caller, body.polecajacyId)
    demandGoingOn(referrer)
    refuseFields(errors)
    const hasAccepted = !!referrer.umowa?.zaakceptowana
    tx.update([referrersCollection, referrer.id], {
      ...(hasAccepted ? { noweWynagrodzenie: terms } : { wynagrodzenie: terms }),
      'umowa.wersja': (referrer.umowa?.wersja ?? 1) + 1,
      'umowa.status': hasAccepted ? 'do_ponownej_akceptacji' : agreementStatusOf(referrer),
    })
  })
}

async function changeStatus({ body, caller, documents }: CallWith<typeof statusBody>) {
  await documents.transaction(async (tx) => {
    const referrer = await referrerFor(tx, caller, body.polecajacyId)
    demandGoingOn(referrer)
    const isWaited = referrer.zaproszenie && !referrer.ostatnieLogowanie
    const status = {
      wstrzymaj: 'wstrzymany',
      wznow: referrer.status !== 'wstrzymany' ? referrer.status : isWaited ? 'zaproszony' : 'aktywny',
      zakoncz: 'zakonczony',
    }[body.akcja]
    tx.update([referrersCollection, referrer.id], { status })
  })
}

const mostInvitationsADay = 50

async function invite(call: CallWith<typeof invitationBody>) {
  const { body, caller, documents, settings } = call
  const referrer = await referrerFor(documents, caller, body.polecajacyId)
  demandGoingOn(referrer)
  if (referrer.status === 'wstrzymany') throw new Refusal(409, say('server.referrers.paused'))
  const { name, agent } = await officeOfReferrer(documents, referrer)
  const sender = agent ? senderName(agent) : name
  const link = adresStrefyPolecajacego(referrer.kod ?? '', settings.PUBLIC_URL)
  const { telefon, email, zaproszenie } = referrer
  const messages = {
    sms: telefon && {
      channel: 'sms' as const,
      to: telefon,
      text: translate('server.referrers.invitationSms', { sender, link }),
      id: `referrer ${referrer.id} ${telefon} ${zaproszenie?.kiedy}`,
    },
    email: email && {
      channel: 'email' as const,
      from: sender,
      to: email,
      replyTo: agent?.email,
      subject: translate('server.referrers.invitationSubject'),
      html: `<div style="font:15px/1.5 sans-serif">
<p>${escapeHtml(translate('server.referrers.invitationText', { name: referrer.imie, sender }))}</p>
<p><a href="${link}">${link}</a></p></div>`,
    },
  }
  // They cost the sender nothing and go to any number that he enters as a referrer's. Both messages count once.
  let counts: Sending<void>['counts'] = [
    [['referrer-invitations', referrer.id], perDay(10)],
    [['referrer-invitations-by', caller.uid], perDay(mostInvitationsADay)],
  ]
  const wyslano = { sms: false, email: false }
  const faults: Partial<Record<keyof typeof messages, Refusal>> = {}
  for (const channel of ['sms', 'email'] as const) {
    const message = body.kanaly.includes(channel) && messages[channel]
    if (!message) continue
    await sendNow(call, {
      message,
      counts,
      left() {
        wyslano[channel] = true
        counts = []
      },
      unsure(_tx, why) {
        faults[channel] = why
        counts = []
      },
      cannot(_tx, why) {
        faults[channel] = why
      },
    })
  }
  if (!wyslano.sms && !wyslano.email) {
    const { status, message } = faults.sms ?? faults.email ?? new Refusal(400, say('server.referrers.noChannel'))
    const more = faults.email && faults.email.message !== message ? ` ${faults.email.message}` : ''
    throw new Refusal(status, message + more)
  }
  await documents.transaction(async (tx) => {
    const stored = await tx.read<ProfilPolecajacego>([referrersCollection, referrer.id])
    const isWaited = stored.status === 'aktywny' && !stored.ostatnieLogowanie
    tx.update([referrersCollection, referrer.id], {
      zaproszenie: { kiedy: nowIso() },
      ...(isWaited && { status: 'zaproszony' }),
    })
  })
  return { wyslano, bledy: { sms: faults.sms?.message, email: faults.email?.message } }
}

export const peopleActions = { add, edit, changeTerms, changeStatus, invite }
