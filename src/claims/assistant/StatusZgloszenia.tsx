import { useState } from 'react'
import { appendDictation } from '@/core/ai/dictatedText'
import { isToBeReported } from '@/core/claims/portfolioEntries'
import type { MemberClaim } from '@/core/records/policy'
import { warsawToday } from '@/core/time/today'
import { statusyWpisuSzkody } from '@/terms/reportingRules'
import { Badge } from '@/ui/Badge'
import { DictationField } from '@/ui/dictation/DictationField'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

const longestNumber = 60

const labelKeys = {
  zgloszona: 'szkody.pomocnik.statusZgloszona',
  wyplacona: 'szkody.pomocnik.statusWyplacona',
  odmowa: 'szkody.pomocnik.statusOdmowa',
}

interface Props {
  wpis: MemberClaim
  onZmiana: (patch: Partial<MemberClaim>) => void
}

/** What has become of a claim that was reported to the insurer. Entries typed by hand have no such line. */
export function StatusZgloszenia({ wpis, onZmiana }: Props) {
  const { t } = useText()
  const { status, towarzystwo, numerSzkody, zglosDo } = wpis
  if (!status) return null

  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1.5 text-sm">
      <Select
        size="sm"
        className="w-32"
        label={t('szkody.pomocnik.status')}
        options={statusyWpisuSzkody.map((id) => ({ value: id, label: t(labelKeys[id]) }))}
        value={status}
        onChange={(chosen) => onZmiana({ status: chosen })}
      />
      {towarzystwo && <span className="text-muted">{towarzystwo}</span>}
      {numerSzkody ? (
        <strong className="font-semibold select-all">{t('szkody.pomocnik.nr', { numer: numerSzkody })}</strong>
      ) : (
        <ClaimNumber wpis={wpis} onZmiana={onZmiana} />
      )}
      {isToBeReported(wpis) && zglosDo && (
        <Badge tone="warning">{t('szkody.pomocnik.zglosDo', { data: zglosDo })}</Badge>
      )}
    </div>
  )
}

/** The number counts once it has been typed to its end. */
function ClaimNumber({ wpis, onZmiana }: Props) {
  const { t } = useText('szkody.pomocnik')
  const [typed, setTyped] = useState('')

  function leave() {
    const numerSzkody = typed.trim()
    if (numerSzkody) onZmiana({ numerSzkody, dataZgloszenia: wpis.dataZgloszenia || warsawToday() })
  }
  return (
    <DictationField
      tryb="kod"
      className="w-44"
      onTekst={(spoken) => onZmiana({ numerSzkody: appendDictation('', spoken, 'kod', longestNumber) })}
    >
      <TextInput
        size="sm"
        maxLength={longestNumber}
        placeholder={t('wpiszNumer')}
        aria-label={t('wpiszNumer')}
        value={typed}
        onChange={setTyped}
        onBlur={leave}
      />
    </DictationField>
  )
}
