// The Polish values that leads store, with their labels and colours. They are compared as written.
import type { Lead, LeadMeeting } from '../records/lead'
import { foldAccents } from '../texts/foldText'
import { currentLanguage, type Translate, translate } from '../texts/text'

export const statusSprzedana = 'Polisa sprzedana'

/** The statuses that forms and the board offer. "Brak kontaktu" is only ever the outcome of a call or a note. */
export const leadStatuses: readonly string[] = [
  'Nowy',
  'W obsłudze',
  'Kontakt',
  'Umówiony',
  'Spotkanie odbyte',
  statusSprzedana,
  'Niezainteresowany',
  'NIESTANDARDOWY',
]

const openStatuses = leadStatuses.filter((status) => status !== statusSprzedana && status !== 'Niezainteresowany')

/** There is business with him that may still come about. */
export function isOpenStatus(status = ''): boolean {
  return openStatuses.includes(status.trim())
}

const statusKeys = new Map([
  ['Nowy', 'status.new'],
  ['W obsłudze', 'status.inProgress'],
  ['Kontakt', 'status.contact'],
  ['Umówiony', 'status.meeting'],
  ['Spotkanie odbyte', 'status.meetingDone'],
  [statusSprzedana, 'status.sold'],
  ['Niezainteresowany', 'status.notInterested'],
  ['Brak kontaktu', 'status.noContact'],
  ['Rezygnacja', 'status.resigned'],
  ['Archiwum', 'status.archive'],
  ['Gorący lead', 'status.hotLead'],
  ['Zimny lead', 'status.coldLead'],
  ['Oddzwonienie', 'status.callback'],
  ['NIESTANDARDOWY', 'statusFilter.other'],
  // Set by the leads exchange alone.
  ['strefa_wymiany', 'status.listed'],
  ['gielda_glowna', 'status.listed'],
  ['reklamacja', 'status.complaint'],
  ['archiwum', 'status.refunded'],
])

export function statusLabel(status: string | null | undefined, t: Translate = translate): string {
  return labelFrom(statusKeys, status, t)
}

/** What is stored for a status that somebody has typed as his screens name it, in whichever letters. Any other text stays. */
export function typedStatus(text: string): string {
  const typed = foldAccents(text)
  return [...leadStatuses, 'Brak kontaktu'].find((status) => foldAccents(statusLabel(status)) === typed) ?? text
}

const statusDots = new Map([
  ['Nowy', 'bg-new-dot'],
  ['Kontakt', 'bg-contact-dot'],
  ['Umówiony', 'bg-meeting-dot'],
  ['Spotkanie odbyte', 'bg-met-dot'],
  [statusSprzedana, 'bg-sold-dot'],
  ['Niezainteresowany', 'bg-lost-dot'],
  ['Brak kontaktu', 'bg-nocontact-dot'],
  ['Rezygnacja', 'bg-resigned-dot'],
])

/** The class of a lead's status dot. */
export function statusColorClass(status: string | null | undefined): string {
  return statusDots.get(status ?? '') ?? 'bg-handling-dot'
}

/** The entries of the status filter. There every status needs a colour of its own, so "Nowy" is not grey. */
export const leadStatusColors: readonly { status: string; colorClass: string }[] = [
  { status: 'Nowy', colorClass: 'bg-chart-6' },
  { status: 'W obsłudze', colorClass: 'bg-handling-dot' },
  { status: 'Kontakt', colorClass: 'bg-contact-dot' },
  { status: 'Umówiony', colorClass: 'bg-meeting-dot' },
  { status: 'Spotkanie odbyte', colorClass: 'bg-met-dot' },
  { status: 'Brak kontaktu', colorClass: 'bg-nocontact-dot' },
  { status: 'Niezainteresowany', colorClass: 'bg-lost-dot' },
  { status: statusSprzedana, colorClass: 'bg-sold-dot' },
  { status: 'NIESTANDARDOWY', colorClass: 'bg-custom-dot' },
]

