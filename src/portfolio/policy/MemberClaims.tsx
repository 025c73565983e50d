import { X } from 'lucide-react'
import { PrzyciskPomocnikaZgloszenia } from '@/claims/assistant/PrzyciskPomocnikaZgloszenia'
import { StatusZgloszenia } from '@/claims/assistant/StatusZgloszenia'
import { PodpowiedzPortfela } from '@/claims/policy/PodpowiedzPortfela'
import type { ClaimsOfClient } from '@/claims/policy/useSzkodyKlienta'
import { type ClaimsHelper, keepsClaimsOf, useClaimsPilot } from '@/claims/claimsViewer'
import { czyOsobowa } from '@/core/claims/claimKinds'
import { kindOfEntry } from '@/core/claims/portfolioEntries'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { newMemberClaim } from '@/core/policies/policies'
import type { EditedMember, EditedPolicy } from './policyForm'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Lead } from '@/core/records/lead'
import type { MemberClaim, Policy } from '@/core/records/policy'
import { translate, withColon } from '@/core/texts/text'
import { dzisIso } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { IconButton } from '@/ui/IconButton'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

/** The suggestions for what happened. */
export const claimTypesId = 'kelvo-claim-types'

/** What the pieces about claims need to know of a stored policy. */
export interface ClaimsOfPolicy extends ClaimsOfClient {
  polisa: Policy
  polisaIdx: number
}

interface Props extends ClaimsHelper {
  member: EditedMember
  policy: EditedPolicy
  /** Missing for a client or a policy that is not stored yet. */
  lead: Lead | undefined
  onChange: (change: (claims: readonly MemberClaim[]) => MemberClaim[]) => void
}

/** What an insured person was paid, as noted beside him. */
export function MemberClaims({ member, policy, lead, onChange, ...viewer }: Props) {
  const hasCases = useClaimsPilot(viewer)
  const claims = (member.claims ?? []).filter(({ sprawaId }) => !(sprawaId && hasCases))
  // A personal case holds no words that tell of somebody's health, so those of its agent stay here.
  const isOwn = !!lead && keepsClaimsOf(lead, viewer.user)
  const told = (member.claims ?? []).filter(
    (claim) => isOwn && !claims.includes(claim) && czyOsobowa(kindOfEntry(claim, policy)),
  )
  const { t } = useText('policyLines')
  const total = claims.reduce((sum, { amount }) => sum + (readMoney(amount) ?? 0), 0)

  function set(claimId: string, changes: Partial<MemberClaim>) {
    onChange((all) => all.map((claim) => (claim.id === claimId ? { ...claim, ...changes } : claim)))
  }

  return (
    <div className="mt-3 flex flex-col gap-2 rounded-md bg-fill p-3">
      <div className="flex flex-wrap items-baseline justify-between gap-3">
        <h4 className="font-semibold">{t('claimsTitle')}</h4>
        {claims.length > 0 && (
          <span className="num text-sm">
            {withColon(t('claimsTotal'))} {formatMoney(total, translate('dashboard.currency'))}
          </span>
        )}
      </div>
      {claims.length + told.length === 0 && <p className="text-sm text-muted">{t('claimsNone')}</p>}
      <ul className="text-sm text-soft empty:hidden">
        {told.map(({ id, date, type, opis }) => (
          <li key={id} className="wrap-anywhere">
            {[date, type, opis].filter(Boolean).join(' · ')}
          </li>
        ))}
      </ul>
      {claims.map((claim) => (
        <div
          key={claim.id}
          className="grid items-center grid-cols-[9.5rem_minmax(0,1fr)_8rem_auto] gap-2 narrow:grid-cols-2"
        >
          <DateInput past aria-label={t('claimDate')} value={claim.date} onChange={(date) => set(claim.id, { date })} />
          <TextInput
            aria-label={t('claimType')}
            placeholder={t('claimType')}
            list={claimTypesId}
            value={claim.type}
            onChange={(type) => set(claim.id, { type })}
          />
          <TextInput
            aria-label={t('claimAmount')}
            placeholder={t('claimAmount')}
            inputMode="decimal"
            className="num"
            value={claim.amount}
            onChange={(typed) => set(claim.id, { amount: typed.replace(/[^\d.,]/g, '') })}
          />
          <IconButton
            idle
            label={t('claimRemove')}
            icon={X}
            onClick={() => onChange((all) => all.filter(({ id }) => id !== claim.id))}
          />
          <div className="col-span-full empty:hidden">
            <StatusZgloszenia wpis={claim} onZmiana={(changes) => set(claim.id, changes)} />
          </div>
        </div>
      ))}
      <PodpowiedzPortfela {...viewer} isOthersClient={!!lead && !isOwn}>
        <div className="flex flex-wrap gap-2">
          <Button size="sm" onClick={() => onChange((all) => [...all, newMemberClaim(dzisIso())])}>
            {t('claimAdd')}
          </Button>
          {lead && (
            <PrzyciskPomocnikaZgloszenia
              {...viewer}
              lead={lead}
              polisa={policy}
              osoba={member}
              onDodaj={(entry) => onChange((all) => [...all, entry])}
            />
          )}
        </div>
      </PodpowiedzPortfela>
    </div>
  )
}
