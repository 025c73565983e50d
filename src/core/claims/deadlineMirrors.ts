// A claim's deadlines stand among the office's hard deadlines too, so that reminders of them go out.
import type { Path } from '../database/documents'
import { newHardDeadline } from '../secretariat/hardDeadlines'
import { toLowerTrimmed } from '../contact/emails'
import { DEFAULT_LANGUAGE } from '../texts/languages'
import { claimDeadlineId, hardDeadlinesCollection } from '../database/paths'
import type { ClaimDeadlineKind, SprawaSzkody, TerminSprawy } from '../records/claim'
import type { HardDeadline } from '../records/hardDeadline'
import { currentLanguage, translate } from '../texts/text'
import type { Moment } from '../time/readTimes'
import type { ClaimAuthor } from './caseRecord'
import { rodzajeSzkod } from './claimKinds'
import { etykietaTerminu, podstawaTerminu, skutekTerminu } from './deadlineWording'

const reminderDays = [14, 7, 3, 1]

export function mirrorPath(caseId: string, kind: ClaimDeadlineKind): Path {
  return [hardDeadlinesCollection, claimDeadlineId(caseId, kind)]
}

/** Of two people hurt in one accident each has a deadline of that day: "Ola Karp (Piotr Karp)". */
export function whoseDeadline(client: string, person = '', insurer = ''): string {
  const isClient = toLowerTrimmed(person) === toLowerTrimmed(client)
  const more = [!isClient && person.trim(), insurer].filter(Boolean).join(', ')
  return more ? `${client} (${more})` : client
}

export function mirrorTitle(
  { rodzaj, leadName, poszkodowany }: Pick<SprawaSzkody, 'rodzaj' | 'leadName' | 'poszkodowany'>,
  kind: ClaimDeadlineKind,
): string {
  const person = poszkodowany?.klucz === 'klient' ? '' : poszkodowany?.imie
  return `${translate(etykietaTerminu(kind, rodzaj))}: ${whoseDeadline(leadName, person)}`.trim()
}

type WhichClaim = Pick<HardDeadline, 'towarzystwo' | 'numerSzkody' | 'miejsce'>

/** Tells a client's claims apart, which may have the same deadline on the same day. */
export function whichClaim(claim: SprawaSzkody): Required<WhichClaim> {
  const { towarzystwo, numerSzkodyTU, osobowa, miejsce } = claim
  return { towarzystwo, numerSzkody: numerSzkodyTU, miejsce: (!osobowa && miejsce) || '' }
}

export function whichClaimText({ towarzystwo, numerSzkody, miejsce }: WhichClaim): string {
  return [towarzystwo, numerSzkody, miejsce].filter(Boolean).join(' · ')
}

/** It is stored in Polish or in the language of whoever noted the claim; its readers may have another one. */
export function mirrorInWords(mirror: HardDeadline): Pick<HardDeadline, 'title' | 'consequence' | 'notes'> {
  const { szkodaTermin, title } = mirror
  if (!szkodaTermin) return mirror
  const kind = szkodaTermin as ClaimDeadlineKind
  // The label itself may hold a colon.
  const [, label, whose] = /^(.*): (.*)$/s.exec(title) ?? []
  // Its own words fit the kind of claim, which is not known here. Of a deleted client they are Polish and name nobody.
  const isReadable = label
    ? rodzajeSzkod.some(({ id }) => translate(etykietaTerminu(kind, id)) === label)
    : currentLanguage() === DEFAULT_LANGUAGE
  if (isReadable) return mirror
  return {
    title: [translate(etykietaTerminu(kind, null)), whose].filter(Boolean).join(': '),
    consequence: translate(skutekTerminu(kind)),
    notes: translate(podstawaTerminu(kind, null)),
  }
}

/** The record that the office's reminders go by. */
export function newMirror(
  { user }: ClaimAuthor,
  caseId: string,
  claim: SprawaSzkody,
  { rodzaj: kind, data }: TerminSprawy,
  now: Moment,
): HardDeadline {
  const deadline = newHardDeadline(
    {
      orgId: claim.orgId,
      ownerUid: user.uid,
      ownerEmail: user.email,
      leadId: claim.leadId,
      leadName: claim.leadName,
      title: mirrorTitle(claim, kind),
      kind: 'szkoda',
      date: data,
      consequence: translate(skutekTerminu(kind)),
      notes: translate(podstawaTerminu(kind, claim.rodzaj)),
      steps: reminderDays,
      actorEmail: user.email,
    },
    now,
  )
  return { ...deadline, szkodaId: caseId, szkodaTermin: kind, szkodaData: data, ...whichClaim(claim) }
}

export function withMirrorIds<Claim extends SprawaSzkody>(claim: Claim, caseId: string): Claim {
  const terminy = claim.terminy.map((deadline) => ({
    ...deadline,
    deadlineId: claimDeadlineId(caseId, deadline.rodzaj),
  }))
  return { ...claim, terminy }
}
