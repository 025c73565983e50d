// What the export of a client's data prints, and under which names.
import { typyZdarzen } from '@/core/claims/claimWording'
import { allSubjectFields } from '@/core/policies/policyCategories'
import type { Translate } from '@/core/text'

/** The basic fields, in the order in which they are printed. */
export function gdprPdfFieldLabels(t: Translate): Record<string, string> {
  return {
    name: t('gdpr.pdf.fields.name'),
    fullName: t('gdpr.pdf.fields.fullName'),
    phone: t('gdpr.pdf.fields.phone'),
    email: t('gdpr.pdf.fields.email'),
    address: t('gdpr.pdf.fields.address'),
    city: t('gdpr.pdf.fields.city'),
    postalCode: t('gdpr.pdf.fields.postalCode'),
    birthdate: t('gdpr.pdf.fields.birthdate'),
    nip: t('gdpr.pdf.fields.nip'),
    companyName: t('gdpr.pdf.fields.companyName'),
    contactPerson: t('gdpr.pdf.fields.contactPerson'),
    clientType: t('gdpr.pdf.fields.clientType'),
    policyType: t('gdpr.pdf.fields.policyType'),
    status: t('gdpr.pdf.fields.status'),
    source: t('gdpr.pdf.fields.source'),
    agentEmail: t('gdpr.pdf.fields.agentEmail'),
    createdAt: t('gdpr.pdf.fields.createdAt'),
    amount: t('gdpr.pdf.fields.amount'),
    needs: t('gdpr.pdf.fields.needs'),
    stickyNote: t('gdpr.pdf.fields.stickyNote'),
    leadScore: t('gdpr.pdf.fields.leadScore'),
  }
}

/** The records and lists, in the order in which they are printed. Others follow under their own names. */
export function gdprPdfSectionTitles(t: Translate): Record<string, string> {
  return {
    policies: t('gdpr.pdf.sections.policies'),
    claims: t('gdpr.pdf.sections.claims'),
    needsAnalyses: t('gdpr.pdf.sections.needsAnalyses'),
    lifeProfile: t('gdpr.pdf.sections.lifeProfile'),
    meetings: t('gdpr.pdf.sections.meetings'),
    calls: t('gdpr.pdf.sections.calls'),
    mails: t('gdpr.pdf.sections.mails'),
    consents: t('gdpr.pdf.sections.consents'),
    zgodaKontakt: t('gdpr.pdf.sections.zgodaKontakt'),
    referrals: t('gdpr.pdf.sections.referrals'),
    panelAccess: t('gdpr.pdf.sections.panelAccess'),
    panelRequests: t('gdpr.pdf.sections.panelRequests'),
    panelPolicies: t('gdpr.pdf.sections.panelPolicies'),
  }
}

