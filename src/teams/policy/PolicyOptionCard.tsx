import { Check, TriangleAlert } from 'lucide-react'
import { comparePolicyCompliance } from '@/core/people/structurePolicy'
import type { PolitykaStruktury } from '@/core/records/organization'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { RadioGroup } from '@/ui/RadioGroup'
import { useText } from '@/ui/useText'
import { aspektyPolitykiStruktury } from './structurePolicyForm'
import type { PolePolityki, PolicyOffice } from './structurePolicyOptions'

type Value = PolePolityki['options'][number]['value']

interface Props {
  aspect: PolePolityki
  value: Value
  onChange: (value: Value) => void
  /** What is imposed now; the offices are judged by it. */
  stored: PolitykaStruktury
  offices: readonly PolicyOffice[]
  disabled: boolean
}

export function PolicyOptionCard({ aspect, value, onChange, stored, offices, disabled }: Props) {
  const { t } = useText()
  const { field, icon, titleKey, textKey, options } = aspect
  const judgedBy = stored[field] !== null && field !== 'dodawanieAgentow' && aspektyPolitykiStruktury[field]

  return (
    <Card icon={icon} title={t(titleKey)} text={t(textKey)}>
      <div role="group" aria-label={t(titleKey)}>
        <RadioGroup
          options={options.map((option, place) => ({ value: place, label: t(option.labelKey) }))}
          value={options.findIndex((option) => option.value === value)}
          disabled={disabled}
          onChange={(place) => onChange(options[place].value)}
        />
      </div>
      {judgedBy && offices.length > 0 && (
        <div className="mt-3 flex flex-wrap gap-1.5">
          {offices.map(({ orgId, nazwa, org }) => {
            const complies = comparePolicyCompliance(org, stored)[judgedBy] === true
            return (
              <Badge key={orgId} tone={complies ? 'success' : 'warning'} icon={complies ? Check : TriangleAlert}>
                {nazwa}
              </Badge>
            )
          })}
        </div>
      )}
    </Card>
  )
}
