/*
 * Turns stored recruitment records into the figures, labels and short texts shown about
 * candidates, offers and referrals. The functions work from their arguments alone and neither
 * fetch nor save anything. Two of them build on each other: the bench list relies on the search
 * for a person's other applications, which it runs against the hired candidates only. The mail
 * status first reduces the stored state to a tone, then picks its texts by that tone. The counting
 * functions filter the lists they are given and leave them unchanged.
 */
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { Stored } from '@/core/database/documents'
import { namesAgree } from '@/core/people/people'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { nazwaEtapu, stageOf } from '@/core/recruitment/stages'
import { translate } from '@/core/texts/text'
import { dataPl } from '@/core/time/formatDates'
import { nazwaZrodla } from './sources'

type Onboarding = Pick<Kandydat, 'wdrozenie' | 'kontoAgenta'>

/** From the decision to hire somebody to his first client. The names are stored in his timeline. */
export const krokiWdrozenia = [
  { id: 'umowa', nazwa: 'Umowa podpisana', isDone: ({ wdrozenie }: Onboarding) => !!wdrozenie?.umowa },
  { id: 'dokumenty', nazwa: 'Dokumenty zebrane', isDone: ({ wdrozenie }: Onboarding) => !!wdrozenie?.dokumenty },
  {
    id: 'knf',
    nazwa: 'Wpis do rejestru KNF',
    // Counts as done only with both the number and the date; one without the other leaves the step
    // open.
    isDone: ({ wdrozenie }: Onboarding) => !!wdrozenie?.knfNumer && !!wdrozenie.knfData,
  },
  { id: 'szkolenie', nazwa: 'Szkolenie startowe', isDone: ({ wdrozenie }: Onboarding) => !!wdrozenie?.szkolenie },
  { id: 'konto', nazwa: 'Konto w KELVO', isDone: ({ kontoAgenta }: Onboarding) => !!kontoAgenta?.uid },
  {
    id: 'pierwszyKlient',
    nazwa: 'Pierwszy klient',
    isDone: ({ wdrozenie }: Onboarding) => !!wdrozenie?.pierwszyKlient,
  },
] as const

/**
 * Runs the checks in list order and counts the passes. With only umowa and dokumenty set, gotowe
 * is 2 and wszystkie is 6.
 */
export function postepWdrozenia(candidate: Onboarding) {
  const kroki = krokiWdrozenia.map(({ id, nazwa, isDone }) => ({ id, nazwa, zrobione: isDone(candidate) }))
  return { kroki, gotowe: kroki.filter(({ zrobione }) => zrobione).length, wszystkie: kroki.length }
}

type MailTone = 'ok' | 'blad' | 'czeka' | 'brak'

/**
 * The order within a pair matters: short text first, description second, as it is destructured
 * below.
 */
const mailTexts: Record<MailTone, [krotko: string, opis: string]> = {
  ok: ['sek.rekrutacja.mail_ok_krotko', 'sek.rekrutacja.mail_ok_opis'],
  blad: ['sek.rekrutacja.mail_blad_krotko', 'sek.rekrutacja.mail_blad_opis'],
  czeka: ['sek.rekrutacja.mail_czeka_krotko', 'sek.rekrutacja.mail_czeka_opis'],
  brak: ['sek.rekrutacja.mail_brak_krotko', 'sek.rekrutacja.mail_brak_opis'],
}

/** It may have gone out all the same. */
const brokenOff = ['sek.rekrutacja.mail_niepewny_krotko', 'server.mailMayHaveLeft']

export interface StatusMaila {
  ton: MailTone
  krotko: string
  opis: string
  /**
   * Filled only for the tones 'ok' and 'blad'; otherwise an empty string.
   */
  kiedy: string
}

/** How the mail that confirms an application fared; null when nothing is known of one. */
export function opisEmailaPotwierdzenia(
  candidate: Pick<Kandydat, 'emailPotwierdzenie' | 'zrodloWpisu'>,
): StatusMaila | null {
  const ton = mailTone(candidate)
  if (!ton) return null
  // A candidate entered by hand can have the tone 'brak' with no mail record at all, hence the
  // empty object to destructure.
  const { kod, kiedy = '' } = candidate.emailPotwierdzenie ?? {}
  // The code 'przerwano' replaces the texts but not the tone, so the colour still follows the
  // stored state while the words admit doubt.
  const [krotko, opis] = kod === 'przerwano' ? brokenOff : mailTexts[ton]
  return {
    ton,
    krotko: translate(krotko),
    opis: translate(opis, { kod: kod || translate('sek.rekrutacja.mail_blad') }),
    kiedy: ton === 'ok' || ton === 'blad' ? kiedy : '',
  }
}

/**
 * An absent or unknown state falls to the default: 'brak' for a hand-made entry, null for others,
 * which makes the caller show no status.
 */
function mailTone({ emailPotwierdzenie, zrodloWpisu }: Pick<Kandydat, 'emailPotwierdzenie' | 'zrodloWpisu'>) {
  switch (emailPotwierdzenie?.stan) {
    case 'wyslany':
      return 'ok'
    case 'blad':
      return 'blad'
    case 'czeka':
    case 'wysylam':
      return 'czeka'
    default:
      return zrodloWpisu === 'reczne' ? 'brak' : null
  }
}