/** The score that a change to the status sets. A negative weight lowers the score instead. */
export const statusProgressWeights: Readonly<Record<string, number | undefined>> = {
  Nowy: 10,
  'W obsłudze': 25,
  Kontakt: 40,
  Umówiony: 70,
  'Spotkanie odbyte': 90,
  [statusSprzedana]: 100,
  Niezainteresowany: 0,
  'Brak kontaktu': -15,
}

type Scored = { leadScore?: number; aiSummary?: string }

/** The AI's rating outlasts a step ahead. */
export function scoreAfterStatusChange(lead: Scored, status: string): number {
  const { leadScore: score = 0, aiSummary } = lead
  const weight = statusProgressWeights[status]
  const isRated = !!aiSummary && score > 0 && scoreScale(lead) === 10
  if (typeof weight !== 'number' || (isRated && weight > 0)) return score
  return weight < 0 ? Math.max(0, score + weight) : weight
}

/**
 * What a lead's score is out of. The AI's analysis rates up to 10; a change of status keeps its progress up to 100 in
 * the same field, and there 10 is a lead that has only begun. So a 10 is a rating only beside the AI's summary.
 */
export function scoreScale({ leadScore = 0, aiSummary }: Scored): 10 | 100 {
  return leadScore < 10 || (leadScore === 10 && aiSummary) ? 10 : 100
}

const funnelStages = new Map([
  ['Nowy', 0],
  ['W obsłudze', 0],
  ['Brak kontaktu', 0],
  ['Umówiony', 2],
  ['Spotkanie odbyte', 3],
  [statusSprzedana, 4],
])

/** How far a lead has come, from 0 (not reached yet) to 4 (sold). Every other status means that somebody spoke to him. */
export function etapLejka(status: string | null | undefined): number {
  return funnelStages.get(status ?? '') ?? 1
}

/** The first is the topic of a new meeting. */
export const meetingTypes = [
  'Rozmowa telefoniczna',
  'Spotkanie u klienta',
  'Spotkanie online',
  'Przygotowanie oferty',
  'Podpisanie polisy',
] as const

const meetingTypeKeys = new Map([
  ['Telefon', 'meetingType.phone'],
  ['Rozmowa telefoniczna', 'meetingType.phone'],
  ['Kontakt telefoniczny', 'meetingType.phone'],
  ['Telefon/Spotkanie', 'meetingType.phone'],
  ['Spotkanie', 'meetingType.meeting'],
  ['Spotkanie doradcze', 'meetingType.meeting'],
  ['Spotkanie online', 'meetingType.meetingOnline'],
  ['Spotkanie osobiste', 'meetingType.meetingPersonal'],
  ['Spotkanie u klienta', 'meetingType.meetingClient'],
  ['Spotkanie z klientem', 'meetingType.meetingClient'],
  ['Wysłanie oferty/Email', 'meetingType.emailOffer'],
  ['Email/Oferta', 'meetingType.emailOferta'],
  ['Email', 'meetingType.emailOferta'],
  ['Zadanie', 'meetingType.task'],
  ['Zadanie własne', 'meetingType.task'],
  ['Zadanie cykliczne', 'meetingType.recurringTask'],
  ['Wydarzenie służbowe', 'meetingType.businessEvent'],
  ['Prywatne', 'meetingType.private'],
  ['Przygotowanie oferty', 'meetingType.offerPrep'],
  ['Podpisanie polisy', 'meetingType.policySign'],
])

export function meetingTypeLabel(topic: string | null | undefined, t: Translate = translate): string {
  return labelFrom(meetingTypeKeys, topic, t)
}

/** Within a sentence or as a title: in Polish as it is stored, which says more than the short label. */
export function topicInWords(topic = ''): string {
  return currentLanguage() === 'pl' ? topic : meetingTypeLabel(topic)
}

type Planned = Partial<Pick<LeadMeeting, 'id' | 'kind' | 'topic' | 'source'>>

/** The client is met, and it is no call, task or reminder. Figures, statuses, the history and the calls ask here. */
export function isMeetingWithClient(item: Planned): boolean {
  return isAgreedMeeting(item) || (/spotkanie/i.test(item.topic ?? '') && isTyped(item))
}

