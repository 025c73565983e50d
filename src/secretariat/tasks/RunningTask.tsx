import { Trash2 } from 'lucide-react'
import { officeTaskCancelReasons } from '@/core/secretariat/newOfficeTask'
import { personLabel } from '@/core/people/people'
import { translateStoredValue } from '@/core/texts/text'
import { formatRecentTime } from '@/core/time/formatDates'
import { db } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { MatterRow } from '../MatterRow'
import { cancelOfficeTask, deleteOfficeTask } from '../officeTasks'
import { TaskThread } from '../TaskThread'
import type { OrderedTaskProps } from './FinishedTask'

interface Props extends OrderedTaskProps {
  isEnding: boolean
  onEnding: (isEnding: boolean) => void
  /** Else nobody does it but himself. */
  isServed: boolean
}

/** An open task. Before anybody has seen it, it can vanish; afterwards it is cancelled, with a reason. */
export function RunningTask({ task, user, isBusy, write, isEnding, onEnding, isServed }: Props) {
  const { t } = useText('sek.BossTasksPanel')
  const { t: general } = useText()
  const { seenAt, claimedBy, claimedByName, dueDate, dueTime, assistantName, assistantEmail, leadName } = task

  async function end(action: () => Promise<void>) {
    if (await write(task.id, action)) onEnding(false)
  }

  return (
    <MatterRow
      title={task.title}
      tone={task.priority === 'urgent' ? 'danger' : undefined}
      badges={
        <>
          {task.priority === 'urgent' && <Badge tone="danger">{t('pilne')}</Badge>}
          {dueDate && (
            <Badge tone="warning" className="num">
              {dueDate} {dueTime}
            </Badge>
          )}
          {isServed ? (
            <Badge tone={seenAt ? 'info' : 'neutral'}>{t(seenAt ? 'otwarte' : 'jeszczeNieotwarte')}</Badge>
          ) : (
            <Badge tone="warning">{general('office.noAssistant')}</Badge>
          )}
          {claimedBy && (
            <Badge tone="accent">
              {t('robi')} {claimedByName || personLabel(claimedBy)}
            </Badge>
          )}
        </>
      }
      text={task.details}
      meta={
        <>
          {assistantName || assistantEmail || t('dlaCalegoSekretariatu')}
          {leadName && ` · ${leadName}`} {t('zlecone')} {formatRecentTime(task.createdAt)}
        </>
      }
      actions={
        seenAt ? (
          <Button
            variant="ghost"
            title={t('odwolajZlecenieZostaloJuzOtwarte')}
            disabled={isBusy}
            onClick={() => onEnding(true)}
          >
            {t('odwolaj')}
          </Button>
        ) : (
          <IconButton
            label={t('usunZlecenieNiktGoJeszczeNie')}
            icon={Trash2}
            disabled={isBusy}
            onClick={() => onEnding(true)}
          />
        )
      }
    >
      {isEnding && (
        <div className="rounded-md bg-fill p-3">
          <p className="mb-2 text-sm">
            {t(seenAt ? 'dlaczegoOdwolujeszSekretariatToZobaczy' : 'usunacToZlecenieNaZawszeNikt')}
          </p>
          <div className="flex flex-wrap gap-2">
            {seenAt ? (
              officeTaskCancelReasons.map((reason) => (
                <Button
                  key={reason}
                  disabled={isBusy}
                  onClick={() => end(() => cancelOfficeTask(db, task.id, reason, user.email))}
                >
                  {translateStoredValue(reason)}
                </Button>
              ))
            ) : (
              <Button variant="danger" disabled={isBusy} onClick={() => end(() => deleteOfficeTask(db, task))}>
                {t('takUsun')}
              </Button>
            )}
            <Button variant="ghost" disabled={isBusy} onClick={() => onEnding(false)}>
              {t(seenAt ? 'anuluj' : 'zostaw')}
            </Button>
          </div>
        </div>
      )}
      <TaskThread task={task} user={user} side="boss" isReadOnly={!isServed} />
    </MatterRow>
  )
}