/** One person may answer several offers. A couple that shares an address or a number is two. */
export function otherApplications(
  candidate: Stored<Kandydat>,
  candidates: readonly Stored<Kandydat>[],
): Stored<Kandydat>[] {
  // Worked out once, outside the filter, because it is the same for each comparison.
  const numbers = phoneKeys(candidate.telefon)
  // A match needs the same name and a shared contact, so neither a namesake nor a partner on the
  // same number is enough. The test against '' keeps two empty addresses from counting as shared.
  return candidates.filter(
    ({ id, imie, nazwisko, email, telefon }) =>
      id !== candidate.id &&
      namesAgree(`${imie} ${nazwisko}`, `${candidate.imie} ${candidate.nazwisko}`) &&
      ((email !== '' && email === candidate.email) || phoneKeys(telefon).some((key) => numbers.includes(key))),
  )
}

/** Whoever was asked from the bench applies anew, and is hired by that other application. */
export function candidatesOnBench(candidates: readonly Stored<Kandydat>[]): Stored<Kandydat>[] {
  // Comparing with the hired alone means that another open or rejected application does not take a
  // person off the bench; a hired one does.
  const hired = candidates.filter(({ etap }) => etap === 'przyjety')
  return candidates.filter(
    (candidate) =>
      candidate.lawka &&
      candidate.zgody?.przyszle === true &&
      candidate.etap !== 'przyjety' &&
      otherApplications(candidate, hired).length === 0,
  )
}

export function applicationInWords(candidate: Stored<Kandydat>): string {
  const { oferta, utworzono } = candidate
  // Filtering out empty parts avoids a stray comma when the offer has no title or the date comes
  // out empty.
  return `${[oferta?.tytul, dataPl(utworzono)].filter(Boolean).join(', ')} (${nazwaEtapu(stageOf(candidate))})`
}

/** What an offer's page has brought, also those whose data are gone by now. */
export function statystykiOferty(
  { id, wejscia: stored, forgotten = [] }: Stored<OfertaPracy>,
  candidates: readonly Kandydat[] = [],
) {
  // The forgotten entries count like live candidates in the totals, so removing personal data does
  // not lower an offer's results.
  const own = [...candidates.filter(({ stronaId }) => stronaId === id), ...forgotten]
  // Undefined and NaN become 0, which later gives a null conversion instead of a meaningless
  // number.
  const wejscia = Number.isFinite(stored) ? stored! : 0
  // Applications typed in by the office did not come through the page, so they count in zgloszenia
  // but not in the conversion.
  const fromPage = own.filter(({ zrodloWpisu }) => zrodloWpisu !== 'reczne').length
  const sources = new Map<string, number>()
  // Keyed by the displayed name, so source codes that share a label merge into one row.
  for (const { zrodlo } of own) sources.set(nazwaZrodla(zrodlo), (sources.get(nazwaZrodla(zrodlo)) ?? 0) + 1)
  // With 300 visits and 7 applications from the page, 7 / 300 * 1000 rounds to 23, giving 2.3 per
  // cent.
  return {
    wejscia,
    zgloszenia: own.length,
    przyjeci: own.filter(({ etap }) => etap === 'przyjety').length,
    /** Per cent, to one decimal place. */
    konwersja: wejscia === 0 ? null : Math.round((fromPage / wejscia) * 1000) / 10,
    zrodla: [...sources].sort(([, a], [, b]) => b - a),
  }
}

export function podsumowaniePolecen(
  candidates: readonly Kandydat[] = [],
  users: readonly { id: string; isBlocked?: boolean }[] = [],
) {
  // A user without isBlocked counts as active.
  const active = new Set(users.filter(({ isBlocked }) => !isBlocked).map(({ id }) => id))
  const isHired = ({ etap }: Kandydat) => etap === 'przyjety'
  const isReferred = ({ polecenie }: Kandydat) => !!polecenie?.uid
  // Taken from all candidates, not just the referred, so zostalo can exceed przyjetychZPolecen.
  const stayed = candidates.filter((one) => isHired(one) && active.has(one.kontoAgenta?.uid ?? ''))
  const referred = candidates.filter(isReferred)
  const hired = referred.filter(isHired)
  // The bonus sum covers hired referrals not yet paid out; a missing or non-numeric premia adds 0.
  // Unpaid 500 and 200 beside a paid 300 give 700.
  return {
    polecen: referred.length,
    przyjetychZPolecen: hired.length,
    zostalo: stayed.length,
    zostaloZPolecen: stayed.filter(isReferred).length,
    premiaDoWyplaty: hired
      .filter(({ polecenie }) => !polecenie?.wyplacona)
      .reduce((sum, { polecenie }) => sum + (Number(polecenie?.premia) || 0), 0),
  }
}

/** What is often written to a candidate. */
export function szablonySmsKandydata({ imie }: Pick<Kandydat, 'imie'>, office = ''): (readonly [string, string])[] {
  // The line break belongs to the office text, so without an office the message does not end in an
  // empty line.
  const values = { a: imie, b: office && `\n${office}` }
  const text = (key: string) => translate(key, values)
  return [
    [translate('sek.PanelRekrutacja.nieOdebralA'), text('sek.PanelRekrutacja.dzienDobryProbowalismySieDodzwonicW')],
    [
      translate('sek.PanelRekrutacja.zaproszenie'),
      text('sek.PanelRekrutacja.dzienDobryDziekujemyZaZgloszenieZaprasza'),
    ],
    [translate('pushReminder.title'), text('sek.PanelRekrutacja.dzienDobryPrzypominamyONaszymSpotkaniu')],
  ]
}
