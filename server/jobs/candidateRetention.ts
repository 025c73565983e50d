import { allOf, documentIdIn, removeField, where } from '@/core/database/documents'
import { agentRequestsCollection, candidatesCollection, jobOffersCollection } from '@/core/database/paths'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import { dzisIso } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { candidateFilesOf } from '../files/candidateFiles'
import { eraseMatching } from '../lifecycle/eraseRecords'
import type { AgentRequest } from '../teams/agentRequests'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

const answers = ['linkedin', 'wiadomosc', 'doswiadczenie', 'rejestr', 'sprzedawal', 'faktyCV', 'ocenaRozmowy', 'pliki']

/** An offer still tells what it has brought once those who answered it are forgotten. */
const keepFigures: Follower<Kandydat> = {
  collection: candidatesCollection,
  copyFormat: null,
  async follow({ before, after }, tx) {
    if (after || !before?.stronaId || !before.usunacPo || before.usunacPo >= dzisIso()) return
    const path = [jobOffersCollection, before.stronaId]
    const offer = await tx.find<OfertaPracy>(path)
    const { etap, zrodlo, zrodloWpisu } = before
    if (offer?.orgId === before.orgId)
      tx.update(path, { forgotten: [...(offer.forgotten ?? []), { etap, zrodlo, zrodloWpisu }] })
  },
}

/** Removes candidates on the day that they were promised. Whose recommendation is still to be paid for keeps his name. */
export default job({
  followers: [keepFigures],
  at: ['03:00'],
  async run({ now, ...services }) {
    const { documents, files } = services
    const isOverdue = allOf(where('usunacPo', '>', ''), where('usunacPo', '<', dzisIso(now)))
    await forEachMatching<Kandydat>(documents, [candidatesCollection], isOverdue, async (candidate) => {
      const { id, etap, polecenie } = candidate
      const isOwedFor = etap === 'przyjety' && polecenie?.uid && polecenie.premia > 0 && !polecenie.wyplacona
      if (!isOwedFor) return eraseMatching(services, [candidatesCollection], documentIdIn([id]))
      await files.deleteAll(candidateFilesOf(id))
      if (answers.some((name) => name in candidate))
        await documents.update(
          [candidatesCollection, id],
          Object.fromEntries(answers.map((name) => [name, removeField()])),
        )
    })
    // Of older days, when a request for his account stayed behind.
    const isOpen = allOf(where('kandydatId', '>', ''), where('stan', 'in', ['oczekuje', 'odrzucony']))
    await forEachMatching<AgentRequest>(documents, [agentRequestsCollection], isOpen, async ({ id, kandydatId }) => {
      if (!(await documents.find([candidatesCollection, kandydatId!]))) {
        await documents.delete([agentRequestsCollection, id])
      }
    })
  },
})
