import { translateMask } from '@/core/leads/maskLead'
import type { OtherRecords } from '@/core/leads/otherRecords'
import { formatDateTime } from '@/core/time/formatDates'
import { withColon } from '@/core/texts/text'
import { Checkbox } from '@/ui/Checkbox'
import { toggled } from '@/ui/option'
import { useText } from '@/ui/useText'

interface Props {
  records: OtherRecords
  chosen: readonly string[]
  onChoose: (ids: string[]) => void
  nameOf: (email: string) => string
}

/** Families share numbers, so nothing is ticked by itself. */
export function OtherRecordsFields({ records: { cards, calls }, chosen, onChoose, nameOf }: Props) {
  const { t } = useText()
  const box = (id: string, label: string, hint: string) => (
    <Checkbox
      key={id}
      label={label}
      hint={hint}
      checked={chosen.includes(id)}
      onChange={() => onChoose(toggled(chosen, id))}
    />
  )

  return (
    <div role="group" aria-label={t('gdpr.others')} className="flex flex-col gap-2">
      <p className="font-medium">{t('gdpr.others')}</p>
      <div className="flex max-h-60 flex-col items-start gap-2 overflow-y-auto touch:gap-0">
        {cards.map(({ id, name, agentEmail, isDeletedForGood }) => {
          const adviser = agentEmail && `${withColon(t('userMgmt.roleAdvisor'))} ${nameOf(agentEmail)}`
          const hint = [adviser, isDeletedForGood && t('gdpr.deletedForGood')].filter(Boolean).join(' · ')
          return box(id, translateMask(name) || t('emailStudio.noName'), hint)
        })}
        {calls.map(({ id, name, createdAt }) =>
          box(id, `${withColon(t('secretariat.secInbound'))} ${name}`, formatDateTime(createdAt)),
        )}
      </div>
      <p className="caption">{t('gdpr.othersHint')}</p>
    </div>
  )
}