/** One of which the client is reminded: a word in what somebody typed is not enough for that. */
export function isAgreedMeeting(item: Planned): boolean {
  const { id = '', kind, topic = '', source } = item
  if (kind) return kind === 'meeting'
  if (source) return false
  // Older polls and appointments from the office's calendar do not say what they are.
  if (kind === undefined && /^(?:poll|slot)_/.test(id)) return !namesCall(topic)
  return /^meetingType\.(?:meeting|policySign)/.test(meetingTypeKeys.get(topic) ?? '')
}

const isTyped = ({ kind, topic = '', source }: Planned) =>
  !kind && !source && !isKnownMeetingType(topic) && !namesCall(topic)

/** Of each language that the app speaks, without accents. A video call is a meeting, and "Beruf" no "Anruf". */
const callWords = new RegExp(
  [
    'tele(?:f|ph)|τηλεφ|телеф|dzwo|an(?:zu)?ruf|ruckruf|zuruck(?:zu)?rufen|callback|chiam(?:a|o)|обад|обажд|звън|κλησ|καλεσ',
    String.raw`(?<!\p{L}|video[ -])(?:phone|call(?:s|ing)?|ruf(?:en?)?|(?:za)?vola(?:t|j|me)?|(?:r)?appeler|appelez?|appel)(?!\p{L})`,
    String.raw`(?<!\p{L})(?:llam(?:ar?|ada|e)|(?:op|terug)?bel(?:len)?|suna(?:ti)?|apel|(?:fel|vissza)?hiv(?:d|ni|as|om|ja)|ara(?:ma|mak|yin)?)(?!\p{L})`,
  ].join('|'),
  'u',
)

/** "Telefon do pana Nowaka", "Call Mr Nowak", "Herrn Nowak anrufen". */
export function namesCall(topic: string): boolean {
  return callWords.test(foldAccents(topic))
}

/** For an appointment with the client whose topic somebody typed. */
export function kindOfTyped(topic: string): LeadMeeting['kind'] {
  return namesCall(topic) ? '' : 'meeting'
}

/** False for a topic that somebody typed, which may hold anything. */
export function isKnownMeetingType(topic: string | null | undefined): boolean {
  return meetingTypeKeys.has(topic ?? '')
}

const historyTypeKeys = new Map([
  ['call', 'sek.zespol.wpis_call'],
  ['email', 'sek.zespol.wpis_email'],
  ['meeting', 'sek.zespol.wpis_meeting'],
  ['sold', 'sek.zespol.wpis_sold'],
  ['status', 'sek.zespol.wpis_status'],
  ['note', 'sek.zespol.wpis_note'],
  ['sms', 'sek.zespol.wpis_sms'],
])

export function historyTypeLabel(type: string | null | undefined, t: Translate = translate): string {
  return t(historyTypeKeys.get(type ?? '') ?? 'sek.zespol.dzialanie')
}

function labelFrom(keys: Map<string, string>, stored: string | null | undefined, t: Translate): string {
  if (!stored) return ''
  const key = keys.get(stored)
  return key ? t(key) : stored
}

export const fixedLeadSources: readonly string[] = [
  'Ręcznie',
  'Polecenie',
  'Facebook',
  'LinkedIn',
  'Strona WWW',
  'Import (Excel)',
]

export const defaultLabelColor = '#3b82f6'

