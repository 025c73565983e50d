// The fields of the form in which a director sets his structure's policy.
import type { StawkiProwizji } from '@/core/records/organization'
import { commissionRateKeys } from '@/core/people/structurePolicy'

type Rate = keyof StawkiProwizji

/** The options that show each office's compliance, with the aspect that judges it. */
export const aspektyPolitykiStruktury = {
  wymagaj2FA: '2fa',
  ochronaNazwisk: 'ochrona',
  polecajacy: 'polecajacy',
} as const

/** All eight rates as texts for the form, from a policy or from a user's own settings. */
export function stawkiStartowePolityki(source?: Partial<Record<Rate, string | number | null>> | null): StawkiProwizji {
  const rates = commissionRateKeys.map((rate) => [rate, String(source?.[rate] || '0')])
  return Object.fromEntries(rates) as Record<Rate, string>
}
