// The library of insurance terms and legal acts: everybody looks things up in it, the super administrator keeps it.
import {
  legalActsCollection,
  legalIndexCollection,
  termsIndexCollection,
  termsProductsCollection,
} from '@/core/database/paths'
import {
  type AktPrawny,
  type ArtykulAktu,
  type FragmentOwu,
  type KatalogOwu,
  type KotwicaOwu,
  type ParametryOwu,
  type PlikOwu,
  type PozycjaKatalogu,
  type ProduktOwu,
  type StronaPlikuOwu,
  type WersjaOwu,
  type ZmianaOwu,
  powodyOdczytu,
} from '@/core/records/terms'
import { longerLists, longerTexts } from '@/core/limits/textLimits'
import { followsItsSource, goesWithParent, stays } from '../../lifecycle/lifecycle'
import {
  all,
  anything,
  either,
  flag,
  listOf,
  longText,
  longTexts,
  number,
  oneOf,
  optional,
  record,
  text,
  texts,
  textUpTo,
  time,
  typed,
} from '../fieldTypes'
import { rulesFor, superAdminWrites } from '../rulesFor'

/**
 * The star stands for the id of any product. The patterns of everything stored beneath a product
 * are built on this one.
 */
const product = `D/${termsProductsCollection}/*`
/**
 * The same for a legal act, whose articles lie beneath it.
 */
const act = `D/${legalActsCollection}/*`

/**
 * The base for the top of the library: reading has no condition, and each write asks for a super
 * administrator. `as const` keeps `inHand` a literal type instead of a plain string.
 */
const ofLibrary = { ...superAdminWrites, lifecycle: { ...stays, inHand: 'namesNobody' } as const, read: () => true }
/**
 * For what lies beneath a product or an act. `lifecycle` is replaced as a whole, not merged, so
 * nothing of the one in `ofLibrary` remains.
 */
const inLibrary = { ...ofLibrary, lifecycle: goesWithParent }

/** The catalogue of all products is one document among them. */
type ProductDocument = Partial<ProduktOwu> & Partial<KatalogOwu>

/**
 * None of these fields is optional, so a single incomplete entry makes the whole catalogue
 * document unfit to be written.
 */
const catalogueEntry = record<PozycjaKatalogu>({
  ...texts('id', 'name', 'company', 'segment', 'status'),
  grupowy: flag,
  tresc: flag,
})

/**
 * Two shapes share this collection: a product, and the catalogue with its list in `produkty`. That
 * is why every field is optional, and why a reader cannot count on `name` or `company` being
 * there. The catalogue's list has a limit of its own, as it grows with the number of products. The
 * reasons in `parametry_powod` come from the records module, so a new one is added there.
 */
export const termsProducts = rulesFor<ProductDocument>(`D/${termsProductsCollection}`, {
  ...ofLibrary,
  keys: ['parametry_stan', 'company', 'aktualnaWersjaId', 'do_wgrania', 'owu_url'],
  indexes: [['parametry_stan'], ['do_wgrania']],
  fields: optional({
    ...texts('name', 'company', 'segment', 'status_sprzedazy', 'pewnosc', 'symbol', 'owu_url', 'aktualnaWersjaId'),
    category: oneOf('life', 'group'),
    grupowy: flag,
    do_wgrania: flag,
    parametry_stan: oneOf('do_weryfikacji', 'zweryfikowane', 'odrzucone'),
    parametry_powod: oneOf(...powodyOdczytu),
    parametry_zlecono: time,
    createdAt: time,
    produkty: listOf(catalogueEntry, longerLists.termsCatalogue),
    updatedAt: time,
  }),
})

/** Addresses in them were found on the open web and have been judged by nobody yet. */
export const termsChanges = rulesFor<ZmianaOwu>(`${product}/lista`, {
  ...superAdminWrites,
  lifecycle: goesWithParent,
  keys: ['status', 'wykryto', 'prodId'],
  fields: {
    ...texts('prodId', 'company', 'name'),
    typ: oneOf('martwy_link', 'plik_zmieniony', 'nowy_pdf'),
    status: oneOf('nowa', 'zatwierdzona', 'odrzucona'),
    wykryto: time,
    ...optional({
      ...texts('url_stary', 'nowaWersjaId', 'url_nowy'),
      ...longTexts('szczegoly'),
      kandydaci: listOf(text),
      decyzjaAt: time,
    }),
  },
})

