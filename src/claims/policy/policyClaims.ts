// Which claims belong to a policy of the portfolio, and to a person insured on it.
import { chosenPolicies, isPolicyOfClaim } from '@/core/claims/portfolioEntries'
import { zaokraglij2 } from '@/core/amounts/formatAmounts'
import { toSamoTowarzystwo } from '@/core/policies/insurers'
import type { PolisaSprawy, SprawaSzkody } from '@/core/records/claim'
import type { Policy } from '@/core/records/policy'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Translate } from '@/core/texts/text'

type Claim = Pick<SprawaSzkody, 'deleted' | 'zrodlo' | 'polisy' | 'poszkodowany' | 'kwoty' | 'towarzystwo' | 'wyplaty'>

/** Those that the policy should pay for. */
export function sprawyPolisy<C extends Claim>(claims: readonly C[], policy: Policy, idx: number): C[] {
  return claims.filter(
    (claim) => !claim.deleted && chosenPolicies(claim).some((entry) => isPolicyOfClaim(entry, policy, idx)),
  )
}

export function sprawyOsoby<C extends Claim>(claimsOfPolicy: readonly C[], name: string | undefined): C[] {
  const asked = toLowerTrimmed(name)
  return asked ? claimsOfPolicy.filter(({ poszkodowany }) => toLowerTrimmed(poszkodowany?.imie) === asked) : []
}

/** A claim follows one insurer, and others whose policies were chosen pay nothing. */
export function payingPolicies(claim: Claim): PolisaSprawy[] {
  const chosen = chosenPolicies(claim)
  const ofInsurer = chosen.filter((entry) => toSamoTowarzystwo(entry.towarzystwo, claim.towarzystwo))
  return ofInsurer.length > 0 ? ofInsurer : chosen
}

/** "Polisa 2026/123": tells the claims from two policies of one kind apart. Empty where several pay. */
export function polisaSprawyZNumerem(claim: Claim, t: Translate): string {
  const [policy, ...others] = payingPolicies(claim)
  return policy?.numer && others.length === 0 ? `${t('portfolio.policyNum')} ${policy.numer}` : ''
}

/** What a claim has brought from this policy. A payout that names none counts on each that pays. */
export function wyplataZPolisy(claim: Claim, policy: Policy, idx: number): number {
  const paying = payingPolicies(claim)
  const others = paying.filter((entry) => !isPolicyOfClaim(entry, policy, idx))
  if (others.length === paying.length) return 0
  const fromOthers = (claim.wyplaty ?? []).filter(({ polisa }) => others.some(({ klucz }) => klucz === polisa))
  return fromOthers.reduce((sum, { kwota }) => zaokraglij2(sum - kwota), Number(claim.kwoty?.wyplacona) || 0)
}

export function sumaWyplat(claims: readonly Claim[], policy: Policy, idx: number): number {
  return zaokraglij2(claims.reduce((sum, claim) => sum + wyplataZPolisy(claim, policy, idx), 0))
}
