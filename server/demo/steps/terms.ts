/*
 * Stores the library of insurance terms for the demo: for each product its search index, PDF,
 * parameters, pages and versions, then the shared catalogue, the found changes and a legal act.
 * The texts come from `DemoTerms` objects, and index, PDF and page records are all derived from
 * the same pages, so their page numbers agree. The last action changes the demo clients in memory,
 * tying some policies to a version of the terms. It must therefore run before the clients are
 * stored.
 */
import { PageSizes, PDFDocument, StandardFonts } from '@cantoo/pdf-lib'
import { ServerTime } from '@/core/database/documents'
import { normalizujTekstOwu, toPdfAscii } from '@/core/texts/foldText'
import {
  legalActPath,
  legalPostingsPath,
  storagePath,
  termsCataloguePath,
  termsChangesPath,
  termsProductPath,
} from '@/core/database/paths'
import { clientPolicies, replacePolicy } from '@/core/policies/policies'
import type { DodatekPolisy, OwuPolisy } from '@/core/records/policy'
import type {
  AktPrawny,
  ArtykulAktu,
  ParametryOwu,
  PlikOwu,
  PozycjaKatalogu,
  ProduktOwu,
  StronaPlikuOwu,
  WersjaOwu,
  ZmianaOwu,
} from '@/core/records/terms'
import { addDaysIso } from '@/core/time/days'
import { extractKeywords } from '@/core/terms/termsWords'
import type { DemoClient } from '../clients/clientEvents'
import { storeIndex } from '../../jobs/termsIndexer/storeIndex'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import { type DemoTerms, pageText, parametersOf } from '../terms/demoTerms'
import { civilCode } from '../terms/civilCode'
import { grupaPlus } from '../terms/grupaPlus'
import { nnwRodzina } from '../terms/nnwRodzina'
import { ochronaZycia } from '../terms/ochronaZycia'
import { powrotDoZdrowia, szpitalPlus } from '../terms/riders'
import { zdrowieNaCoDzien } from '../terms/zdrowieNaCoDzien'

/**
 * The catalogue lists the products in this order.
 */
const library = [ochronaZycia, nnwRodzina, grupaPlus, szpitalPlus, powrotDoZdrowia, zdrowieNaCoDzien]

/** Three invented insurers with their terms, clients' policies tied to them, and what the library's keeper decides. */
export default {
  order: 15,
  async fill(office) {
    const { documents, clients, clock } = office
    // Products are handled one at a time: the index is stored first, then the PDF is written and
    // uploaded while `recordsOf` builds the records that need its address.
    for (const terms of library) {
      await storeIndex(office, terms.id, pagesOf(terms))
      await storeAll(documents, await recordsOf(terms, office))
    }
    const updatedAt = new ServerTime(clock.now.getTime())
    // One document holds the entries of the whole library. It is written after the loop, so each
    // product it lists already has its records.
    await documents.set(termsCataloguePath(), { produkty: library.map(catalogueEntry), updatedAt })
    await storeAll(documents, [...changes(office), ...legalAct(office)])
    // The clients are stored after this.
    clients.forEach(tieToTerms)
  },
} satisfies DemoStep

/** What the nightly look at the insurers' sites has found. */
function changes({ clock }: DemoOffice) {
  // `what` must bring the kind of change and is spread last, so it can add fields or replace the
  // defaults. `hoursAgo` is turned into milliseconds: 10 becomes 36,000,000 before the clock's
  // now.
  const found = (
    { id, company, name }: DemoTerms,
    hoursAgo: number,
    what: Pick<ZmianaOwu, 'typ'> & Partial<ZmianaOwu>,
  ): ZmianaOwu => ({
    prodId: id,
    company,
    name,
    wykryto: new ServerTime(clock.now.getTime() - hoursAgo * 60 * 60_000),
    status: 'nowa',
    ...what,
  })
  const newPdf = found(nnwRodzina, 10, {
    typ: 'nowy_pdf',
    kandydaci: ['https://modrzew.example/owu/nnw-rodzina-3.pdf'],
  })
  const deadLink = found(grupaPlus, 34, { typ: 'martwy_link', url_stary: 'https://grupa.example/owu/grupa-plus.pdf' })
  // The ids are fixed, so filling again addresses the same two documents.
  return [
    [termsChangesPath('nowy-pdf'), newPdf],
    [termsChangesPath('martwy-link'), deadLink],
  ] as const
}

