import { ChevronDown } from 'lucide-react'
import { withColon } from '@/core/texts/text'
import { ageFromBirthdate } from '@/core/time/readTimes'
import type { Lead } from '@/core/records/lead'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Popover } from '@/ui/Popover'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import type { ChangeFilters, ListFilters } from './listFilters'

const years = { type: 'number', inputMode: 'numeric', min: 0, max: 120, step: 1, size: 'md' } as const

interface Props extends Pick<ListFilters, 'wiekOd' | 'wiekDo' | 'wiekBezDaty'> {
  leads: readonly Lead[]
  isTrash: boolean
  onChange: ChangeFilters
}

export function AgeFilter(props: Props) {
  const { t } = useText('sek.GornyPasekListy')
  const { wiekOd, wiekDo } = props
  const isSet = Boolean(wiekOd || wiekDo)
  const trigger = (
    <Button variant="ghost" iconEnd={ChevronDown} pressed={isSet} className="flex-none tight:px-1.5">
      {isSet ? `${withColon(t('wiek'))} ${wiekOd || 0}-${wiekDo || '∞'}` : t('wiek')}
    </Button>
  )
  return (
    <Popover trigger={trigger}>
      <AgePanel {...props} />
    </Popover>
  )
}

function AgePanel({ leads, isTrash, wiekOd, wiekDo, wiekBezDaty, onChange }: Props) {
  const { t } = useText('sek.GornyPasekListy')
  const n = leads.filter(
    (lead) =>
      Boolean(lead.deleted) === isTrash && lead.clientType !== 'Instytucja' && !ageFromBirthdate(lead.birthdate),
  ).length

  return (
    <div className="flex w-60 flex-col items-start gap-3">
      <div className="flex items-center gap-2">
        <TextInput
          {...years}
          aria-label={t('od')}
          placeholder={t('od')}
          value={wiekOd}
          onChange={(age) => onChange({ wiekOd: age })}
        />
        –
        <TextInput
          {...years}
          aria-label={t('do')}
          placeholder={t('do')}
          value={wiekDo}
          onChange={(age) => onChange({ wiekDo: age })}
        />
      </div>
      <Checkbox
        label={t('pokazBezDatyN', { n })}
        checked={wiekBezDaty}
        onChange={(keep) => onChange({ wiekBezDaty: keep })}
      />
      {(wiekOd || wiekDo) && (
        <Button size="sm" onClick={() => onChange({ wiekOd: '', wiekDo: '', wiekBezDaty: false })}>
          {t('wyczysc')}
        </Button>
      )}
    </div>
  )
}
