import { findHandedOver } from '@/leads/importExport/handedOver'
import { handleImportFile } from '@/leads/importExport/importLeads'
import { wholeLeadList } from '../listeners/watchLeads'
import type { Root } from '../root'

/** The list on screen may still be arriving, or be the device's copy of last week. */
export function importClients(root: Root, file: File): Promise<void> {
  const { user, widziCaleBiuro, servedBossUids } = root
  const viewer = { ...user, widziCaleBiuro, servedBossUids }
  const loadLeads = async () => (await Promise.all([wholeLeadList(viewer, false), wholeLeadList(viewer, true)])).flat()
  return handleImportFile({ ...root, loadLeads, findHandedOver }, file)
}
