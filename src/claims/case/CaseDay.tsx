import { isImpossibleDay, lastDayOfEvent } from '@/core/claims/claimDeadlines'
import { warsawToday } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'
import type { Sprawa } from '../caseServices'
import type { CasePart } from './casePart'

interface Props extends CasePart {
  name: 'clarified' | 'dataDecyzji' | 'dataReklamacji' | 'dataZdarzenia'
  label: string
  hint?: string
  stored: string
  /** Offered while none is stored. */
  suggested?: string
  action: (day: string) => Promise<Sprawa>
  successText?: string
}

/** A day of the claim by which its deadlines go, with a button that stores it. */
export function CaseDay(part: Props) {
  const { name, label, hint, stored, suggested = '', action, successText } = part
  const { sprawa, drafts, setDraft, dropDraft, isBlocked, wykonajAkcjeSprawy } = part
  const { t } = useText('szkody')
  const day = drafts[name] ?? (stored || suggested)
  const isOfEvent = name === 'dataZdarzenia'
  const fault = day !== stored && faultOf(day)

  function faultOf(given: string): string | false {
    const lastDay = lastDayOfEvent(sprawa, warsawToday())
    if (isOfEvent) return given > lastDay && t('zdarzenieZaPozno', { data: lastDay })
    return isImpossibleDay(given, sprawa, warsawToday()) && t('sprawa.niemozliwyDzien', { data: sprawa.dataZdarzenia })
  }

  async function save() {
    if (await wykonajAkcjeSprawy(name, () => action(day), successText)) dropDraft(name, drafts[name])
  }
  return (
    <div className="flex flex-wrap items-start gap-2">
      <Field required={isOfEvent} label={label} hint={hint} error={fault} className="max-w-64 flex-1">
        <DateInput past value={day} onChange={(date) => setDraft(name, date)} />
      </Field>
      <Button
        saves
        size="lg"
        className="mt-6"
        disabled={day === stored || !!fault || (isOfEvent && !day) || isBlocked(name)}
        onClick={save}
      >
        {t('zapisz')}
      </Button>
    </div>
  )
}
