import { fileLimits } from '@/core/limits/fileRules'
import { leadPath, officeShelf } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import { mayChangeLeadFields, mayReadLead } from '../../access/leadRights'
import type { StoredFile } from '../store'
import { type FileFolder, type FileRequest, isOneOfCaller, liesWithItsOffice } from '../fileFolder'

function leadOf({ documents, segments: [, leadId] }: FileRequest) {
  return documents.find<Lead>(leadPath(leadId))
}

function isInOffice({ caller, segments: [orgId] }: FileRequest): boolean {
  return caller.actors.some((actor) => actor.ownOrgId === orgId)
}

/** What was filed before a client was bought from another agent is still the seller's. */
function isOfSeller({ purchasedAt }: Lead, { storedAt }: StoredFile): boolean {
  return !!purchasedAt && storedAt.getTime() < Date.parse(purchasedAt)
}

async function seesDocuments(request: FileRequest, file: StoredFile): Promise<boolean> {
  const lead = await leadOf(request)
  return lead !== null && mayReadLead(request.caller, lead) && !isOfSeller(lead, file)
}

/** `documents/<orgId>/<leadId or sekretariat>/<file>` */
export const leadDocuments: FileFolder = {
  name: 'documents',
  depth: 3,
  limit: fileLimits.officeDocument,
  async mayWrite(request) {
    if (request.segments[1] === officeShelf) return isInOffice(request)
    const lead = await leadOf(request)
    if (!lead || !liesWithItsOffice(request, lead)) return false
    // An assistant passes on what clients hand in whom her adviser keeps to himself.
    const isHandedIn = request.isNew && request.caller.actors.some((actor) => actor.serves(lead.agentUid))
    return isHandedIn || mayChangeLeadFields(request.caller, lead, ['documents'])
  },
  mayRead: (request, file) =>
    request.segments[1] === officeShelf ? isInOffice(request) : seesDocuments(request, file),
}

/** `portfele/<orgId>/<leadId, or a stand-in while the lead is being made>/<file>` */
export const policyFiles: FileFolder = {
  name: 'portfele',
  depth: 3,
  limit: fileLimits.policyFile,
  async mayWrite(request) {
    const lead = await leadOf(request)
    if (!lead) return isInOffice(request)
    // An assistant may have the policies without the other documents.
    const mayKeep = ['policies', 'documents'].some((name) => mayChangeLeadFields(request.caller, lead, [name]))
    return mayKeep && liesWithItsOffice(request, lead)
  },
  mayRead: async (request, file) =>
    isOneOfCaller(request.caller, file.uploaderUid ?? '') || seesDocuments(request, file),
}
