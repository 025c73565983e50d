import type { Kandydat } from '../records/recruitment'

type Confirmed = Pick<Kandydat, 'email' | 'emailPotwierdzenie'>

/** The mail that confirms his application went to an address that was corrected since. */
export function wentElsewhere({ email, emailPotwierdzenie }: Confirmed): boolean {
  return emailPotwierdzenie?.stan === 'wyslany' && !!emailPotwierdzenie.adres && emailPotwierdzenie.adres !== email
}

/** Whether the office may send it. */
export function mayBeConfirmed(candidate: Confirmed): boolean {
  const { emailPotwierdzenie } = candidate
  return !emailPotwierdzenie || emailPotwierdzenie.stan === 'blad' || wentElsewhere(candidate)
}