/**
 * Everything except `zmianaId` is required, so a version without, say, an `ipid_url` field is
 * refused. The two dates are texts and are also keys, which lets queries use them.
 */
export const termsVersions = rulesFor<WersjaOwu>(`${product}/wersje`, {
  ...inLibrary,
  keys: ['data_od', 'data_do'],
  fields: {
    ...texts('owu_url', 'ipid_url', 'kod_owu', 'data_od', 'data_do', 'hash', 'zrodlo'),
    status: oneOf('aktualna', 'poprzednia'),
    zindeksowana: flag,
    createdAt: time,
    ...optional({ zmianaId: text }),
  },
})

/**
 * `formatWersja` may be a number or a text, so code that compares versions must be ready for both.
 * The type given to `dane` exists only for the compiler and proves nothing about a stored record.
 */
export const termsParameters = rulesFor<ParametryOwu>(`${product}/parametry`, {
  ...inLibrary,
  fields: {
    // What was read out of a PDF. Its readers expect gaps.
    dane: typed<ParametryOwu['dane']>(anything),
    ...optional({
      formatWersja: either(number, text),
      status: oneOf('zweryfikowane', 'do_ponownej_ekstrakcji', 'odrzucone'),
      ...texts('zweryfikowal', 'wersjaId'),
      zweryfikowanoAt: time,
    }),
  },
})

/**
 * `wczytany`, `stronyZTekstem` and `aneks` may be missing, so a reader has to treat undefined as a
 * possible answer, distinct from false or zero.
 */
export const termsFiles = rulesFor<PlikOwu>(`${product}/files`, {
  ...inLibrary,
  keys: ['addedAt'],
  fields: {
    ...texts('label'),
    ...longTexts('url'),
    totalPages: number,
    addedAt: time,
    ...optional({ wczytany: flag, stronyZTekstem: number, aneks: flag }),
  },
})

/**
 * Two stars: the first is the product, the second the file. The parent with which a page goes is
 * therefore its file, and `pageNumber` is a key so that pages can be queried by their number.
 */
export const termsFilePages = rulesFor<StronaPlikuOwu>(`${product}/files/*/pages`, {
  ...inLibrary,
  keys: ['pageNumber'],
  fields: { pageNumber: number, content: longText },
})

/** `termsIndexer` reads them from the files. */
export const termsChunks = rulesFor<FragmentOwu>(`${product}/chunks`, {
  ...inLibrary,
  lifecycle: { ...goesWithParent, inBackup: false },
  keys: ['anchors'],
  fields: {
    text,
    pageNumber: number,
    ...optional({
      norm: longText,
      anchors: listOf(
        oneOf<KotwicaOwu>(
          'definitions',
          'exclusions',
          'obligations',
          'table',
          'waiting_period',
          'critical_illness',
          'benefits',
        ),
      ),
    }),
  },
})

/** Only the indexing job writes them, into a table of their own. */
export const termsPostings = rulesFor(`D/${termsIndexCollection}/*/tokens/*/postings`, {
  lifecycle: followsItsSource,
  // With no `create` or `change`, every write from a client is refused, even from a super
  // administrator. Their absence is also what lets the type accept rules without `fields`.
  read: () => true,
})

/**
 * An act without its source or date of validity is accepted; only the names, the article count and
 * the time of creation are required.
 */
export const legalActs = rulesFor<AktPrawny>(`D/${legalActsCollection}`, {
  ...ofLibrary,
  fields: {
    ...texts('name', 'shortCode'),
    articleCount: number,
    createdAt: time,
    ...optional({ ...texts('sourceUrl', 'validAsOf', 'ingestedBy'), ingestedAt: time }),
  },
})

/**
 * `text` and `norm` share one limit made for articles, so raising it for one raises it for the
 * other.
 */
export const legalArticles = rulesFor<ArtykulAktu>(`${act}/chunks`, {
  ...inLibrary,
  fields: { ...texts('articleLabel'), ...all(textUpTo(longerTexts.legalArticle), 'text', 'norm') },
})

/**
 * Unlike the postings of the terms, these take the writing rules of `ofLibrary`, so a super
 * administrator may write them from a client and `fields` must be given. The lifecycle comes after
 * the spread because it replaces the one for the library's top level.
 */
export const legalPostings = rulesFor<{ chunkId: string }>(`D/${legalIndexCollection}/*/tokens/*/postings`, {
  ...ofLibrary,
  lifecycle: followsItsSource,
  fields: { chunkId: text },
})
