import { fileLimits } from '@/core/fileRules'
import { leadPath, officeShelf } from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import { mayChangeLeadFields, mayReadLead } from '../../access/leadRights'
import { type FileFolder, type FileRequest, isOneOfCaller, liesWithItsOffice } from '../fileFolder'

function leadOf({ documents, segments: [, leadId] }: FileRequest) {
  return documents.find<Lead>(leadPath(leadId))
}

function isInOffice({ caller, segments: [orgId] }: FileRequest): boolean {
  return caller.actors.some((actor) => actor.ownOrgId === orgId)
}

async function seesDocuments(request: FileRequest): Promise<boolean> {
  const lead = await leadOf(request)
  return lead !== null && mayReadLead(request.caller, lead)
}

/** `documents/<orgId>/<leadId or sekretariat>/<file>` */
export const leadDocuments: FileFolder = {
  name: 'documents',
  depth: 3,
  limit: fileLimits.officeDocument,
  async mayWrite(request) {
    if (request.segments[1] === officeShelf) return isInOffice(request)
    const lead = await leadOf(request)
    return !!lead && mayChangeLeadFields(request.caller, lead, ['documents']) && liesWithItsOffice(request, lead)
  },
  mayRead: (request) => (request.segments[1] === officeShelf ? isInOffice(request) : seesDocuments(request)),
}

/** `portfele/<orgId>/<leadId, or a stand-in while the lead is being made>/<file>` */
export const policyFiles: FileFolder = {
  name: 'portfele',
  depth: 3,
  limit: fileLimits.policyFile,
  mayWrite: async (request) => isInOffice(request) || leadDocuments.mayWrite(request),
  mayRead: async (request, file) => isOneOfCaller(request.caller, file.uploaderUid ?? '') || seesDocuments(request),
}
