import { claimsCollection, hardDeadlinesCollection } from '@/core/paths'
import { serverOnly } from '../rulesFor'

export const claims = serverOnly(claimsCollection, {
  keys: ['leadId', 'agentUid', 'orgId'],
  indexes: [
    ['leadId', 'agentUid'],
    ['leadId', 'orgId'],
  ],
})

export const hardDeadlines = serverOnly(hardDeadlinesCollection, {
  keys: ['leadId', 'ownerUid', 'ownerEmail'],
  indexes: [['leadId']],
})
