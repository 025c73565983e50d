// Keeps on the client's record what his approved needs analyses say: when the talk was, and whether he has the document.
import { where } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import type { WersjaApk } from '@/core/needs/needsDocument'
import { leadPath, needsAnalysesCollection } from '@/core/database/paths'
import type { ApprovedAnalysis, LeadFields } from '@/core/records/lead'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

function summaryOf({ wersja, zatwierdzono, dane, wysylki = [], potwierdzenieKlienta }: WersjaApk): ApprovedAnalysis {
  const wyslano = wysylki.findLast(({ niepewna }) => !niepewna)?.kiedy ?? potwierdzenieKlienta?.kiedy
  return {
    ...{ wersja, dataRozmowy: dane?.dataRozmowy ?? '', zatwierdzono },
    ...(wyslano ? { wyslano } : wysylki.length > 0 && { mozeWyslano: true }),
  }
}

const keepSummary: Follower<WersjaApk> = {
  collection: needsAnalysesCollection,
  // With the second form a client who has confirmed it has got it.
  copyFormat: 2,
  async follow({ before, after }, tx) {
    const { leadId } = (after ?? before)!
    const lead = await tx.find<LeadFields>(leadPath(leadId))
    const versions = await tx.list<WersjaApk>([needsAnalysesCollection], [where('leadId', '==', leadId)])
    if (!lead || versions.length === 0) return
    const [newest, ...earlier] = versions.toSorted((a, b) => b.wersja - a.wersja).map(summaryOf)
    const { drukTU } = lead.analizaPotrzeb ?? {}
    const analizaPotrzeb = { ...newest, ...(earlier.length > 0 && { poprzednie: earlier }), ...(drukTU && { drukTU }) }
    if (!sameValue(lead.analizaPotrzeb, analizaPotrzeb)) tx.update(leadPath(leadId), { analizaPotrzeb })
  },
}

export default job({ followers: [keepSummary] })
