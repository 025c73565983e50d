// How a claim is opened, and what follows from what is known of it.
import { isClosed, rodzajSzkody } from './claimKinds'
import { ostatniaWyplataSprawy } from './claimsSummary'
import type {
  BrakSprawy,
  CoTeraz,
  CytatOwu,
  KrokPrzewodnika,
  OcenaPokrycia,
  PolisaSprawy,
  SprawaSzkody,
  ZdarzenieSprawy,
  ZgodaMedyczna,
} from '../records/claim'
import type { Lead } from '../records/lead'
import { zaokraglij2 } from '../amounts/formatAmounts'
import { readMoney } from '../amounts/readAmounts'
import { keyPair, type TextValues } from '../texts/text'
import { przytnij } from '../texts/textTools'
import type { Moment } from '../time/readTimes'
import { warsawToday, nowIso } from '../time/today'
import { deadlineToWatch, isReported, wyliczTerminySprawy } from './claimDeadlines'
import { ocenyPokrycia, slowoRodzaju, wersjaZgody } from './claimWording'

/** Who works on the claim. */
export interface ClaimAuthor {
  user: { uid: string; email: string }
}

const mostPolicies = 20
const maxObowiazkowOwu = 6
/**
 * In days; a longer time given for the report is cut to this.
 */
const longestReportingTime = 365

/** A duty after the event, as the terms of a policy name it. */
export interface ObowiazekOwu {
  tekst: string
  dokument?: string
  /** The passage that says so. */
  cytat?: CytatOwu | null
}

export interface ZgodaWejscie {
  data?: string
  zakres?: string
}

/**
 * Fields that are taken over under their own names; `nowaSprawa` still trims them or brings them
 * within bounds.
 */
type Typed =
  | 'rodzaj'
  | 'podrodzaj'
  | 'dataZdarzenia'
  | 'miejsce'
  | 'opis'
  | 'poszkodowany'
  | 'towarzystwo'
  | 'numerSzkodyTU'
  | 'dataZgloszeniaTU'
  | 'kanalZgloszenia'
  | 'ocKomunikacyjne'
  | 'dniNaZgloszenie'
  | 'tryb'
  | 'trybPowod'

/** What the agent has said of a new claim. */
export interface NowaSzkoda extends Partial<Pick<SprawaSzkody, Typed>> {
  /** Under which it is to be stored. */
  id?: string
  /**
   * Gaps are filled by `toPolicy`, so a policy may be given with only what is known.
   */
  polisy?: Partial<PolisaSprawy>[]
  /** "zgloszona" when the insurer knows already. */
  status?: 'robocza' | 'zgloszona'
  /**
   * These become steps of the guide; on a personal claim without consent they are dropped again.
   */
  obowiazkiOwu?: ObowiazekOwu[]
  /**
   * Free text is allowed: "1 234,56" becomes 1234.56, and a text without an amount 0.
   */
  kwotaZadana?: string | number
  /** Only with the client's consent. */
  zgodaMedyczna?: ZgodaWejscie | null
}

/**
 * Cuts a timestamp to its day: "2026-03-01T10:00" becomes "2026-03-01". Whether it is a date at
 * all is not checked.
 */
function dzien(value: unknown): string {
  return przytnij(value, 10)
}

/**
 * A quote is worth keeping only with its text; without one the result is null. A page that is
 * negative or no number becomes 0.
 */
function toQuote(quote: CytatOwu | null | undefined): CytatOwu | null {
  const tekst = przytnij(quote?.tekst, 1200)
  if (!tekst) return null
  return { tekst, dokument: przytnij(quote?.dokument, 200), strona: Math.max(0, Number(quote?.strona) || 0) }
}

/**
 * Brings a policy from a form or a model into the stored shape. A rating that is not among
 * `ocenyPokrycia` becomes 'brak_owu', and `Object.hasOwn` keeps inherited names such as "toString"
 * from passing. An empty `polisaId` is left out altogether.
 */
