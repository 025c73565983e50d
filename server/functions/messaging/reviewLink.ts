import { escapeHtml } from '@/core/texts/escapeHtml'
import { leadPath, reviewLinksCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { say } from '../../say'
import { serverFunction } from '../frame/serverFunction'
import { smallPage } from '../frame/smallPage'

/** The short link of a review request leads on to the agent's page of reviews, and notes the first time. */
export default serverFunction({
  method: 'GET',
  route: '/o/:code',
  caller: 'anyone',
  async handle({ documents, request, params: { code } }) {
    const link = await documents.find<{ leadId: string; url: string; at: string }>([reviewLinksCollection, code])
    if (!link) {
      const title = say('server.accounts.linkExpired')
      return smallPage({ title, body: `<h1>${escapeHtml(title)}</h1>`, status: 404 })
    }
    // Programs that only look whether the address exists ask with HEAD.
    if (request.method === 'GET') {
      await documents.transaction(async (tx) => {
        const lead = await tx.find<LeadFields>(leadPath(link.leadId))
        const asked = lead?.prosbaOpinia
        if (asked?.wyslano !== link.at || asked.klik) return
        tx.update(leadPath(link.leadId), { prosbaOpinia: { ...asked, klik: nowIso() } })
      })
    }
    return new Response(null, { status: 302, headers: { location: link.url, 'cache-control': 'no-store' } })
  },
})
