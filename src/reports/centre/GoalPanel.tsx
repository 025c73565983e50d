/*
 * Shows the month's premium against its goal and lets those who may set the goal change it in
 * place. GoalPanel decides from the ReportGoal flags what is visible and holds only whether the
 * editor is open. GoalEditor keeps the typed text and hands it to setGoal, whose result decides
 * between closing and showing an error. A goal of 0 means that none is set, and every comparison
 * with the goal is left out then.
 */
import { Check, X } from 'lucide-react'
import { useState } from 'react'
import { nameOfChosen } from '@/core/people/people'
import { withColon } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { Progress } from '@/ui/Progress'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import type { ReportGoal } from '../goals/useGoal'
import { procentDo100 } from '../statistics'
import { liczbaPl, type ReportForecast } from './reportFigures'

interface Props {
  goal: ReportGoal
  selectedAgentFilter: string
  premium: number
  forecast: ReportForecast
}

/** The month's premium beside its goal. */
export function GoalPanel({ goal, selectedAgentFilter, premium, forecast }: Props) {
  const { t } = useText('raporty')
  const { t: own } = useText('sek.ReportsView')
  const { t: full } = useText()
  const { cel, choice, miesiac, maySet, isGiven, isSumOfAgents, isOnDeviceOnly, hasFailed } = goal
  const [isEditing, setIsEditing] = useState(false)
  // The team is tested first, then a chosen agent, and the viewer's own goal is what remains. The
  // chosen agent may be missing from choice, so nameOfChosen is then given an empty list beside
  // the filter's value.
  const label = choice.zespol
    ? t('goalTeam')
    : choice.wybrano
      ? own('cel', { p0: nameOfChosen(selectedAgentFilter, choice.agent ? [choice.agent] : []) })
      : t('goalOwn')
  // Worked out even for a goal of 0, but shown only where cel is above 0.
  const percent = procentDo100(premium, cel)

  // Changing the goal needs maySet and a goal that is not given from elsewhere; the editor tests
  // both again, so it vanishes if either changes while it is open. The goal's amount is shown to
  // everyone, while the progress bar and the prompt to set a goal need maySet. A forecast that
  // exactly equals the goal counts as reaching it: 10000 against 10000 gets the success colour.
  return (
    <div className="flex min-w-0 flex-1 flex-col gap-2">
      <div className="flex min-h-7 flex-wrap items-center justify-between gap-2">
        <p className="caption min-w-0 wrap-anywhere">
          {`${label} · ${miesiac}`}
          {isSumOfAgents && own('sumaCelowAgentow')}
        </p>
        {maySet && !isGiven && !isEditing && (
          <Button size="sm" onClick={() => setIsEditing(true)}>
            {cel > 0 ? t('changeGoal') : t('setGoal')}
          </Button>
        )}
      </div>
      {maySet && !isGiven && isEditing && <GoalEditor goal={goal} onClose={() => setIsEditing(false)} />}
      <p className="num">
        <b className="text-xl font-semibold">{liczbaPl(premium)}</b> PLN
        {cel > 0 && (
          <>
            {' '}
            <span className="whitespace-nowrap text-muted">{`/ ${liczbaPl(cel)} PLN`}</span>
          </>
        )}
      </p>
      {maySet &&
        (cel > 0 ? (
          <div className="flex items-center gap-2">
            <Progress thick className="flex-1" label={label} value={percent} color={kolorRealizacjiCelu(percent)} />
            <span className="num text-sm font-semibold">{percent}%</span>
          </div>
        ) : (
          <p className="caption">{t('setGoalPrompt')}</p>
        ))}
      {hasFailed && <p className="text-sm text-warning-text">{full('sek.ZespolView.bladCelow')}</p>}
      {maySet && cel > 0 && isOnDeviceOnly && (
        <p className="text-sm text-warning-text">{own('celZapisanyTylkoNaTymKomputerze')}</p>
      )}
      {forecast.applies && cel > 0 && (
        <p className="caption flex flex-wrap justify-between gap-x-3">
          <span className={forecast.projectedEOM >= cel ? 'text-success-text' : 'text-warning-text'}>
            {`${withColon(t('forecast'))} ${liczbaPl(forecast.projectedEOM)} PLN`}
          </span>
          <span>{`${withColon(t('workDays'))} ${forecast.workDaysLeft}`}</span>
        </p>
      )}
    </div>
  )
}

function GoalEditor({ goal: { cel, setGoal }, onClose }: { goal: ReportGoal; onClose: () => void }) {
  const { t } = useText('raporty')
  // The field starts with the present goal written with a decimal comma, so 1250.5 appears as
  // 1250,5. A goal of 0 starts as an empty field, which lets the placeholder show.
  const [typed, setTyped] = useDraft(null, '', cel > 0 ? String(cel).replace('.', ',') : '')
  const [isWrong, setIsWrong] = useState(false)

  // Serves both the Enter key and the tick button. The raw text goes to setGoal, and a falsy
  // result keeps the editor open with the typed text still in it, so it can be corrected.
  function save() {
    if (setGoal(typed)) onClose()
    else setIsWrong(true)
  }

  return (
    <div
      className="flex items-start gap-1.5"
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return
        // Stops Escape from also reaching handlers of the elements around the editor, which could
        // close more than this field.
        event.stopPropagation()
        onClose()
      }}
    >
      <Field className="flex-1" error={isWrong ? t('goalUnreadable') : undefined}>
        <TextInput
          autoFocus
          size="md"
          inputMode="decimal"
          aria-label={t('setGoal')}
          placeholder={t('goalPlaceholder')}
          value={typed}
          onChange={(text) => {
            setTyped(text)
            // The error belongs to the text last tried, so it goes at the first change and returns
            // only with another failed save.
            setIsWrong(false)
          }}
          onEnter={save}
        />
      </Field>
      <IconButton variant="primary" label={t('saveGoal')} icon={Check} onClick={save} />
      <IconButton label={t('cancelGoal')} icon={X} onClick={onClose} />
    </div>
  )
}
