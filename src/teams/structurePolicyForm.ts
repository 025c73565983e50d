// The fields of the form in which a director sets his structure's policy.
import type { StawkiProwizji } from '@/core/records/organization'
import { commissionRateKeys } from '@/core/structurePolicy'

type Rate = keyof StawkiProwizji

interface RateGroup {
  key: string
  labelKey: string
  fields: readonly { field: Rate; labelKey: string }[]
}

export const grupyStawekProwizji: readonly RateGroup[] = [
  {
    key: 'indywidualne',
    labelKey: 'portfolio.individual',
    fields: [
      { field: 'commissionPercent', labelKey: 'settings.commissionPercent' },
      { field: 'bonusUpfront', labelKey: 'settings.bonusPercent' },
      { field: 'inkasoPercent', labelKey: 'settings.inkasoPercent' },
      { field: 'inkasoBonus', labelKey: 'settings.inkasoBonus' },
    ],
  },
  {
    key: 'grupowe',
    labelKey: 'settings.groupCorporate',
    fields: [
      { field: 'groupCommissionPercent', labelKey: 'settings.commissionPercent' },
      { field: 'groupBonusUpfront', labelKey: 'settings.bonusPercent' },
      { field: 'groupInkasoPercent', labelKey: 'settings.inkasoPercent' },
      { field: 'groupInkasoBonus', labelKey: 'settings.inkasoBonus' },
    ],
  },
]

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
