/*
 * Lets a caller read needs analyses client by client, and keeps the records behind the links in
 * mails to the server. An analysis carries no right of its own: readOnce looks up the leads that
 * the query names and passes on the analyses of those whose needs the caller may analyse.
 */
import { documentIdIn } from '@/core/database/documents'
import type { WersjaApk } from '@/core/needs/needsDocument'
import { clientAnswersCollection, leadIndexCollection, needsAnalysesCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { ofClientInOffice, personal } from '../../lifecycle/lifecycle'
import { field, valuesAskedFor } from '../conditions'
import { mayAnalyseNeeds } from '../leadRights'
import { rulesFor, serverOnly } from '../rulesFor'

/** Approved needs analyses. Only the server writes them, so that none changes afterwards. */
export const needsAnalyses = rulesFor<WersjaApk & { orgId: string; agentUid: string }>(needsAnalysesCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'namesNobody',
    handOver: 'stay',
    move: 'withClient',
    inClientExport: { as: 'needsAnalyses' },
    inOfficeExport: { as: 'analizy_potrzeb' },
  },
  keys: ['leadId', 'orgId', 'agentUid'],
  indexes: [['leadId'], ['orgId']],
  async readOnce(me, asked, documents) {
    const leadIds = valuesAskedFor(asked, 'leadId')
    // A query that names no client would run over everybody's analyses, so it is left to the super
    // admin.
    if (leadIds.length === 0) return me.isSuperAdmin
    const leads = await documents.list<LeadFields>([leadIndexCollection], [documentIdIn(leadIds)])
    // Clients that were not found or not allowed drop out here; the rest of the query still gets
    // its answer.
    return field('leadId').in(leads.filter((lead) => mayAnalyseNeeds({ actors: [me] }, lead)).map(({ id }) => id))
  },
})

/** What the links in mails to clients ask about, under the hash of their token. */
export const clientAnswers = serverOnly(clientAnswersCollection, {
  lifecycle: {
    ...personal(({ uid }) => field('agentUid').is(uid)),
    inHand: 'namesNobody',
    handOver: 'stay',
    inBackup: false,
    client: { rows: ({ id }) => field('leadId').is(id) },
  },
  keys: ['leadId', 'agentUid'],
  indexes: [['leadId'], ['agentUid']],
})
