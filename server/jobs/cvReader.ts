// Copies the facts of a candidate's newest CV into his card.
import { organizationPath, candidatesCollection } from '@/core/database/paths'
import { isAiFunctionOn } from '@/core/ai/aiFunctions'
import type { Organization } from '@/core/records/organization'
import type { FaktyCv, Kandydat } from '@/core/records/recruitment'
import { minutaMs } from '@/core/time/days'
import { candidateFilePath } from '../files/candidateFiles'
import { NotConfigured, ProviderFailure } from '../providers/contract'
import { readCvFacts } from '../recruitment/readCv'
import type { Services } from '../services'
import { job } from './frame/job'

/** As long as a busy model is worth waiting for. */
const patienceMs = 60 * minutaMs

export default job<{ candidateId: string; since: number }>({
  isSlow: true,
  async work({ payload: { candidateId, since }, ...services }) {
    const { documents, log } = services
    const path = [candidatesCollection, candidateId]
    const candidate = await documents.find<Kandydat>(path)
    if (!candidate) return
    const cv = candidate.pliki?.findLast(({ rodzaj }) => rodzaj === 'cv')?.id
    await documents.update(path, { faktyCV: { stan: 'czytam' } satisfies FaktyCv })

    const faktyCV = await factsOf(services, candidate.orgId, cv && candidateFilePath(candidateId, cv)).catch(
      (error: unknown): FaktyCv => {
        // The queue comes back to it.
        if (error instanceof ProviderFailure && error.isBusy && Date.now() - since < patienceMs) throw error
        log.warn({ fault: error instanceof Error ? error.name : 'unknown' }, 'a CV was not read')
        if (error instanceof NotConfigured) return { stan: 'blad', kod: 'brak_klucza' }
        return { stan: 'blad', kod: error instanceof ProviderFailure ? 'usluga' : 'plik_nieczytelny' }
      },
    )
    await documents.transaction(async (tx) => {
      const now = await tx.find<Kandydat>(path)
      // A newer CV has work of its own in the queue.
      if (now?.pliki?.findLast(({ rodzaj }) => rodzaj === 'cv')?.id === cv) tx.update(path, { faktyCV })
    })
  },
  async giveUp({ documents, payload: { candidateId } }) {
    const path = [candidatesCollection, candidateId]
    const faktyCV: FaktyCv = { stan: 'blad', kod: 'plik_nieczytelny' }
    if (await documents.find(path)) await documents.update(path, { faktyCV })
  },
})

async function factsOf(
  { documents, files, providers }: Services,
  orgId: string,
  cvPath: string | undefined,
): Promise<FaktyCv> {
  const file = cvPath ? await files.find(cvPath) : null
  if (!file) return { stan: 'blad', kod: 'brak_cv' }
  const office = await documents.find<Organization>(organizationPath(orgId))
  if (!isAiFunctionOn(office, 'dokumenty')) return { stan: 'blad', kod: 'wylaczone' }
  const pieces: Buffer[] = []
  for await (const piece of files.read(file)) pieces.push(piece)
  return readCvFacts(providers.ai, Buffer.concat(pieces))
}
