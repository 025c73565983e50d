import { rodzajeSzkod } from '@/core/claims/claimKinds'
import { etykietaRodzaju } from '@/core/claims/claimWording'
import type { ClaimKindId } from '@/core/records/claim'
import { ChipGroup } from '@/ui/ChipGroup'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'

interface Props {
  label: string
  value: ClaimKindId | ''
  onChange: (kind: ClaimKindId | '') => void
}

/** One kind of claim, or none: a second press takes the choice back. */
export function ClaimKindChips({ label, value, onChange }: Props) {
  const { t } = useText()
  return (
    <Field label={label}>
      <ChipGroup
        options={rodzajeSzkod.map(({ id }) => ({ value: id, label: t(etykietaRodzaju(id)) }))}
        value={value}
        onChange={(kind) => onChange(kind === value ? '' : kind)}
      />
    </Field>
  )
}
