import { handleImportFile } from '@/leads/importExport/importLeads'
import { wholeLeadList } from '../listeners/watchLeads'
import type { Root } from '../root'

/** The list on screen may still be arriving, or be the device's copy of last week. */
export function importClients(root: Root, file: File): Promise<void> {
  const { user, widziCaleBiuro, servedBossUids } = root
  const loadLeads = () => wholeLeadList({ ...user, widziCaleBiuro, servedBossUids })
  return handleImportFile({ ...root, loadLeads }, file)
}
