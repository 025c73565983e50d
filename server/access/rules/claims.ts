import type { Data, Stored } from '@/core/database/documents'
import { claimsCollection, hardDeadlinesCollection } from '@/core/paths'
import { blankedWithClient, deleted, goesWithParent, ofClientInOffice } from '../../lifecycle/lifecycle'
import { field } from '../conditions'
import { withoutFields } from '../fields'
import { serverOnly } from '../rulesFor'

const isOfReader = ({ agentUid }: Stored<Data>, readerUid: string) => agentUid === readerUid

/** The kind of a personal claim tells of the client's health, and only its agent may know it. */
function withoutHealthDetails(claim: Data): Data {
  return claim.osobowa ? { ...withoutFields(claim, ['podrodzaj', 'przewodnik', 'braki']), rodzaj: 'inne' } : claim
}

export const claims = serverOnly(claimsCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inClientExport: {
      as: 'claims',
      copy: (claim, readerUid) => (isOfReader(claim, readerUid) ? claim : withoutHealthDetails(claim)),
    },
    inOfficeExport: { as: 'szkody', copy: withoutHealthDetails },
    officeFolders: [claimsCollection],
  },
  keys: ['leadId', 'agentUid', 'orgId'],
  indexes: [
    ['leadId', 'agentUid'],
    ['leadId', 'orgId'],
  ],
})

export const claimEvents = serverOnly(`${claimsCollection}/*/zdarzenia`, { lifecycle: goesWithParent })

export const claimDocuments = serverOnly(`${claimsCollection}/*/dokumenty`, { lifecycle: goesWithParent })

export const claimHealthRecords = serverOnly(`${claimsCollection}/*/medyczne`, {
  lifecycle: { ...goesWithParent, inClientExport: { as: 'medyczne', isFor: isOfReader } },
})

export const hardDeadlines = serverOnly(hardDeadlinesCollection, {
  lifecycle: {
    ...ofClientInOffice,
    client: blankedWithClient({ leadName: '' }),
    office: deleted(({ uid }) => field('ownerUid').is(uid)),
  },
  keys: ['leadId', 'ownerUid', 'ownerEmail'],
  indexes: [['leadId']],
})
