// Who may use a feature that is opened to users step by step.
import { toLowerTrimmed } from '../contact/emails'

/** Who has a feature yet: everybody, or the listed offices and accounts (lower-case e-mails). */
export interface RolloutSwitch {
  wszyscy?: boolean
  /** Claims only: the whole module is shown, not just its assistant. */
  pelny?: boolean
  biura?: string[]
  konta?: string[]
}

export interface PilotApplicant {
  superAdmin?: boolean
  email?: string | null
  orgId?: string | null
  konfig?: RolloutSwitch | null
  /** `pelny` asks for the whole claims module; `pomocnik` for its assistant, or for the client panel. */
  tryb?: 'pelny' | 'pomocnik'
}

export function hasPilotAccess({ superAdmin, email, orgId, konfig, tryb = 'pelny' }: PilotApplicant): boolean {
  if (tryb === 'pelny' && konfig?.pelny !== true) return false
  if (superAdmin || konfig?.wszyscy === true) return true
  return isListed(toLowerTrimmed(email), listOf(konfig?.konta).map(toLowerTrimmed)) || isListed(orgId, konfig?.biura)
}

function isListed(value: string | null | undefined, list: string[] | undefined): boolean {
  return value ? listOf(list).includes(value) : false
}

function listOf(stored: string[] | undefined): string[] {
  return Array.isArray(stored) ? stored : []
}
