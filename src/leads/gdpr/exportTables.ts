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
])
