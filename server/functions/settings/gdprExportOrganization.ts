/*
 * Settles which office the caller may take, measures it, records the export and only then signs an
 * address.
 */
import { addAuditEntry } from '../../addAuditEntry'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'
import { archiveLink } from './gdprExportOrganization/archiveLink'
import { measureOffice } from './gdprExportOrganization/officeContents'

/** Gives the address of `officeArchive`, and about how much it will hold (`kb` before packing). */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  throttle: perHour(10),
  async handle(call) {
    const { caller, documents } = call
    const orgId = caller.isSuperAdmin ? caller.office : caller.managedOffice
    if (!orgId) throw new Refusal(403, say('server.noRight'))

    const { klienci, pliki, bytes } = await measureOffice(call, orgId, caller)
    // Written before the address exists: if the entry fails, nobody receives an address that the
    // log knows nothing of.
    await addAuditEntry(documents, caller, {
      type: 'warning',
      action: 'EKSPORT_DANYCH_BIURA',
      details: `Eksport danych biura (klienci: ${klienci}, pliki: ${pliki}).`,
      liczbaRekordow: klienci,
    })
    // Rounded up, so 1025 bytes are told as 2 kb and only an empty export as 0.
    return { url: archiveLink(call.secret, orgId, caller.uid), klienci, pliki, kb: Math.ceil(bytes / 1024) }
  },
})
