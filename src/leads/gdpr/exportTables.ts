// What the export of a client's data prints, and under which names.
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
    subjectDescription: t('policyCategories.subjectDescription'),
  }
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
])

/** Within records: how the system finds, sorts and shows them. */
const internalDetails: ReadonlySet<string> = new Set([
  ...['id', 'klucz', 'leadName', 'url', 'sciezka', 'meta', 'type', 'group', 'source', 'zrodlo', 'isMain'],
  ...['user', 'kto', 'ktoEmail', 'createdBy', 'soldBy', 'performedBy', 'updatedAt', 'resolvedAt', 'sourceDate'],
  ...['day', 'dayOfWeek', 'hourOfDay', 'wynik', 'reminderMinutes', 'lastReview', 'paymentMethod'],
  ...['coTeraz', 'przewodnik', 'braki', 'ocKomunikacyjne', 'osobowa', 'dniNaZgloszenie', 'tryb', 'dlaKlienta'],
  ...['align', 'style', 'subjectB', 'mainHeadline', 'footerCompany'],
])

export function isInternalDetail(field: string): boolean {
  const isInternal = internalDetails.has(field) || gdprExportSkippedFields.has(field)
  return isInternal || /(?:Id|Uid|ReminderDays)$|^commission/.test(field)
}
