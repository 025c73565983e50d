// Has a model read the parameters out of a product's terms. They count only once a person has checked them.
import { parseAiJson } from '@/core/ai/aiText'
import { termsProductPath, termsProductsCollection } from '@/core/paths'
import type { FragmentOwu, ParametryOwu, ProduktOwu } from '@/core/records/terms'
import type { Follower } from '../database/contract'
import { NotConfigured } from '../providers/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { mergeParameters } from './termsParameters/mergeParameters'
import { parametersPrompt } from './termsParameters/parametersPrompt'

const longestPortion = 60_000
const longestAnswer = 32_000

/** The console empties the state to have the terms read once more. */
const followProducts: Follower<Partial<ProduktOwu>> = {
  collection: `D/${termsProductsCollection}`,
  copyFormat: null,
  follow({ id, before, after }, tx) {
    if (before?.parametry_stan && after?.parametry_stan === null) enqueue(tx, 'termsParameters', { productId: id })
  },
}

export default job<{ productId: string }>({
  followers: [followProducts],
  isSlow: true,
  async work({ documents, providers, log, payload: { productId } }) {
    const product = await documents.find<ProduktOwu>(termsProductPath(productId))
    const chunks = await documents.list<FragmentOwu>(termsProductPath(productId, 'chunks'))
    if (!product || chunks.length === 0) return

    const answers: unknown[] = []
    for (const text of portionsOf(chunks)) {
      const prompt = parametersPrompt(`${product.company}: ${product.name}`, text)
      try {
        const contents = [{ role: 'user' as const, text: prompt }]
        const answer = await providers.ai.generate({
          contents,
          json: true,
          temperature: 0,
          maxOutputTokens: longestAnswer,
        })
        answers.push(parseAiJson(answer.text))
      } catch (error) {
        if (!(error instanceof NotConfigured)) throw error
        log.warn({ productId }, 'the parameters of the terms are not read: there is no AI service')
        return
      }
    }
    const dane = mergeParameters(answers, chunks)
    await documents.transaction(async (tx) => {
      if (!(await tx.find(termsProductPath(productId)))) return
      tx.set(termsProductPath(productId, 'parametry', 'aktualne'), { formatWersja: 2, dane } satisfies ParametryOwu)
      tx.update(termsProductPath(productId), { parametry_stan: 'do_weryfikacji' })
    })
  },
})

/** The terms page by page, as much at a time as a model reads with care. */
function portionsOf(chunks: readonly FragmentOwu[]): string[] {
  const portions = ['']
  let page = -1
  for (const { pageNumber, text } of chunks) {
    if (portions[portions.length - 1].length + text.length > longestPortion) {
      portions.push('')
      page = -1
    }
    const heading = pageNumber === page ? '' : `\n[STRONA ${pageNumber}]\n`
    portions[portions.length - 1] += `${heading}${text}\n`
    page = pageNumber
  }
  return portions
}