function legalAct({ clock, people }: DemoOffice) {
  const id = 'kodeks-cywilny'
  const now = new ServerTime(clock.now.getTime())
  const act: AktPrawny = {
    name: 'Kodeks Cywilny — umowa ubezpieczenia (art. 805-834)',
    shortCode: 'KC',
    sourceUrl: null,
    articleCount: civilCode.length,
    createdAt: now,
    validAsOf: clock.workday(-60),
    ingestedAt: now,
    ingestedBy: people.owner.email,
  }
  // Each article becomes one chunk plus one posting for each keyword found in it. A posting sits
  // under its word and names the chunk, so a search goes from word to article. Article 805 gets
  // the chunk `art-805` and a text starting "Art. 805.", so its label is part of what is
  // normalized and searched for keywords.
  const articles = civilCode.flatMap(([number, provision]) => {
    const [chunkId, articleLabel] = [`art-${number}`, `Art. ${number}`]
    const text = `${articleLabel}. ${provision}`
    const article: ArtykulAktu = { articleLabel, text, norm: normalizujTekstOwu(text) }
    return [
      [legalActPath(id, 'chunks', chunkId), article] as const,
      ...extractKeywords(text).map((word) => [[...legalPostingsPath(id, word), chunkId], { chunkId }] as const),
    ]
  })
  return [[legalActPath(id), act] as const, ...articles]
}

/**
 * `version` is a position counted from 0, and the first four characters of its date are the year.
 * A version starting 2023-05-01 gives the symbol followed by `/2023`.
 */
function codeOf({ symbol, versions }: DemoTerms, version: number): string {
  return `${symbol}/${versions[version].slice(0, 4)}`
}

function catalogueEntry({ id, name, company, segment, grupowy = false }: DemoTerms): PozycjaKatalogu {
  return { id, name, company, segment, grupowy, status: 'w_sprzedazy', tresc: true }
}

/**
 * Pages are numbered from 1, as in the quotations that `parametersOf` makes.
 */
function pagesOf({ pages }: DemoTerms): StronaPlikuOwu[] {
  return pages.map((page, index) => ({ pageNumber: index + 1, content: pageText(page) }))
}

async function recordsOf(terms: DemoTerms, { storeFile, people, clock }: DemoOffice) {
  const { id, name, company, segment, symbol, grupowy = false, isUnchecked, versions, pages } = terms
  const createdAt = new ServerTime(clock.now.getTime())
  // A slash in the symbol would add a level to the storage path, so `A/B` becomes `A-B.pdf`.
  const fileName = `${symbol.replaceAll('/', '-')}.pdf`
  // The upload comes first because product, file and version records all carry the address it
  // returns.
  const url = await storeFile(storagePath('owu_source', id, fileName), await writePdf(terms))
  // `versions` has the newest last, so its length gives the current id: three versions give `v3`.
  // The ids made at the end of this function must keep the same numbering.
  const product: ProduktOwu = {
    name,
    company,
    category: grupowy ? 'group' : 'life',
    grupowy,
    segment,
    symbol,
    status_sprzedazy: 'w_sprzedazy',
    pewnosc: 'reczne',
    owu_url: url,
    aktualnaWersjaId: `v${versions.length}`,
    parametry_stan: isUnchecked ? 'do_weryfikacji' : 'zweryfikowane',
    createdAt,
  }
  // Unchecked terms get no status and no verifier here, which matches `do_weryfikacji` on the
  // product. Spreading `false` adds nothing.
  const parameters: ParametryOwu = {
    formatWersja: 2,
    dane: parametersOf(terms),
    wersjaId: product.aktualnaWersjaId,
    ...(!isUnchecked && { status: 'zweryfikowane', zweryfikowal: people.owner.email, zweryfikowanoAt: createdAt }),
  }
  // Both counts are the same because every demo page is made from text.
  const [totalPages, stronyZTekstem] = [pages.length, pages.length]
  const file: PlikOwu = {
    label: name,
    url,
    totalPages,
    stronyZTekstem,
    aneks: false,
    addedAt: createdAt,
    wczytany: true,
  }
  return [
    [termsProductPath(id), product],
    [termsProductPath(id, 'parametry', 'aktualne'), parameters],
    [termsProductPath(id, 'files', 'owu'), file],
    ...pagesOf(terms).map(
      (page) => [termsProductPath(id, 'files', 'owu', 'pages', String(page.pageNumber)), page] as const,
    ),
    ...versions.map((from, index) => {
      // Undefined for the newest version, which marks it as the current one.
      const next = versions[index + 1]
      // A version ends on the day before the next begins: if the next starts on 2024-03-01, this
      // one ends on 2024-02-29. Only the newest is marked as indexed, and all versions share one
      // PDF.
      const version: WersjaOwu = {
        owu_url: url,
        ipid_url: '',
        kod_owu: codeOf(terms, index),
        data_od: from,
        data_do: next ? addDaysIso(next, -1) : '',
        status: next ? 'poprzednia' : 'aktualna',
        hash: '',
        zindeksowana: !next,
        zrodlo: 'reczne',
        createdAt,
      }
      return [termsProductPath(id, 'wersje', `v${index + 1}`), version] as const
    }),
  ] as const
}