function toPolicy(policy: Partial<PolisaSprawy>): PolisaSprawy {
  return {
    zrodlo: policy.zrodlo === 'reczna' ? 'reczna' : 'portfel',
    klucz: przytnij(policy.klucz, 80),
    ...(policy.polisaId && { polisaId: policy.polisaId }),
    towarzystwo: przytnij(policy.towarzystwo, 120),
    produkt: przytnij(policy.produkt, 200),
    numer: przytnij(policy.numer, 60),
    owuProductId: przytnij(policy.owuProductId, 120),
    ocena: Object.hasOwn(ocenyPokrycia, policy.ocena ?? '') ? (policy.ocena as OcenaPokrycia) : 'brak_owu',
    cytat: toQuote(policy.cytat),
    uzasadnienie: przytnij(policy.uzasadnienie, 1200),
    wybrana: policy.wybrana === true,
  }
}

/** The owner of a fleet may have more policies than a claim holds; the one that should pay stays. */
function mostRelevant(policies: readonly Partial<PolisaSprawy>[]): readonly Partial<PolisaSprawy>[] {
  if (policies.length <= mostPolicies) return policies
  // The sort is stable and works on a copy: chosen policies come first, the others keep their
  // order. Of 25 with the last one chosen, that one and the first 19 remain.
  return policies.toSorted((a, b) => Number(b.wybrana === true) - Number(a.wybrana === true)).slice(0, mostPolicies)
}

/**
 * Builds the guide from the steps of the kind and the duties in the terms. Blank duties are
 * dropped before the cut and the numbering, so they use up neither a place nor an id.
 */
export function krokiPrzewodnika(
  kind: string | null | undefined,
  duties: readonly ObowiazekOwu[] = [],
): KrokPrzewodnika[] {
  const general = rodzajSzkody(kind).kroki.map((id): KrokPrzewodnika => ({ id, zrodlo: 'ogolny', zrobione: false }))
  const fromTerms = duties
    .filter(({ tekst }) => tekst?.trim())
    .slice(0, maxObowiazkowOwu)
    .map(({ tekst, dokument = '', cytat }, index): KrokPrzewodnika => {
      const quote = toQuote(cytat)
      return {
        id: `owu${index + 1}`,
        zrodlo: 'owu',
        tekst: przytnij(tekst),
        dokument: dokument.slice(0, 120),
        ...(quote && { cytat: quote }),
        zrobione: false,
      }
    })
  // The first general step stays in front, the duties come right after it. Both slices also work
  // on an empty list.
  return [...general.slice(0, 1), ...fromTerms, ...general.slice(1)]
}

/**
 * Each document starts as required with an empty `dokumentId`, which is how `coTerazSprawy`
 * recognises a missing one.
 */
export function wymaganeDokumenty(kind: string | null | undefined): BrakSprawy[] {
  return rodzajSzkody(kind).dokumenty.map((id) => ({ id, wymagany: true, dokumentId: '' }))
}

/**
 * An empty `consent` is enough: the day is then today's in Warsaw and the scope 'obsluga_szkody'.
 * The version of the wording is stored with it, so that it stays known what was agreed to.
 */
export function nowaZgoda({ user }: ClaimAuthor, consent: ZgodaWejscie, now: Moment): ZgodaMedyczna {
  return {
    jest: true,
    data: dzien(consent.data || warsawToday(now)),
    zakres: przytnij(consent.zakres || 'obsluga_szkody', 60),
    zrodlo: 'oswiadczenie_agenta',
    wersjaTekstu: wersjaZgody,
    kto: user.uid,
  }
}

