import type { Policy, PolicyCategoryId, PolicySubject } from '../records/policy'
import { foldAccents } from '../texts/foldText'
import { type Translate, translate, translateInto } from '../texts/text'

type Subject = 'person' | 'vehicle' | 'property' | 'travel' | 'company' | 'generic'

export interface PolicyCategory {
  id: PolicyCategoryId
  subject: Subject
  labelKey: string
  membersLabelKey: string
}

const insured = 'policyCategories.membersInsured'
const drivers = 'policyCategories.membersDrivers'
const owners = 'policyCategories.membersOwners'
const travelers = 'policyCategories.membersTravelers'
const employees = 'policyCategories.membersEmployees'

/** Every list, filter and choice shows the categories in this order. */
export const policyCategoryCatalog: readonly PolicyCategory[] = [
  { id: 'life', subject: 'person', labelKey: 'policyCategories.life', membersLabelKey: insured },
  { id: 'health', subject: 'person', labelKey: 'policyCategories.health', membersLabelKey: insured },
  { id: 'accident', subject: 'person', labelKey: 'policyCategories.accident', membersLabelKey: insured },
  { id: 'motor', subject: 'vehicle', labelKey: 'policyCategories.motor', membersLabelKey: drivers },
  { id: 'property', subject: 'property', labelKey: 'policyCategories.property', membersLabelKey: owners },
  { id: 'travel', subject: 'travel', labelKey: 'policyCategories.travel', membersLabelKey: travelers },
  { id: 'liability', subject: 'generic', labelKey: 'policyCategories.liability', membersLabelKey: insured },
  { id: 'business', subject: 'company', labelKey: 'policyCategories.business', membersLabelKey: insured },
  { id: 'group', subject: 'company', labelKey: 'policyCategories.group', membersLabelKey: employees },
  { id: 'transport', subject: 'company', labelKey: 'policyCategories.transport', membersLabelKey: insured },
  { id: 'agri', subject: 'property', labelKey: 'policyCategories.agri', membersLabelKey: owners },
  { id: 'investment', subject: 'person', labelKey: 'policyCategories.investment', membersLabelKey: insured },
  { id: 'other', subject: 'generic', labelKey: 'policyCategories.other', membersLabelKey: insured },
]

export const policyCategoryIds: readonly PolicyCategoryId[] = policyCategoryCatalog.map(({ id }) => id)
export const policyCategoryIdSet: ReadonlySet<string> = new Set(policyCategoryIds)
export const defaultPolicyCategory: PolicyCategoryId = 'life'

export function isPolicyCategoryId(id: unknown): id is PolicyCategoryId {
  return typeof id === 'string' && policyCategoryIdSet.has(id)
}

export function getPolicyCategory(id: string | null | undefined): PolicyCategory {
  return policyCategoryCatalog.find((category) => category.id === id) ?? policyCategoryCatalog[0]
}

export function policyCategoryLabel(id: string | null | undefined, t: Translate = translate): string {
  return t(getPolicyCategory(id).labelKey)
}

/** Our own files name a category in Polish, whoever writes or reads them. */
export function categoryForFile(policy: Policy): string {
  return policyCategoryLabel(policyCategoryOf(policy), (key) => translateInto('pl', key))
}

export function categoryInFile(label: string): PolicyCategoryId | undefined {
  return policyCategoryIds.find((id) => foldAccents(categoryForFile({ policyCategory: id })) === foldAccents(label))
}

/** An institution's life cover is group cover. */
export function policyCategoryOf(
  policy: Pick<Policy, 'policyCategory'> | null | undefined,
  isInstitution = false,
): PolicyCategoryId {
  const id = policy?.policyCategory || defaultPolicyCategory
  if (isInstitution && id === 'life') return 'group'
  return isPolicyCategoryId(id) ? id : defaultPolicyCategory
}

export interface SubjectField {
  key: keyof PolicySubject
  labelKey: string
  width: 'half' | 'full'
  uppercase?: boolean
}

const subjectFields: Record<Subject, readonly SubjectField[]> = {
  person: [],
  vehicle: [
    { key: 'vehicleModel', labelKey: 'policyCategories.vehicleModel', width: 'half' },
    { key: 'vehiclePlate', labelKey: 'policyCategories.vehiclePlate', width: 'half', uppercase: true },
    { key: 'vehicleVin', labelKey: 'policyCategories.vehicleVin', width: 'half', uppercase: true },
    { key: 'vehicleYear', labelKey: 'policyCategories.vehicleYear', width: 'half' },
  ],
  property: [
    { key: 'propertyAddress', labelKey: 'policyCategories.propertyAddress', width: 'full' },
    { key: 'propertyKind', labelKey: 'policyCategories.propertyKind', width: 'half' },
    { key: 'propertyArea', labelKey: 'policyCategories.propertyArea', width: 'half' },
  ],
  travel: [
    { key: 'travelDestination', labelKey: 'policyCategories.travelDestination', width: 'half' },
    { key: 'travelPersons', labelKey: 'policyCategories.travelPersons', width: 'half' },
  ],
  company: [
    { key: 'businessActivity', labelKey: 'policyCategories.businessActivity', width: 'half' },
    { key: 'businessLocation', labelKey: 'policyCategories.businessLocation', width: 'half' },
  ],
  generic: [{ key: 'subjectDescription', labelKey: 'policyCategories.subjectDescription', width: 'full' }],
}

