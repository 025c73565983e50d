import { fileLimits } from '@/core/limits/fileRules'
import { claimPath, claimsCollection } from '@/core/database/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import { mayReadClaim } from '../../access/claimRights'
import { type FileFolder, type FileRequest, isOneOfCaller, liesWithItsOffice } from '../fileFolder'

function claimOf({ documents, segments: [, caseId] }: FileRequest) {
  return documents.find<SprawaSzkody>(claimPath(caseId))
}

/** `szkody/<orgId>/<claim>/<file>`. Medical files have no folder that a page could reach. */
export const claimFiles: FileFolder = {
  name: claimsCollection,
  depth: 3,
  limit: fileLimits.claimFile,
  async mayWrite(request) {
    const claim = await claimOf(request)
    return !!claim && isOneOfCaller(request.caller, claim.agentUid) && liesWithItsOffice(request, claim)
  },
  async mayRead(request) {
    const claim = await claimOf(request)
    const asked = request.caller.actors.map((actor) => claim && mayReadClaim(actor, claim, request.documents))
    return (await Promise.all(asked)).includes(true)
  },
}