/** A claim to be stored. Of a personal one the description is left out: it belongs into the medical part. */
export function nowaSprawa(
  ctx: ClaimAuthor,
  lead: Pick<Lead, 'id' | 'name' | 'companyName' | 'orgId'>,
  said: NowaSzkoda,
  now: Moment = Date.now(),
): SprawaSzkody {
  // Taken from the kind alone, so the caller cannot declare a claim of illness impersonal.
  const { osobowa } = rodzajSzkody(said.rodzaj)
  const reported = dzien(said.dataZgloszeniaTU)
  // Anything but a number counts as 0; below, 400 is cut to 365 and -5 raised to 0.
  const days = Number(said.dniNaZgloszenie) || 0
  // Deadlines, next step and last payout are only placeholders in this object; `uzupelnijSprawe`
  // fills them and takes out what the consent does not cover. The object should not be stored
  // without that call.
  return uzupelnijSprawe(
    {
      leadId: lead.id,
      leadName: przytnij(lead.name || lead.companyName, 150),
      orgId: lead.orgId ?? '',
      agentUid: ctx.user.uid,
      agentEmail: ctx.user.email,
      rodzaj: said.rodzaj ?? 'inne',
      podrodzaj: przytnij(said.podrodzaj, 60),
      osobowa,
      dataZdarzenia: dzien(said.dataZdarzenia),
      miejsce: przytnij(said.miejsce, 200),
      opis: osobowa ? '' : przytnij(said.opis, 4000),
      poszkodowany: said.poszkodowany
        ? { klucz: przytnij(said.poszkodowany.klucz, 20), imie: przytnij(said.poszkodowany.imie, 120) }
        : null,
      polisy: mostRelevant(said.polisy ?? []).map(toPolicy),
      towarzystwo: przytnij(said.towarzystwo, 120),
      numerSzkodyTU: przytnij(said.numerSzkodyTU, 60),
      dataZgloszeniaTU: reported,
      kanalZgloszenia: przytnij(said.kanalZgloszenia, 60),
      dataWyjasnienia: '',
      dataDecyzji: '',
      dataReklamacji: '',
      ocKomunikacyjne: said.ocKomunikacyjne === true,
      dniNaZgloszenie: Math.min(Math.max(days, 0), longestReportingTime),
      tryb: said.tryb ?? '',
      trybPowod: przytnij(said.trybPowod, 300),
      status: said.status === 'zgloszona' || reported ? 'zgloszona' : 'robocza',
      coTeraz: { k: '', pl: '', zmienne: {} },
      przewodnik: krokiPrzewodnika(said.rodzaj, said.obowiazkiOwu),
      braki: wymaganeDokumenty(said.rodzaj),
      terminy: [],
      kwoty: { zadana: readMoney(said.kwotaZadana) ?? 0, wyplacona: 0, doplata: 0, waluta: 'PLN' },
      wyplaty: [],
      ostatniaWyplata: '',
      zgodaMedyczna: osobowa && said.zgodaMedyczna ? nowaZgoda(ctx, said.zgodaMedyczna, now) : null,
      partner: null,
      zgodaNaPrzekazanie: null,
      przekazaniaHistoria: [],
      zrodlo: 'kreator',
      portfelRef: null,
      createdAt: nowIso(now),
      createdBy: ctx.user.uid,
      updatedAt: nowIso(now),
      zamknietoAt: '',
      deleted: false,
      usunacDanePo: '',
    },
    now,
  )
}

type ToldByTerms = Pick<SprawaSzkody, 'osobowa' | 'zgodaMedyczna' | 'polisy' | 'przewodnik'>

/**
 * What was found in the terms for an injury tells of it. So a personal claim holds none of it without the client's
 * consent, and a model's own words about him never.
 */
export function withinConsent<Claim extends ToldByTerms>(claim: Claim): Claim {
  if (!claim.osobowa) return claim
  // What is left out here does not return with a later consent: quotes and duties then have to be
  // entered anew.
  const hasConsent = claim.zgodaMedyczna?.jest === true
  const { polisy, przewodnik } = claim
  // A copy; the given claim stays untouched. The model's reasons go even with consent, quotes and
  // duties from the terms only without it. Lists that the claim lacks are not added.
  return {
    ...claim,
    ...(polisy && {
      polisy: polisy.map((policy) => ({ ...policy, uzasadnienie: '', ...(!hasConsent && { cytat: null }) })),
    }),
    ...(przewodnik && { przewodnik: przewodnik.filter(({ zrodlo }) => hasConsent || zrodlo !== 'owu') }),
  }
}

