// Puts a lead's address on the map, for the clients nearby.
import { leadPath, leadsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { hasGeocoder } from '@/core/settings'
import type { Follower } from '../database/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

/** Empty when there is nothing to locate, or it has been tried. */
function unlocatedAddress(lead: LeadFields | null): string {
  if (!lead || lead.geocodeStatus || lead.lat !== undefined || lead.gdprAnonymized) return ''
  return typeof lead.address === 'string' ? lead.address.trim() : ''
}

const followAddress: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,

  // Any edit counts, so that an address from before the geocoder was set up is located too.
  follow({ id, before, after }, tx, authorUid) {
    const isEdited = before?.address !== after?.address || before?.updatedAt !== after?.updatedAt
    if (hasGeocoder && isEdited && unlocatedAddress(after)) enqueue(tx, 'geocode', { leadId: id }, undefined, authorUid)
  },
}

export default job<{ leadId: string }>({
  followers: [followAddress],
  async work({ documents, providers, payload }) {
    const path = leadPath(payload.leadId)
    const address = unlocatedAddress(await documents.find<LeadFields>(path))
    if (!address) return
    const point = await providers.geocoder.locate(address)
    await documents.transaction(async (tx) => {
      // An address that was corrected meanwhile has work of its own in the queue.
      if (unlocatedAddress(await tx.find<LeadFields>(path)) !== address) return
      tx.update(path, { ...point, geocodeStatus: point ? 'ok' : 'nieznaleziony' })
    })
  },
})