/** What stands in the records and lists. Other fields are printed under their own names. */
export function gdprPdfDetailLabels(t: Translate): Record<string, string> {
  return {
    name: t('gdpr.pdf.details.name'),
    insurer: t('gdpr.pdf.details.insurer'),
    product: t('gdpr.pdf.details.product'),
    number: t('gdpr.pdf.details.number'),
    policyCategory: t('gdpr.pdf.details.policyCategory'),
    premium: t('gdpr.pdf.details.premium'),
    paymentFrequency: t('gdpr.pdf.details.paymentFrequency'),
    sumInsured: t('gdpr.pdf.details.sumInsured'),
    startDate: t('gdpr.pdf.details.startDate'),
    endDate: t('gdpr.pdf.details.endDate'),
    scope: t('gdpr.pdf.details.scope'),
    policyStatus: t('gdpr.pdf.details.policyStatus'),
    members: t('gdpr.pdf.details.members'),
    relation: t('gdpr.pdf.details.relation'),
    notes: t('gdpr.pdf.details.notes'),
    soldAt: t('gdpr.pdf.details.soldAt'),
    date: t('gdpr.pdf.details.date'),
    time: t('gdpr.pdf.details.time'),
    endTime: t('gdpr.pdf.details.endTime'),
    topic: t('gdpr.pdf.details.topic'),
    outcome: t('gdpr.pdf.details.outcome'),
    completed: t('gdpr.pdf.details.completed'),
    label: t('gdpr.pdf.details.label'),
    when: t('gdpr.pdf.details.when'),
    birthYear: t('gdpr.pdf.details.birthYear'),
    count: t('gdpr.pdf.details.count'),
    timestamp: t('gdpr.pdf.details.timestamp'),
    sentAt: t('gdpr.pdf.details.sentAt'),
    to: t('gdpr.pdf.details.to'),
    from: t('gdpr.pdf.details.from'),
    subject: t('gdpr.pdf.details.subject'),
    content: t('gdpr.pdf.details.content'),
    channel: t('gdpr.pdf.details.channel'),
    registeredBy: t('gdpr.pdf.details.registeredBy'),
    registeredAt: t('gdpr.pdf.details.registeredAt'),
    towarzystwo: t('gdpr.pdf.details.towarzystwo'),
    numer: t('gdpr.pdf.details.numer'),
    produkt: t('gdpr.pdf.details.produkt'),
    rodzaj: t('gdpr.pdf.details.rodzaj'),
    dataZdarzenia: t('gdpr.pdf.details.dataZdarzenia'),
    opis: t('gdpr.pdf.details.opis'),
    kwoty: t('gdpr.pdf.details.kwoty'),
    terminy: t('gdpr.pdf.details.terminy'),
    polisy: t('gdpr.pdf.details.polisy'),
    poszkodowany: t('gdpr.pdf.details.poszkodowany'),
    imie: t('gdpr.pdf.details.imie'),
    zdarzenia: t('gdpr.pdf.details.zdarzenia'),
    kiedy: t('gdpr.pdf.details.kiedy'),
    createdAt: t('gdpr.pdf.details.createdAt'),
    template: t('gdpr.pdf.details.template'),
    blocks: t('gdpr.pdf.details.blocks'),
    ...Object.fromEntries(allSubjectFields.map(({ key, labelKey }) => [key, t(labelKey)])),
    dodatki: t('gdpr.pdf.details.dodatki'),
    numerProby: t('callTracker.attempt'),
    miejsce: t('szkody.kreator.miejsce'),
    numerSzkodyTU: t('szkody.slowa.numer.majatek'),
    dataZgloszeniaTU: t('szkody.dataZgloszenia'),
    kanalZgloszenia: t('gdpr.pdf.details.kanalZgloszenia'),
    dataDecyzji: t('gdpr.pdf.details.dataDecyzji'),
    dataReklamacji: t('gdpr.pdf.details.dataReklamacji'),
    zamknietoAt: t('gdpr.pdf.details.zamknietoAt'),
    usunacDanePo: t('gdpr.pdf.details.usunacDanePo'),
    zadana: t('gdpr.pdf.details.zadana'),
    wyplacona: t('gdpr.pdf.details.wyplacona'),
    doplata: t('gdpr.pdf.details.doplata'),
    wyplaty: t('szkody.wyplaty.tytul'),
    kwota: t('szkody.wyplaty.kwota'),
    zgodaMedyczna: t('szkody.zdarzenie.zgoda'),
    medyczne: t('gdpr.pdf.details.medyczne'),
    rozpoznanie: t('gdpr.pdf.details.rozpoznanie'),
    dniSzpitala: t('szkody.wykrywacz.dni'),
    data: t('gdpr.pdf.details.date'),
    typ: t('gdpr.pdf.details.rodzaj'),
    nazwa: t('gdpr.pdf.details.subject'),
    temat: t('gdpr.pdf.details.topic'),
    tekst: t('gdpr.pdf.details.content'),
    tresc: t('gdpr.pdf.details.content'),
    pora: t('gdpr.pdf.details.pora'),
    pola: t('gdpr.pdf.details.label'),
    polisa: t('deadlines.policyGeneric'),
    klient: t('deadlines.openClient'),
    category: t('gdpr.pdf.details.policyCategory'),
    utworzono: t('gdpr.pdf.details.createdAt'),
    zatwierdzono: t('gdpr.pdf.details.zatwierdzono'),
    zgoda: t('gdpr.pdf.details.zgoda'),
    jest: t('gdpr.pdf.details.zgoda'),
    telefon: t('gdpr.pdf.fields.phone'),
    adres: t('gdpr.pdf.fields.address'),
    zaproszenieWygasa: t('gdpr.pdf.details.zaproszenieWygasa'),
    ostatnioAt: t('gdpr.pdf.details.ostatnioAt'),
    od: t('gdpr.pdf.details.startDate'),
    do: t('gdpr.pdf.details.endDate'),
    suma: t('gdpr.pdf.details.sumInsured'),
    skladka: t('gdpr.pdf.details.premium'),
    osoby: t('gdpr.pdf.details.members'),
    wysylki: t('gdpr.pdf.details.sentAt'),
    kanal: t('gdpr.pdf.details.channel'),
    potwierdzenieKlienta: t('gdpr.pdf.details.potwierdzenieKlienta'),
    clientIdentity: t('addLead.association'),
    message: t('gdpr.pdf.details.message'),
    premiumType: t('gdpr.pdf.details.paymentFrequency'),
    lat: t('gdpr.pdf.details.lat'),
    lng: t('gdpr.pdf.details.lng'),
  }
}