/** Works out anew what follows from the other fields. Every change of a claim goes through it. */
export function uzupelnijSprawe<Claim extends SprawaSzkody>(given: Claim, now: Moment = Date.now()): Claim {
  // Has to come first, so that a duty removed for want of consent cannot be named as the next
  // step.
  const claim = withinConsent(given)
  // Looked up by kind, as each deadline is matched to its stored one that way.
  const stored = new Map((claim.terminy ?? []).map((deadline) => [deadline.rodzaj, deadline]))
  // Closing a claim empties its deadlines, and with them go the stored ids and the marks set by
  // people.
  const deadlines = isClosed(claim) ? [] : wyliczTerminySprawy(claim)
  const next = {
    ...claim,
    terminy: deadlines.map((deadline) => {
      // `deadlineId` survives a new date, but closing or moving a deadline holds only for the date
      // it was done to. If a deadline of 2026-04-01 was moved and a corrected report makes it
      // 2026-04-05, the move is dropped.
      const { deadlineId = '', data, zamkniety, przesuniety } = stored.get(deadline.rodzaj) ?? {}
      const byPeople = { ...(zamkniety && { zamkniety }), ...(przesuniety && { przesuniety }) }
      return { ...deadline, deadlineId, ...(data === deadline.data && byPeople) }
    }),
    ostatniaWyplata: ostatniaWyplataSprawy(claim),
    kwoty: {
      ...claim.kwoty,
      wyplacona: zaokraglij2(claim.wyplaty.reduce((sum, { kwota }) => sum + kwota, 0)),
    },
  }
  // Works on `next`, not on `claim`, because the advice depends on the deadlines just worked out.
  const { k, pl, zmienne } = coTerazSprawy(next, warsawToday(now))
  return { ...next, coTeraz: { k, pl, zmienne } }
}

function text(key: string, zmienne: TextValues = {}): CoTeraz {
  return { ...keyPair(key), zmienne }
}

/** The one thing that the agent should do next. */
export function coTerazSprawy(claim: SprawaSzkody, today: string): CoTeraz {
  // The order of the checks is their priority, and the first that applies wins. Days are compared
  // as `YYYY-MM-DD` text, so a deadline of today is not yet past.
  const deadline = deadlineToWatch(claim.terminy, today)
  if (claim.status === 'zamknieta') return text('szkody.coTeraz.zamknieta')
  // Of a late report nobody can urge the insurer.
  if (deadline && deadline.data < today && deadline.rodzaj !== 'zgloszenie_tu')
    return text('szkody.coTeraz.poTerminie', { data: deadline.data })
  // Asked for even before the report, but after an overdue deadline.
  if (claim.osobowa && !claim.zgodaMedyczna) return text('szkody.coTeraz.zgoda')
  if (!isReported(claim)) return text(slowoRodzaju('coTerazZglos', claim.rodzaj))
  if (claim.przewodnik?.some(({ zrobione }) => !zrobione)) return text('szkody.coTeraz.krok')
  if (claim.braki?.some(({ wymagany, dokumentId }) => wymagany && !dokumentId)) return text('szkody.coTeraz.brak')
  // Reached only when the claim is reported, all steps are ticked off and no required document is
  // missing.
  return deadline ? text('szkody.coTeraz.czekaj', { data: deadline.data }) : text('szkody.coTeraz.decyzja')
}

type Said = Pick<ZdarzenieSprawy, 'typ'> & Partial<Pick<ZdarzenieSprawy, 'opis' | 'meta' | 'dlaKlienta'>>

/** An entry of the log, which on a personal claim carries no text. */
export function zdarzenieSprawy(
  { user }: ClaimAuthor,
  { osobowa }: Pick<SprawaSzkody, 'osobowa'>,
  { typ, opis, meta = {}, dlaKlienta = false }: Said,
  now: Moment,
): ZdarzenieSprawy {
  // Only `opis` is emptied; `meta` is stored as the caller gives it.
  return {
    typ,
    opis: osobowa ? '' : przytnij(opis, 2000),
    meta,
    kto: user.uid,
    ktoEmail: user.email,
    kiedy: nowIso(now),
    dlaKlienta,
  }
}
