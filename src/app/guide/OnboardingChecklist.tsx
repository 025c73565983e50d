import { Circle, CircleCheck, Trophy, X } from 'lucide-react'
import { useState } from 'react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { IconTile } from '@/ui/IconTile'
import { Notice } from '@/ui/Notice'
import { Progress } from '@/ui/Progress'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { dismissChecklist, type OnboardingTask } from './onboardingTasks'

/** Five first tasks that tick themselves off, folded to one line on every view. */
export function OnboardingChecklist({ tasks }: { tasks: readonly OnboardingTask[] }) {
  const { t } = useText('onboarding')
  const [isDismissed, setIsDismissed] = useState(false)
  if (isDismissed) return null

  const doneCount = tasks.filter(({ done }) => done).length
  const isAllDone = doneCount === tasks.length

  function dismiss() {
    dismissChecklist()
    setIsDismissed(true)
  }

  return (
    <Notice>
      <aside data-yields aria-label={t('title')} className="w-full rounded-lg bg-raised px-4 shadow-pop">
        <Section
          title={t(isAllDone ? 'allDone' : 'title')}
          badge={!isAllDone && <Badge tone="accent">{`${doneCount}/${tasks.length}`}</Badge>}
          actions={<IconButton size="sm" icon={X} label={t('dismiss')} onClick={dismiss} />}
        >
          {isAllDone ? (
            <div className="flex items-center gap-3">
              <IconTile large icon={Trophy} tone="success" />
              <div className="flex-1">
                <p className="font-medium">{t('congratsTitle')}</p>
                <p className="text-sm text-muted">{t('congratsDesc')}</p>
              </div>
              <Button onClick={dismiss}>{t('close')}</Button>
            </div>
          ) : (
            <>
              <Progress value={(doneCount / tasks.length) * 100} label={t('title')} />
              <ul className="mt-3 grid gap-x-4 gap-y-2 @2xl/area:grid-cols-2 @5xl/area:grid-cols-5">
                {tasks.map((task) => (
                  <TaskLine key={task.id} task={task} />
                ))}
              </ul>
              <div className="-mb-2 flex items-center justify-between">
                <p className="caption">{t('firstDays')}</p>
                <Button size="sm" variant="ghost" onClick={dismiss}>
                  {t('skip')}
                </Button>
              </div>
            </>
          )}
        </Section>
      </aside>
    </Notice>
  )
}

function TaskLine({ task: { label, description, done } }: { task: OnboardingTask }) {
  const { t } = useText()
  const Mark = done ? CircleCheck : Circle

  return (
    <li className="flex gap-2 text-sm">
      <Mark className={classes('mt-0.5 shrink-0', done ? 'text-success-text' : 'text-faint')} />
      {done ? (
        <s className="text-muted">{t(label)}</s>
      ) : (
        <div>
          <p className="font-medium">{t(label)}</p>
          <p className="caption">{t(description)}</p>
        </div>
      )}
    </li>
  )
}