const analysisLabels: Record<string, string> = {
  score: 'gdpr.pdf.fields.leadScore',
  next_move: 'leadCard.siNextStep',
  opener: 'leadCard.siOpener',
  avoid: 'leadCard.siAvoid',
  cross_sell: 'leadCard.siCrossSell',
  behavior: 'leadCard.siBehavior',
  psychology: 'leadCard.siProfile',
  obstacle: 'leadCard.siProfile',
  draft_sms: 'gdpr.pdf.details.template',
  temperature: 'gdpr.pdf.fields.status',
  urgency: 'raporty.priority',
}

/** What the analysis of a client calls its parts on his card. */
export function analysisLabel(part: string, t: Translate): string {
  return analysisLabels[part] ? t(analysisLabels[part]) : part
}

/** Codes within records, by their field. */
export const gdprPdfWords: Record<string, Record<string, string | undefined> | undefined> = {
  outcome: { odebral: 'lead.callAnswered', nieodebral: 'lead.callMissed', oddzwoni: 'lead.callCallBack' },
  typ: {
    ...typyZdarzen,
    szkoda: 'panelKlienta.prosba.szkoda',
    kontakt: 'panelKlienta.prosba.kontakt',
    spotkanie: 'panelKlienta.prosba.spotkanie',
    zdarzenie: 'panelKlienta.prosba.zdarzenie',
    ocena: 'panelKlienta.prosba.ocena',
    potrzeba: 'panelKlienta.prosba.potrzeba',
    pytanie: 'panelKlienta.prosba.pytanie',
  },
  pora: {
    rano: 'panelKlienta.pora.rano',
    poludnie: 'panelKlienta.pora.poludnie',
    popoludnie: 'panelKlienta.pora.popoludnie',
    dowolnie: 'panelKlienta.pora.dowolnie',
  },
  status: {
    aktywny: 'panelKlienta.status.aktywny',
    wstrzymany: 'panelKlienta.status.wstrzymany',
    zaproszony: 'panelKlienta.status.zaproszony',
    nowa: 'panelKlienta.st.nowa',
    zobaczona: 'panelKlienta.st.zobaczona',
    w_przygotowaniu: 'panelKlienta.st.wPrzygotowaniu',
    gotowa: 'panelKlienta.st.gotowa',
    zalatwiona: 'panelKlienta.st.zalatwiona',
    sent: 'gdpr.pdf.details.sentAt',
    error: 'gdpr.pdf.details.niewyslane',
  },
  kanal: { email: 'gdpr.pdf.fields.email', papier: 'gdpr.channelPaper' },
}

/** Internal fields, never printed. */
export const gdprExportSkippedFields: ReadonlySet<string> = new Set([
  'id',
  'isAiJSON',
  'isSystemHidden',
  'deleted',
  'documents',
  'orgId',
  'basePrice',
  'agentUid',
  'revealedToManager',
  'isPinned',
  'partnerReady',
  'followUpLater',
  'notInterestedReason',
  'osintEvidence',
  'osintReport',
  'osintScore',
  'osintReliability',
  'gdprAnonymized',
  'gdprAnonymizedAt',
  'gdprAnonymizedBy',
  // Repeated elsewhere in the export.
  'marketListing',
  'panelKlienta',
  'szkodySkrot',
  'analizaPotrzeb',
  'labelIds',
  'geocodeStatus',
  'validUntil',
])

/** Within records: how the system finds, sorts and shows them. */
const internalDetails: ReadonlySet<string> = new Set([
  ...['id', 'klucz', 'leadName', 'url', 'sciezka', 'meta', 'type', 'group', 'source', 'zrodlo', 'isMain'],
  ...['user', 'kto', 'ktoEmail', 'createdBy', 'soldBy', 'performedBy', 'updatedAt', 'resolvedAt', 'sourceDate'],
  ...['day', 'dayOfWeek', 'hourOfDay', 'wynik', 'reminderMinutes', 'lastReview', 'paymentMethod'],
  ...['coTeraz', 'przewodnik', 'braki', 'ocKomunikacyjne', 'osobowa', 'dniNaZgloszenie', 'tryb', 'dlaKlienta'],
  ...['ocena', 'wybrana', 'cytat', 'waluta', 'ostatniaWyplata', 'zakres', 'wersjaTekstu', 'zaproszen', 'inicjal'],
  ...['align', 'style', 'subjectB', 'mainHeadline', 'footerCompany'],
])

export function isInternalDetail(field: string): boolean {
  const isInternal = internalDetails.has(field) || gdprExportSkippedFields.has(field)
  return isInternal || /(?:Id|Uid|ReminderDays)$|^commission/.test(field)
}