/** The palette of labels: `hex` is what a label stores, `name` the swatch's tooltip. */
export const labelColors: readonly { hex: string; name: string }[] = (
  [
    ['#ef4444', 'sek.labelColors.czerwony'],
    ['#f97316', 'sek.labelColors.pomaranczowy'],
    ['#f59e0b', 'sek.labelColors.bursztynowy'],
    ['#eab308', 'sek.labelColors.zolty'],
    ['#84cc16', 'sek.labelColors.limonkowy'],
    ['#22c55e', 'sek.labelColors.zielony'],
    ['#10b981', 'sek.labelColors.szmaragdowy'],
    ['#14b8a6', 'sek.labelColors.turkusowy'],
    ['#06b6d4', 'sek.labelColors.blekitny'],
    [defaultLabelColor, 'sek.labelColors.niebieski'],
    ['#6366f1', 'sek.labelColors.indygo'],
    ['#8b5cf6', 'sek.labelColors.fioletowy'],
    ['#a855f7', 'sek.labelColors.purpurowy'],
    ['#ec4899', 'sek.labelColors.rozowy'],
    ['#f43f5e', 'sek.labelColors.malinowy'],
    ['#fb923c', 'sek.labelColors.lososiowy'],
    ['#64748b', 'sek.labelColors.stalowy'],
    ['#78716c', 'sek.labelColors.kawowy'],
    ['#0f172a', 'sek.labelColors.granatowy'],
    ['#7c3aed', 'sek.labelColors.winny'],
    ['#b45309', 'sek.labelColors.brazowy'],
    ['#0e7490', 'sek.labelColors.morski'],
    ['#15803d', 'sek.labelColors.ciemnozielony'],
    ['#be123c', 'sek.labelColors.bordo'],
  ] as const
).map(([hex, nameKey]) => ({
  hex,
  get name() {
    return translate(nameKey)
  },
}))

/** The source of clients who were brought along in a spreadsheet. */
export const importSource = 'Import (Excel)'

/** Of clients whose form a business card or a dictated description has filled. */
export const filledSources = ['Wizytówka (AI)', 'Głosowo (AI)'] as const

/** Of clients who were typed into the portfolio. */
export const portfolioSource = 'Portfel (Ręcznie)'

/** One of the sample clients that a new account starts with. */
export function isSampleLead(lead: Pick<Lead, 'isDemo' | 'source'>): boolean {
  return lead.isDemo === true || lead.source === 'DEMO'
}

/** Sample, archived and withheld clients count in no figure, duty or reminder. */
export function isCountedClient(lead: Pick<Lead, 'deleted' | 'isSystemHidden' | 'isDemo' | 'source'>): boolean {
  return !lead.deleted && !lead.isSystemHidden && !isSampleLead(lead)
}

/** What is missing before a lead can be added, as a sentence for the user; null when nothing is. */
export function validateLeadBasics(
  lead: Pick<Lead, 'name' | 'phone' | 'email' | 'clientType'> | null | undefined,
): string | null {
  if (!lead) return translate('sek.constants.brakDanychKlienta')
  if (!lead.name?.trim()) {
    const isCompany = lead.clientType === 'Instytucja'
    return translate(isCompany ? 'sek.constants.nazwaFirmyWymagana' : 'sek.constants.imieWymagane')
  }
  if (!lead.phone && !lead.email) return translate('sek.constants.podajTelefonLubEmail')
  return null
}

const sourceKeys = new Map([
  ['Bez źródła', 'sek.zespol.bezZrodla'],
  ['Ręcznie', 'sek.zespol.zrodloRecznie'],
  ['Głosowo (AI)', 'sek.zespol.zrodloGlosowo'],
  ['Głosowo (Zrzut myśli)', 'sek.zespol.zrodloZrzutMysli'],
  ['Wizytówka (AI)', 'sek.zespol.zrodloWizytowka'],
  ['Telefon do biura', 'sek.zespol.zrodloTelefonBiuro'],
  ['Portfel (Ręcznie)', 'sek.zespol.zrodloPortfel'],
  ['Import (Excel)', 'sek.zespol.zrodloImport'],
  ['Giełda', 'sek.zespol.zrodloGielda'],
  ['Strona www', 'sek.zespol.zrodloStrona'],
  ['Strona WWW', 'addLead.sourceWebsite'],
  ['Polecenie', 'addLead.sourceReferral'],
  ['Rekomendacja', 'sek.zespol.zrodloRekomendacja'],
  ['Klient', 'sek.zespol.zrodloKlient'],
])

/** A source is free text; the app's own ones have a label. */
export function etykietaZrodla(source: string, t: Translate = translate): string {
  const key = sourceKeys.get(source)
  return key ? t(key) : source
}
