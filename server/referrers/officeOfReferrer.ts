import { officeLogosCollection, organizationPath, userPath } from '@/core/database/paths'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { czyPolecajacyWlaczone } from '@/core/people/structurePolicy'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Stored } from '@/core/database/documents'
import type { Organization } from '@/core/records/organization'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import type { UserProfile } from '@/core/records/user'
import { nazwaLubEmail } from '@/core/people/people'
import type { Reader } from '../database/contract'
import { Refusal } from '../functions/frame/Refusal'
import { say } from '../say'

type Finder = Pick<Reader, 'find'>
type Referrer = Pick<ProfilPolecajacego, 'orgId' | 'agentUid'>

export interface OfficeOfReferrer {
  /** The office's; of an agent who works alone, his own. */
  name: string
  /** A data address, or empty. */
  logo: string
  record: Organization | null
  /** Null when he has left the office or is blocked: referrals then wait in the office. */
  agent: Stored<UserProfile> | null
}

export async function officeOfReferrer(reader: Finder, { orgId, agentUid }: Referrer): Promise<OfficeOfReferrer> {
  const [record, profile, logo] = await Promise.all([
    isRealOfficeId(orgId) ? reader.find<Organization>(organizationPath(orgId)) : null,
    agentUid ? reader.find<UserProfile>(userPath(agentUid)) : null,
    isRealOfficeId(orgId) ? reader.find<{ logo?: string }>([officeLogosCollection, orgId]) : null,
  ])
  // Whoever began alone keeps his referrers when he joins an office.
  const isStillThere = !isRealOfficeId(orgId) || officeIdOf(profile) === orgId
  const agent = profile && !profile.isBlocked && isStillThere ? profile : null
  return {
    name: record?.companyName || record?.name || (agent ? nazwaLubEmail(agent) : ''),
    logo: logo?.logo ?? '',
    record,
    agent,
  }
}

/** Says in a sentence why this referrer can pass on nobody now. */
export function demandOpenReferrer(
  { status, orgId }: Pick<ProfilPolecajacego, 'status' | 'orgId'>,
  { record, agent }: Pick<OfficeOfReferrer, 'record' | 'agent'>,
): void {
  if (status === 'wstrzymany') throw new Refusal(409, say('server.referrers.paused'))
  if (status === 'zakonczony') throw new Refusal(409, say('server.referrers.ended'))
  if (record?.status === 'closed' || !czyPolecajacyWlaczone(record) || (!agent && !isRealOfficeId(orgId))) {
    throw new Refusal(409, say('server.referrers.switchedOff'))
  }
}

export function agentFieldsOf(agent: Stored<UserProfile> | null): { agentUid: string; agentEmail: string } {
  return { agentUid: agent?.id ?? '', agentEmail: toLowerTrimmed(agent?.email) }
}
