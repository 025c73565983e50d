// What a structure of offices imposes on them. Anything malformed reads as not imposed.
import { czyOchronaDanych } from '../leads/maskLead'
import { policyCategoryIds } from '../policies/policyCategories'
import type {
  AgentAddingMode,
  Organization,
  PolitykaStruktury,
  ReferrerPolicyMode,
  StawkiProwizji,
} from '../records/organization'
import type { FinancialPreferences, UserProfile } from '../records/user'
import { kluczMiesiaca, zakresMiesiaca } from '../time/periods'
import type { Moment } from '../time/readTimes'

type Office = Partial<Organization> | null | undefined

export const commissionRateKeys: readonly (keyof StawkiProwizji)[] = [
  'commissionPercent',
  'bonusUpfront',
  'inkasoPercent',
  'inkasoBonus',
  'groupCommissionPercent',
  'groupBonusUpfront',
  'groupInkasoPercent',
  'groupInkasoBonus',
]

interface RateGroup {
  key: string
  labelKey: string
  fields: readonly { field: keyof StawkiProwizji; labelKey: string }[]
}

/** The rates as the forms show them. */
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

export const agentAddingModes: readonly AgentAddingMode[] = ['zatwierdza', 'dyrektor']
export const referrerPolicyModes: readonly ReferrerPolicyMode[] = ['wszyscy', 'menadzer', 'wylaczone']

const highestRate = 1000

/** The shortest text of a percentage with up to two decimals, or null. */
export function normalizeRateText(value: unknown): string | null {
  if (typeof value !== 'string' && typeof value !== 'number') return null
  const text = String(value).trim().replace(',', '.')
  return /^\d{1,4}(\.\d{1,2})?$/.test(text) && Number(text) <= highestRate ? String(Number(text)) : null
}

/** All eight rates, or null when any is missing or wrong. */
export function normalizeCommissionRates(rates: unknown): StawkiProwizji | null {
  const given = fieldsOf(rates)
  const normalized = {} as StawkiProwizji
  for (const key of commissionRateKeys) {
    const rate = normalizeRateText(given[key])
    if (rate === null) return null
    normalized[key] = rate
  }
  return normalized
}

export function normalizeStructurePolicy(policy: unknown): PolitykaStruktury {
  const given = fieldsOf(policy)
  const sold: unknown[] = Array.isArray(given.rodzajeSprzedazy) ? given.rodzajeSprzedazy : []
  const categories = policyCategoryIds.filter((id) => sold.includes(id))
  return {
    wymagaj2FA: given.wymagaj2FA === true || null,
    ochronaNazwisk: typeof given.ochronaNazwisk === 'boolean' ? given.ochronaNazwisk : null,
    polecajacy: referrerPolicyModes.find((mode) => mode === given.polecajacy) ?? null,
    stawki: normalizeCommissionRates(given.stawki),
    dodawanieAgentow: agentAddingModes.find((mode) => mode === given.dodawanieAgentow) ?? null,
    rodzajeSprzedazy: categories.length > 0 ? categories : null,
    ofertaKlienta: typeof given.ofertaKlienta === 'object' ? given.ofertaKlienta : null,
  }
}

function fieldsOf(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? { ...value } : {}
}

const aspectFields = {
  '2fa': 'wymagaj2FA',
  ochrona: 'ochronaNazwisk',
  polecajacy: 'polecajacy',
  stawki: 'stawki',
  dodawanie: 'dodawanieAgentow',
} as const

export type PolicyAspect = keyof typeof aspectFields | 'rodzaje'

export function isPolicyAspectImposed(office: Office, aspect: PolicyAspect): boolean {
  const policy = office?.politykaStruktury
  if (aspect === 'rodzaje') return Array.isArray(policy?.rodzajeSprzedazy) && policy.rodzajeSprzedazy.length > 0
  return aspect in aspectFields && normalizeStructurePolicy(policy)[aspectFields[aspect]] !== null
}

/** Null where the aspect is not imposed, else whether the office's own setting agrees. */
export type ZgodnoscBiura = Record<'2fa' | 'ochrona' | 'polecajacy' | 'rodzaje', boolean | null>

export function comparePolicyCompliance(office: Office, policy: unknown): ZgodnoscBiura {
  const { wymagaj2FA, ochronaNazwisk, polecajacy, rodzajeSprzedazy } = normalizeStructurePolicy(policy)
  return {
    '2fa': wymagaj2FA && office?.require2FA === true,
    ochrona: ochronaNazwisk === null ? null : czyOchronaDanych(office) === ochronaNazwisk,
    polecajacy: polecajacy && trybPolecajacych(office) === polecajacy,
    // Offices take imposed categories over by themselves.
    rodzaje: rodzajeSprzedazy && true,
  }
}

export function getImposedCommissionRates(office: Office): StawkiProwizji | null {
  return normalizeCommissionRates(office?.politykaStruktury?.stawki)
}

export function getImposedAgentAdding(office: Office): AgentAddingMode | null {
  return normalizeStructurePolicy(office?.politykaStruktury).dodawanieAgentow
}

/** The user's own parameters, with the structure's rates laid over them. */
export function getEffectiveFinancialPreferences(
  user: Pick<UserProfile, 'financialPreferences'> | null | undefined,
  office: Office,
): FinancialPreferences {
  const own = user?.financialPreferences ?? {}
  const imposed = getImposedCommissionRates(office)
  return imposed ? { ...own, ...imposed } : own
}

export function getStructureName(office: Office): string {
  return office?.politykaStruktury?.nazwa || ''
}

export function trybPolecajacych(office: Office): ReferrerPolicyMode {
  if (office?.polecajacyWylaczone === true) return 'wylaczone'
  return office?.polecajacyTylkoMenadzer === true ? 'menadzer' : 'wszyscy'
}

export function czyPolecajacyWlaczone(office: Office): boolean {
  return trybPolecajacych(office) !== 'wylaczone'
}

/** The office's commission in percent, now or in the month of that moment; null when none is set. */
export function stawkaBiura(office: Office, then?: Moment): number | null {
  const former = office?.dawneStawkiProwizji ?? {}
  const month = then === undefined ? '' : kluczMiesiaca(then)
  const last =
    month &&
    Object.keys(former)
      .sort()
      .find((until) => until >= month)
  const rate = last ? former[last] : office?.stawkaProwizjiBiura
  return typeof rate === 'number' && rate >= 0 && rate <= 100 ? rate : null
}

/**
 * What an office notes when its rate changes. The one before stays the rate of every month that is over, unless it was set
 * in this one: then it was a slip.
 */
export function formerRates(
  office: Office,
  now: Moment = Date.now(),
): Pick<Organization, 'dawneStawkiProwizji' | 'stawkaProwizjiOd'> {
  const [rate, former] = [stawkaBiura(office), office?.dawneStawkiProwizji]
  const stawkaProwizjiOd = kluczMiesiaca(now)
  const lastMonth = kluczMiesiaca(zakresMiesiaca(now, -1).od)
  const isOfThisMonth = office?.stawkaProwizjiOd === stawkaProwizjiOd || former?.[lastMonth] !== undefined
  if (rate === null || isOfThisMonth) return { stawkaProwizjiOd }
  return { stawkaProwizjiOd, dawneStawkiProwizji: { ...former, [lastMonth]: rate } }
}
