import { Check, ChevronRight, Play } from 'lucide-react'
import { useState } from 'react'
import { formatMinutesSeconds } from '@/core/time/timeOfDay'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dialog } from '@/ui/Dialog'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { getWatchedGuideSteps } from './guideProgress'
import { guideStepTable } from './guideSteps'
import { formatGuideDuration, groupTopics, type GuideTopic, isGroupWatched } from './guideTopics'

interface Props {
  /** The name of the unfolded group; empty for none, null until the person has chosen. */
  expanded: string | null
  onExpand: (name: string) => void
  onSelectStep: (index: number, mode: 'full' | 'single') => void
  onClose: () => void
}

/** The guide's table of contents. */
export function GuideMenu({ expanded, onExpand, onSelectStep, onClose }: Props) {
  const { t } = useText()
  const [groups] = useState(() => groupTopics(guideStepTable, getWatchedGuideSteps()))
  const openName = expanded ?? (groups.find((group) => !isGroupWatched(group)) ?? groups[0]).name

  return (
    <Dialog title={t('sek.GuideMenu.przewodnikPoKelvo')} onClose={onClose}>
      <p className="text-soft">{t('sek.GuideMenu.nieMusiszOgladacWszystkiego')}</p>
      <Button
        block
        variant="primary"
        size="lg"
        icon={Play}
        className="shrink-0"
        onClick={() => onSelectStep(0, 'full')}
      >
        {t('sek.GuideMenu.zacznijOdPoczatku')}
      </Button>
      <div>
        {groups.map((group) => (
          <Section
            key={group.name}
            title={t(group.name)}
            open={group.name === openName}
            onToggle={(open) => onExpand(open ? group.name : '')}
            badge={
              <span className="caption">
                {isGroupWatched(group) ? t('sek.GuideMenu.calaObejrzana') : formatGuideDuration(group.topics)}
              </span>
            }
            actions={
              <Button size="sm" variant="ghost" onClick={() => onSelectStep(group.topics[0].index, 'full')}>
                {t('sek.GuideMenu.wlaczCalosc')}
              </Button>
            }
          >
            {group.topics.map((topic, place) => (
              <TopicRow
                key={topic.index}
                topic={topic}
                number={place + 1}
                onSelect={() => onSelectStep(topic.index, 'single')}
              />
            ))}
          </Section>
        ))}
      </div>
      <p className="caption">{t('sek.GuideMenu.wracajTuKiedyChceszNicNie')}</p>
    </Dialog>
  )
}

function TopicRow({ topic, number, onSelect }: { topic: GuideTopic; number: number; onSelect: () => void }) {
  const { t } = useText()
  const { menuLabel, dur, isWatched } = topic

  return (
    <button
      type="button"
      className="flex min-h-9 w-full items-center gap-2.5 rounded-md px-2 text-left hover:bg-fill touch:min-h-11"
      onClick={onSelect}
    >
      <span
        title={isWatched ? t('sek.GuideMenu.obejrzane') : undefined}
        className={classes(
          'num grid size-5.5 shrink-0 place-items-center rounded-full text-2xs font-medium',
          isWatched ? 'bg-success-soft text-success-text' : 'bg-fill-strong text-soft',
        )}
      >
        {isWatched ? <Check size={14} /> : number}
      </span>
      <span className={classes('flex-1', isWatched && 'text-muted')}>{t(menuLabel)}</span>
      {dur ? <span className="caption num">{formatMinutesSeconds(dur)}</span> : null}
      <ChevronRight className="text-faint" />
    </button>
  )
}
