import { ExpiredSupportDialog } from '@/leads/loans/ExpiredSupportDialog'
import { saveExpiredSupportNote } from '@/leads/loans/leadLoans'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

/** Always drawn, so that the typed note outlives a save that the server turns down. */
export default function ExpiredSupport({ root }: BinderProps) {
  const { expiredSupportLoans, isGhostMode } = root
  const actions = useActions(root, { saveExpiredSupportNote })

  return !isGhostMode && <ExpiredSupportDialog loans={expiredSupportLoans} onSave={actions.saveExpiredSupportNote} />
}
