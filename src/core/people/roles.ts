import { toLowerTrimmed } from '../contact/emails'
import { SUPER_ADMIN_EMAILS } from '../settings'
import { translate } from '../texts/text'

export const roleMenadzerskie: readonly string[] = ['Manager Zespołu', 'Administrator Biura']

/** Who may use the administrator view. The first of them is a title only: it gives no right to any record. */
export const adminRoles: readonly string[] = ['Administrator Systemu', ...roleMenadzerskie]

/** The office id that solo accounts share. It never grants anything. */
export const noOfficeId = 'individual'

/** That of an account which registered to work alone. */
export function soloOfficeId(uid: string): string {
  return `ind_${uid}`
}

export function isRealOfficeId(orgId: string | null | undefined): boolean {
  return !!orgId && orgId !== noOfficeId && !orgId.startsWith('ind_')
}

export function officeIdOf(user: { orgId?: string | null } | null | undefined): string {
  return user?.orgId || noOfficeId
}

export function czyRolaMenadzera(user: { role?: string | null } | null | undefined): boolean {
  return roleMenadzerskie.includes(user?.role ?? '')
}

export function czyMenadzerBiura(role: string | null | undefined, orgId: string | null | undefined): boolean {
  return czyRolaMenadzera({ role }) && isRealOfficeId(orgId)
}

export function isSuperAdminEmail(email: string | null | undefined): boolean {
  return SUPER_ADMIN_EMAILS.includes(toLowerTrimmed(email))
}

const roleLabelKeys = new Map([
  ['Administrator Systemu', 'userMgmt.roleSystemAdmin'],
  ['Manager Zespołu', 'userMgmt.roleManager'],
  ['Administrator Biura', 'sek.PanelZespolu.roleAdminBiura'],
  ['Doradca', 'userMgmt.roleAdvisor'],
])

export function roleLabel(role: string | null | undefined): string {
  const stored = role || 'Doradca'
  const key = roleLabelKeys.get(stored)
  return key ? translate(key) : stored
}
