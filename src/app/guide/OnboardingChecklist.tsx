import { Circle, CircleCheck, Trophy, X } from 'lucide-react'
import { useState } from 'react'
import { readStored, writeStored } from '@/platform/deviceStore'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { IconTile } from '@/ui/IconTile'
import { Progress } from '@/ui/Progress'
import { Section } from '@/ui/Section'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { type FirstWeek, isRecentAccount, type OnboardingTask, onboardingTasks } from './onboardingTasks'

const onboardingDismissedKey = 'kelvo_onboarding_dismissed'

/** Five first tasks that tick themselves off. It stands in the flow of the home screen, so it covers nothing. */
export function OnboardingChecklist({ hasUsedAi, ...week }: FirstWeek & { hasUsedAi: boolean }) {
  const { t } = useText('onboarding')
  const now = useNow(60_000)
  const [isDismissed, setIsDismissed] = useState(() => readStored(onboardingDismissedKey) === 'true')
  const isRecent = isRecentAccount(week.user, now)
  if (isDismissed || (!isRecent && !hasUsedAi)) return null

  const tasks = onboardingTasks(week, hasUsedAi)
  const doneCount = tasks.filter(({ done }) => done).length
  const isAllDone = doneCount === tasks.length
  if (!isRecent && !isAllDone) return null

  function dismiss() {
    writeStored(onboardingDismissedKey, 'true')
    setIsDismissed(true)
  }

  return (
    <aside aria-label={t('title')} className="panel px-4">
      <Section
        defaultOpen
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
            <ul className="mt-3.5 grid gap-x-4 gap-y-2.5 @2xl/area:grid-cols-2 wide:grid-cols-5">
              {tasks.map((task) => (
                <TaskLine key={task.id} task={task} />
              ))}
            </ul>
            <div className="mt-1 -mb-1.5 flex items-center justify-between">
              <p className="caption">{t('firstDays')}</p>
              <Button size="sm" variant="ghost" onClick={dismiss}>
                {t('skip')}
              </Button>
            </div>
          </>
        )}
      </Section>
    </aside>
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