/** All that may describe what is insured, whatever the category. */
export const allSubjectFields: readonly SubjectField[] = Object.values(subjectFields).flat()
export const subjectKeys: readonly (keyof PolicySubject)[] = allSubjectFields.map(({ key }) => key)

export function getSubjectFields(id: string | null | undefined): readonly SubjectField[] {
  return subjectFields[getPolicyCategory(id).subject]
}

export type PeriodPreset = { labelKey: string } & ({ days: number } | { years: number })

export interface PeriodPresets {
  presets: readonly PeriodPreset[]
  /** The cover may also run until the insured reaches an age. */
  toAge: boolean
}

const oneYear = { years: 1, labelKey: 'portfolio.duration1y' }
const fiveYears = { years: 5, labelKey: 'portfolio.duration5y' }

const shortPeriods: PeriodPresets = {
  presets: [
    { days: 7, labelKey: 'portfolio.duration7d' },
    { days: 14, labelKey: 'portfolio.duration14d' },
    { days: 30, labelKey: 'portfolio.duration30d' },
    oneYear,
  ],
  toAge: false,
}

const standardPeriods: PeriodPresets = {
  presets: [
    oneYear,
    { years: 2, labelKey: 'portfolio.duration2y' },
    { years: 3, labelKey: 'portfolio.duration3y' },
    fiveYears,
  ],
  toAge: false,
}

const longPeriods: PeriodPresets = {
  presets: [
    oneYear,
    fiveYears,
    { years: 10, labelKey: 'portfolio.duration10y' },
    { years: 20, labelKey: 'portfolio.duration20y' },
  ],
  toAge: true,
}

export function getPeriodPresets(id: string | null | undefined): PeriodPresets {
  const { subject } = getPolicyCategory(id)
  if (subject === 'person') return longPeriods
  return subject === 'travel' ? shortPeriods : standardPeriods
}

/** Classes for the text, ground and border of a category's chip. The icons are `ui/PolicyCategoryIcon`. */
export const policyCategoryStyles: Record<PolicyCategoryId, string> = {
  life: 'border-chart-5/30 bg-chart-5/10 text-chart-5',
  health: 'border-teal/30 bg-teal-soft text-teal-text',
  accident: 'border-nocontact-dot/40 bg-nocontact-bg text-nocontact-fg',
  motor: 'border-accent/30 bg-accent-soft text-accent-text',
  property: 'border-warning/30 bg-warning-soft text-warning-text',
  travel: 'border-chart-6/40 bg-chart-6/10 text-info-text',
  liability: 'border-line-field bg-fill-strong text-text',
  business: 'border-met-dot/30 bg-met-bg text-met-fg',
  group: 'border-success/30 bg-success-soft text-success-text',
  transport: 'border-info/30 bg-info-soft text-info-text',
  agri: 'border-chart-7/40 bg-chart-7/10 text-chart-7',
  investment: 'border-chart-4/30 bg-chart-4/10 text-chart-4',
  other: 'border-line-strong bg-other-bg text-other-fg',
}

/** The part of a user's `rowPreferences` that says what he sells. */
export type SalesPreferences = { soldCategories?: readonly string[] | null } | null | undefined

let soldCategoriesOverride: PolicyCategoryId[] | null = null

/** A structure may fix what all its agents sell. The client sets this whenever it loads the office. */
export function setSoldCategoriesOverride(ids?: readonly string[] | null): void {
  soldCategoriesOverride = knownCategories(ids)
}

export function getSoldCategories(preferences: SalesPreferences): PolicyCategoryId[] {
  return soldCategoriesOverride ?? knownCategories(preferences?.soldCategories) ?? [defaultPolicyCategory]
}

export function sellsSeveralCategories(preferences: SalesPreferences): boolean {
  return getSoldCategories(preferences).length > 1
}

function knownCategories(ids: readonly string[] | null | undefined): PolicyCategoryId[] | null {
  const known = ids?.filter(isPolicyCategoryId)
  return known?.length ? known : null
}
