// Has a model read the parameters out of a product's terms. They count only once a person has checked them.
import { createHash } from 'node:crypto'
import { parseAiJson } from '@/core/ai/aiText'
import type { Stored } from '@/core/database/documents'
import { termsProductPath, termsProductsCollection } from '@/core/database/paths'
import type {
  DaneParametrow,
  FragmentOwu,
  ParametryOwu,
  PowodOdczytu,
  ProduktOwu,
  WersjaOwu,
} from '@/core/records/terms'
import { addDaysIso } from '@/core/time/days'
import { dataIsoZTekstu, odczytajCzasMs } from '@/core/time/readTimes'
import type { Documents, Follower } from '../database/contract'
import { NotConfigured } from '../providers/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { mergeParameters } from './termsParameters/mergeParameters'
import { parametersPrompt } from './termsParameters/parametersPrompt'

const longestPortion = 60_000
const shortestPortion = 6_000
const longestAnswer = 32_000

/** The console empties the state, or asks anew, to have the terms read once more. */
const followProducts: Follower<Partial<ProduktOwu>> = {
  collection: `D/${termsProductsCollection}`,
  copyFormat: null,
  follow({ id, before, after }, tx) {
    const isSentBack = before?.parametry_stan && after?.parametry_stan === null
    const askedAt = (product: Partial<ProduktOwu> | null) => odczytajCzasMs(product?.parametry_zlecono)
    if (isSentBack || (before && after && askedAt(before) !== askedAt(after)))
      enqueue(tx, 'termsParameters', { productId: id })
  },
}

const numberOf = (parameters: ParametryOwu | null) => Number(parameters?.wersjaId?.slice(1))

/**
 * The edition's date and code stand in its parameters. Once a person has verified them, they hold for its version. What
 * was verified of the edition before stays under that version's id, for the policies of its time.
 */
const followParameters: Follower<ParametryOwu> = {
  collection: `D/${termsProductsCollection}/*/parametry`,
  copyFormat: 1,
  async follow({ path, id, before, after }, tx) {
    const productPath = path.slice(0, -2)
    const isInForce = id === 'aktualne' && before?.status === 'zweryfikowane'
    // One that was uploaded by mistake goes, and the one before it comes back.
    if (isInForce && before.wersjaId && numberOf(before) < numberOf(after))
      tx.set([...productPath, 'parametry', before.wersjaId], before)
    const { kod, dataOd } = (after?.status === 'zweryfikowane' && (after.dane as DaneParametrow).wersjaOwu) || {}
    const versionId = after?.wersjaId ?? (await tx.find<ProduktOwu>(productPath))?.aktualnaWersjaId
    const version = versionId && (await tx.find<WersjaOwu>([...productPath, 'wersje', versionId]))
    if (!version) return
    const from = version.data_od ? '' : dataIsoZTekstu(dataOd)
    const isCodeNew = !!kod && !version.kod_owu
    if (from || isCodeNew)
      tx.update([...productPath, 'wersje', version.id], {
        ...(from && { data_od: from }),
        ...(isCodeNew && { kod_owu: kod }),
      })
    if (!from) return
    // The edition before it held until then, whenever it was replaced here. Those without a day may never have held.
    for (let number = Number(version.id.slice(1)) - 1; number > 0; number--) {
      const path = [...productPath, 'wersje', `v${number}`]
      const earlier = await tx.find<WersjaOwu>(path)
      if (earlier?.status === 'poprzednia') tx.update(path, { data_do: addDaysIso(from, -1) })
      if (earlier?.data_od) break
    }
  },
}

/** From one chunk up to another, which is left out. */
type Portion = readonly [from: number, to: number]

/** One portion is read at a time. What has been answered goes on with the work, so that nothing is asked twice. */
interface Reading {
  productId: string
  /** Names the chunks to which the portions belong. */
  text?: string
  portions?: readonly Portion[]
  answers?: readonly unknown[]
}

export default job<Reading>({
  followers: [followProducts, followParameters],
  isSlow: true,
  async work({ documents, providers, payload: { productId, text, portions, answers = [] } }) {
    const product = await documents.find<ProduktOwu>(termsProductPath(productId))
    const chunks = await documents.list<FragmentOwu>(termsProductPath(productId, 'chunks'))
    const current = createHash('sha256')
      .update(chunks.map(({ id }) => id).join())
      .digest('hex')
    // Other terms, which came meanwhile, are read by themselves.
    if (!product || chunks.length === 0 || (text && text !== current)) return
    const [portion, ...rest] = portions ?? portionsOf(chunks)
    if (!portion) return storeParameters(documents, product, mergeParameters(answers, chunks))

    const goOn = (next: Pick<Reading, 'portions' | 'answers'>) =>
      documents.batch((batch) => enqueue(batch, 'termsParameters', { productId, text: current, ...next }))
    const asked = textOf(chunks.slice(...portion))
    try {
      const prompt = parametersPrompt(`${product.company}: ${product.name}`, asked)
      const answer = await providers.ai.generate({
        contents: [{ role: 'user', text: prompt }],
        json: true,
        temperature: 0,
        maxOutputTokens: longestAnswer,
      })
      await goOn({ portions: rest, answers: [...answers, parseAiJson(answer.text)] })
    } catch (error) {
      if (error instanceof NotConfigured) return noteReason(documents, productId, 'brak_ai')
      // An answer that was cut off is no JSON.
      if (!(error instanceof SyntaxError) || asked.length < shortestPortion) throw error
      const [from, to] = portion
      const middle = Math.ceil((from + to) / 2)
      await goOn({ portions: [[from, middle], [middle, to], ...rest], answers })
    }
  },
  giveUp: ({ documents, payload: { productId } }) => noteReason(documents, productId, 'blad'),
})

function noteReason(documents: Documents, productId: string, parametry_powod: PowodOdczytu): Promise<void> {
  return documents.transaction(async (tx) => {
    if (await tx.find(termsProductPath(productId))) tx.update(termsProductPath(productId), { parametry_powod })
  })
}

/** What a person has verified stays in force until he has decided on these. */
function storeParameters(documents: Documents, { id, aktualnaWersjaId }: Stored<ProduktOwu>, dane: DaneParametrow) {
  return documents.transaction(async (tx) => {
    if (!(await tx.find(termsProductPath(id)))) return
    const inForce = await tx.find<ParametryOwu>(termsProductPath(id, 'parametry', 'aktualne'))
    const place = inForce?.status === 'zweryfikowane' ? 'nowe' : 'aktualne'
    const read: ParametryOwu = { formatWersja: 2, dane, wersjaId: aktualnaWersjaId }
    tx.set(termsProductPath(id, 'parametry', place), read)
    tx.update(termsProductPath(id), { parametry_stan: 'do_weryfikacji', parametry_powod: null })
  })
}

/** As much at a time as a model reads with care. */
function portionsOf(chunks: readonly FragmentOwu[]): Portion[] {
  const portions: Portion[] = []
  let from = 0
  let length = 0
  chunks.forEach(({ text }, index) => {
    if (length + text.length > longestPortion) {
      portions.push([from, index])
      from = index
      length = 0
    }
    length += text.length
  })
  return [...portions, [from, chunks.length]]
}

/** Page by page. */
function textOf(chunks: readonly FragmentOwu[]): string {
  return chunks
    .map(({ pageNumber, text }, index) =>
      pageNumber === chunks[index - 1]?.pageNumber ? `${text}\n` : `\n[STRONA ${pageNumber}]\n${text}\n`,
    )
    .join('')
}
