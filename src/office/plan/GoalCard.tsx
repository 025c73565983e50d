import type { Stored } from '@/core/database/documents'
import { personLabel } from '@/core/people/people'
import type { OfficeGoal } from '@/core/records/office'
import { db } from '@/platform/database'
import { DeleteButton } from '@/secretariat/DeleteButton'
import { deleteOfficeGoal, goalPaceState, officeGoalMetrics } from '@/secretariat/officeGoals'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Progress } from '@/ui/Progress'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'

interface Props {
  goal: Stored<OfficeGoal>
  /** Missing while it is being counted, and when it can't be; null when only others may know it. */
  current: number | null | undefined
}

export function GoalCard({ goal, current }: Props) {
  const { t } = useText('sek.WorkPlanPanel')
  const [isDeleting, run] = useBusy()
  const { id, personName, personEmail, from, to, note, target } = goal
  const metric = officeGoalMetrics.find((one) => one.id === goal.metric)
  const pace = current == null ? null : goalPaceState(goal, current)
  const left = { zostalo: Math.max(0, target - (current ?? 0)), p1: metric?.unit() }
  const name = `${metric?.label() ?? goal.metric} — ${personName || personLabel(personEmail)}`

  async function remove() {
    try {
      await deleteOfficeGoal(db, id)
    } catch (error) {
      console.error('[Plan pracy]', error)
      setAiToast({ type: 'error', message: t('tenCelMozeUsunacTylkoJego') })
    }
  }

  return (
    <li aria-label={name} className="flex flex-col gap-2 border-t px-4 py-3 narrow:px-3">
      <div className="flex items-start gap-2">
        <div className="min-w-0 flex-1">
          {pace && (
            <Badge tone={pace.tone} className="mb-1">
              {pace.label}
            </Badge>
          )}
          <h3 className="font-medium wrap-anywhere">{name}</h3>
          <p className="caption wrap-anywhere">
            {from} — {to}
            {note && ` • ${note}`}
          </p>
        </div>
        <DeleteButton label={t('usun')} isBusy={isDeleting} onDelete={() => run(remove)} />
      </div>
      <div className="flex items-center gap-3">
        <Progress
          className="flex-1"
          label={name}
          tone={pace?.tone}
          value={Math.round(((current ?? 0) / target) * 100)}
        />
        <span className="num text-sm font-semibold">
          {current ?? '—'} / {target}
        </span>
      </div>
      {current === null && <p className="text-sm text-muted">{t('wynikuNieWidac')}</p>}
      {pace && (
        <p className="text-sm text-muted">
          {pace.stan === 'done'
            ? t('zrobioneMoznaOdpuscicAlboPodniescPoprzec')
            : t(pace.stan === 'missed' ? 'zabraklo' : 'zostalo', left)}
        </p>
      )}
    </li>
  )
}
