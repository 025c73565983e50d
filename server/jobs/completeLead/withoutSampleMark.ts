import { phoneDigits } from '@/core/contact/phoneNumbers'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { isSampleLead } from '@/core/leads/leadVocabulary'
import { sampleClients, sampleInsurer } from '@/core/leads/sampleClients/sampleClientsForLanguage'

const nameAndPhone = ({ name = '', phone = '' }: Pick<LeadFields, 'name' | 'phone'>) =>
  `${String(name).trim()} ${phoneDigits(String(phone))}`

const untouched = new Set(sampleClients().map(nameAndPhone))

/** Whoever was given another name or phone than the sample's is a client. The sample's policy was never sold to him. */
export function withoutSampleMark<T extends LeadFields>(lead: T): T {
  if (!isSampleLead(lead) || untouched.has(nameAndPhone(lead))) return lead
  const { isDemo: _, source, policies, activePolicy, ...rest } = lead
  const isReal = (policy: Policy | null | undefined) => policy?.insurer !== sampleInsurer
  const hadSample = [activePolicy, ...(Array.isArray(policies) ? policies : [])].some((policy) => !isReal(policy))
  return {
    ...rest,
    ...(source !== 'DEMO' && { source }),
    ...(policies && { policies: Array.isArray(policies) ? policies.filter(isReal) : policies }),
    ...(activePolicy && isReal(activePolicy) && { activePolicy }),
    ...(hadSample && { soldAt: '' }),
  } as T
}
