import { CalendarDays, Trash2, Umbrella, X } from 'lucide-react'
import { memo } from 'react'
import { newMemberClaim } from '@/core/policies/policies'
import type { EditedMember } from '@/core/policies/policyForm'
import { parsujSkladke } from '@/core/readAmounts'
import type { MemberClaim } from '@/core/records/policy'
import { formatAmount2 } from '@/core/formatAmounts'
import { translate } from '@/core/text'
import { memberAge, normalizeDateInput } from '@/core/time/readTimes'
import { dzisIso } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { MonthPicker } from '@/ui/MonthPicker'
import { Popover } from '@/ui/Popover'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { type ChangeForm, changeMembers } from '../client/clientForm'
import { isoToDisplayDate, maskBirthdateTyping } from './birthdates'

/** The suggestions for what happened. */
export const claimTypesId = 'kelvo-claim-types'

interface Props {
  member: EditedMember
  /** Counted from 1. */
  place: number
  isGroup: boolean
  /** His claims are in sight. */
  isOpen: boolean
  edit: (change: ChangeForm) => void
  onToggle: (memberId: string | null) => void
}

function changeMember(memberId: string, change: (member: EditedMember) => Partial<EditedMember>): ChangeForm {
  return changeMembers((all) =>
    all.map((member) => (member.id === memberId ? { ...member, ...change(member) } : member)),
  )
}

/** Remembered, because a key pressed in one row of hundreds must not draw the others. */
export const MemberRow = memo(function MemberRow({ member, place, isGroup, isOpen, edit, onToggle }: Props) {
  const { t } = useText()
  const { id, name, relation, birthdate, notes, claims = [] } = member
  const set = (changes: Partial<EditedMember>) => edit(changeMember(id, () => changes))

  return (
    <div className="border-t py-2.5">
      <div className="grid grid-cols-[1.5rem_minmax(0,3fr)_minmax(0,2fr)_9.5rem_3rem_minmax(0,2fr)_auto] items-end gap-x-3 gap-y-2 @max-4xl/area:grid-cols-2">
        <span className="num pb-2 text-sm text-muted @max-4xl/area:hidden">{place}</span>
        <Field label={t('portfolio.memberName')}>
          <TextInput
            placeholder={t('sek.PortfolioView.imieNazwisko')}
            value={name}
            onChange={(text) => set({ name: text })}
          />
        </Field>
        <Field label={isGroup ? t('portfolio.memberPackage') : t('portfolio.memberRelation')}>
          <TextInput
            placeholder={isGroup ? t('sek.PortfolioView.npRozszerzony') : t('sek.PortfolioView.npZona')}
            value={relation}
            onChange={(text) => set({ relation: text })}
          />
        </Field>
        <Birthdate value={birthdate} onChange={(day) => set({ birthdate: day })} />
        <Field label={t('portfolio.memberAge')}>
          <p className="num flex h-lg items-center">{memberAge(birthdate) ?? '--'}</p>
        </Field>
        <Field label={t('portfolio.memberNotes')}>
          <TextInput
            placeholder={t('sek.PortfolioView.npNnwZwolnienie')}
            value={notes}
            onChange={(text) => set({ notes: text })}
          />
        </Field>
        <div className="flex items-center justify-end gap-1 pb-0.5">
          <IconButton
            label={t('policyLines.claimsTitle')}
            icon={Umbrella}
            count={claims.length}
            pressed={isOpen}
            onClick={() => onToggle(isOpen ? null : id)}
          />
          <IconButton
            idle
            label={t('common.delete')}
            icon={Trash2}
            onClick={() => edit(changeMembers((all) => all.filter((other) => other.id !== id)))}
          />
        </div>
      </div>
      {isOpen && (
        <MemberClaims
          claims={claims}
          onChange={(change) => edit(changeMember(id, (now) => ({ claims: change(now.claims ?? []) })))}
        />
      )}
    </div>
  )
})

interface BirthdateProps {
  value: string | undefined
  onChange: (birthdate: string) => void
}

/** Also keeps what is no full date, such as a year alone. */
function Birthdate({ value, onChange }: BirthdateProps) {
  const { t } = useText()
  const day = normalizeDateInput(value)

  return (
    <Field label={t('portfolio.birthdate')}>
      <TextInput
        inputMode="decimal"
        className="num"
        placeholder={t('sek.PortfolioView.ddMmRrrrLub8Cyfr')}
        value={isoToDisplayDate(value)}
        onChange={(typed) => onChange(maskBirthdateTyping(typed))}
        onBlur={() => day !== (value ?? '') && onChange(day)}
        end={
          <Popover trigger={<IconButton label={t('kit.openCalendar')} icon={CalendarDays} size="sm" />}>
            {(close) => (
              <MonthPicker
                value={day}
                onChange={(picked) => {
                  onChange(picked)
                  close()
                }}
              />
            )}
          </Popover>
        }
      />
    </Field>
  )
}

interface ClaimsProps {
  claims: readonly MemberClaim[]
  onChange: (change: (claims: readonly MemberClaim[]) => MemberClaim[]) => void
}

function MemberClaims({ claims, onChange }: ClaimsProps) {
  const { t } = useText('policyLines')
  const total = claims.reduce((sum, { amount }) => sum + parsujSkladke(amount), 0)

  function set(claimId: string, changes: Partial<MemberClaim>) {
    onChange((all) => all.map((claim) => (claim.id === claimId ? { ...claim, ...changes } : claim)))
  }

  return (
    <div className="mt-3 flex flex-col gap-2 rounded-md bg-fill p-3">
      <div className="flex flex-wrap items-baseline justify-between gap-3">
        <h4 className="font-semibold">{t('claimsTitle')}</h4>
        {claims.length > 0 && (
          <span className="num text-sm">
            {t('claimsTotal')}: {formatAmount2(total)} {translate('dashboard.currency')}
          </span>
        )}
      </div>
      {claims.length === 0 && <p className="text-sm text-muted">{t('claimsNone')}</p>}
      {claims.map((claim) => (
        <div key={claim.id} className="grid grid-cols-[9.5rem_minmax(0,1fr)_8rem_auto] gap-2 narrow:grid-cols-2">
          <DateInput aria-label={t('claimDate')} value={claim.date} onChange={(date) => set(claim.id, { date })} />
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
        </div>
      ))}
      <div className="flex flex-wrap gap-2">
        <Button size="sm" onClick={() => onChange((all) => [...all, newMemberClaim(dzisIso())])}>
          {t('claimAdd')}
        </Button>
      </div>
    </div>
  )
}
