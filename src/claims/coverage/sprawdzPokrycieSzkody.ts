import { termsProductPath } from '@/core/database/paths'
import type { PolisaKlienta } from '@/core/policies/policies'
import type { ProduktOwu } from '@/core/records/terms'
import { translate } from '@/core/texts/text'
import { dataIsoZTekstu } from '@/core/time/readTimes'
import type { callAiGateway } from '@/platform/aiGateway'
import { type Database, readDocument } from '@/platform/database'
import type { ProduktKatalogu } from '@/terms/catalogue'
import { type Uwaga, uwagaInnegoWydania, uwagiWykrywacza } from '@/terms/detectorWording'
import { dopasujProduktOwu } from '@/terms/matchProduct'
import { czyInneWydanie, innaWersjaWIndeksie, wczytajParametryOwu, wczytajWersjeOwu } from '@/terms/policyTerms'
import { dniNaZgloszenieZOwu, informacjeZgloszeniaZOwu } from '@/terms/reportingRules'
import { anonimizujOpis } from './anonimizujOpis'
import { type OcenaPokryciaSzkody, odczytajOdpowiedz, parsujOceneAI } from './parsujOceneAI'
import { type PolisaZFragmentami, promptOcenyPolis } from './promptOcenyPolis'
import { szukajFragmentowOwu } from './szukajFragmentowOwu'

interface Tools {
  db: Database
  zapytajAI: typeof callAiGateway
}

interface Asked {
  opis: string
  /** The names of everybody whom the claim may concern: they are taken out of the description. */
  osoby: readonly string[]
  /** The kind that the agent chose; empty for none. */
  rodzaj: string
  polisy: readonly PolisaKlienta[]
  biblioteka: readonly ProduktKatalogu[]
}

export interface WynikOcenyPokrycia extends OcenaPokryciaSzkody {
  /** What the model has seen. */
  wyslanyOpis: string
  /** The model was asked and gave no answer, so nothing here is its judgement. */
  bezOdpowiedziAI: boolean
}

/** Whether the client's policies cover an event, by the passages of their terms. Throws when the library can't be read. */
export async function sprawdzPokrycieSzkody({ db, zapytajAI }: Tools, asked: Asked): Promise<WynikOcenyPokrycia> {
  const opis = anonimizujOpis(asked.opis, asked.osoby)
  const query = `${opis} ${asked.rodzaj} zgłoszenie obowiązki wyłączenia`
  const polisy = await Promise.all(asked.polisy.map((policy) => withTerms(db, policy, query, asked.biblioteka)))

  const isWorthAsking = opis.trim() !== '' || polisy.some(({ fragmenty }) => fragmenty.length > 0)
  const prompt = promptOcenyPolis({ opis, rodzaj: asked.rodzaj, polisy })
  const answer = isWorthAsking ? await zapytajAI(prompt, { expectJson: true }).catch(() => null) : null
  const said = odczytajOdpowiedz(answer)
  return { ...parsujOceneAI(said, polisy), wyslanyOpis: opis, bezOdpowiedziAI: isWorthAsking && !said }
}

const textOf = ({ uwaga, zmienne }: Uwaga) => translate(uwagiWykrywacza[uwaga], zmienne)

async function withTerms(
  db: Database,
  policy: PolisaKlienta,
  query: string,
  catalogue: readonly ProduktKatalogu[],
): Promise<PolisaZFragmentami> {
  const product = dopasujProduktOwu(policy, catalogue)
  if (!product)
    return { ...policy, owuProductId: '', fragmenty: [], dokument: '', inneWydanie: '', dniWlasnegoWydania: 0 }
  const [fragmenty, stored, versions] = await Promise.all([
    szukajFragmentowOwu(db, product.id, query),
    readDocument<ProduktOwu>(db, termsProductPath(product.id)),
    wczytajWersjeOwu(db, product.id),
  ])
  const other = innaWersjaWIndeksie(policy, versions, stored?.aktualnaWersjaId)
  return {
    ...policy,
    owuProductId: product.id,
    fragmenty,
    dokument: product.symbol ? `${product.name} (${product.symbol})` : product.name,
    inneWydanie: other ? textOf(uwagaInnegoWydania(dataIsoZTekstu(other.data_od))) : '',
    dniWlasnegoWydania: other ? await daysToReport(db, policy, product) : 0,
  }
}

/** What was verified of the policy's own edition, whose words can't be searched any more. */
async function daysToReport(db: Database, policy: PolisaKlienta, product: ProduktKatalogu): Promise<number> {
  const asked = { owuProductId: product.id, od: policy.od, wersja: policy.owu?.wersja }
  const terms = await wczytajParametryOwu(db, asked, [product])
  return dniNaZgloszenieZOwu(informacjeZgloszeniaZOwu(terms.dane, '', czyInneWydanie(policy, terms))?.termin)
}