/**
 * Makes one PDF page for each page of the terms, so a quoted page number can be found in the file.
 */
async function writePdf({ pages }: DemoTerms): Promise<Uint8Array> {
  const pdf = await PDFDocument.create()
  const font = pdf.embedStandardFont(StandardFonts.Helvetica)
  // In points, with y measured from the bottom. A4 is about 595 wide, so 50 plus 495 leaves an
  // equal margin on the right. `drawText` wraps lines but does not start a new page, so a page of
  // terms has to fit in about 48 lines.
  const layout = { font, size: 11, x: 50, y: 780, maxWidth: 495, lineHeight: 16 }
  // The standard Helvetica cannot encode letters such as "ł" or "ę" and drawing them would throw,
  // hence `toPdfAscii`. Doubling the line breaks leaves an empty line between provisions.
  for (const page of pages)
    pdf.addPage(PageSizes.A4).drawText(toPdfAscii(pageText(page)).replaceAll('\n', '\n\n'), layout)
  return pdf.save()
}

/**
 * Has a rate and no sum, while the operations rider has a sum and no rate. Both objects are shared
 * by all the policies they are put on, so they should not be changed in place.
 */
const hospitalRider: DodatekPolisy = {
  id: `p:${szpitalPlus.id}`,
  nazwa: szpitalPlus.name,
  produktId: szpitalPlus.id,
  kod: 'pobytWSzpitaluChoroba',
  suma: null,
  stawka: 200,
  zDokumentu: false,
  zrodlo: 'biblioteka',
}

const operationsRider: DodatekPolisy = {
  id: 'k:operacje',
  nazwa: 'Operacje chirurgiczne',
  produktId: '',
  kod: 'operacje',
  suma: 30_000,
  stawka: null,
  zDokumentu: false,
  zrodlo: 'owu',
}

/** Every second life policy has its product and riders noted. */
function tieToTerms({ id, lead }: DemoClient): void {
  const policies = clientPolicies(lead)
  // Matches by product name and takes only the first such policy of the client; -1 means there is
  // none.
  const index = policies.findIndex(({ product }) => product === ochronaZycia.name)
  // The choice rests on the id alone and uses no draw: a first character "a" (code 97) is tied,
  // "b" (98) is skipped.
  if (index < 0 || id.charCodeAt(0) % 2 === 0) return
  const policy = policies[index]
  const { startDate = '' } = policy
  // Finds the newest version already in force on the start date. ISO dates compare correctly as
  // text. With versions from 2020-01-01 and 2023-01-01, a policy of 2022-06-15 gets position 0. A
  // start before the first version would give -1, which `Math.max` turns into the first version.
  const place = Math.max(
    0,
    ochronaZycia.versions.findLastIndex((from) => from <= startDate),
  )
  // `place + 1` matches the version ids that `recordsOf` stores, so position 0 refers to `v1`.
  const owu: OwuPolisy = {
    produktId: ochronaZycia.id,
    produktNazwa: ochronaZycia.name,
    wersja: { id: `v${place + 1}`, kod: codeOf(ochronaZycia, place), dataOd: ochronaZycia.versions[place], url: '' },
    dodatki: [hospitalRider, operationsRider],
    zrodlo: 'reczny',
    wybrano: startDate,
    zatwierdzono: startDate,
  }
  // The lead is changed in place because the list of clients holds this very object; a new one
  // would not reach the later storing.
  Object.assign(lead, replacePolicy(lead, index, { ...policy, owu }))
}
