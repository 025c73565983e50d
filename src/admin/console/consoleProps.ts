import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import type { Organization } from '@/core/records/organization'
import type { Coworker, Role } from '@/core/records/user'

/** What the console's own sections share. */
export interface ConsoleProps {
  user: { uid: string; email: string }
  people: readonly Coworker[]
  offices: readonly Stored<Organization>[]
  /** Opens the messenger on a conversation with this person. */
  onWrite: (email: string) => void
  /** Leads to where an office and its first account are made. */
  onNewOffice: () => void
  onEnterGhostMode: (target: string) => unknown
  onChangeRole: (account: Coworker, role: Role) => Promise<void>
  onDeleteUser: (account: Coworker) => Promise<void>
  requestConfirm: RequestConfirm
}
