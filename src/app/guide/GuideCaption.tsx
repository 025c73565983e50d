import { ArrowLeft, Info, MousePointerClick, SkipForward, X } from 'lucide-react'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import type { GuideTour } from './useGuideTour'

interface Props {
  tour: GuideTour
  isCompact: boolean
  /** The step is shown on a client, and there is none yet. */
  lacksLead: boolean
  onClose: () => void
}

/** The step's text, its place in the section and the ways on. */
export function GuideCaption({ tour, isCompact, lacksLead, onClose }: Props) {
  const { t } = useText()
  const { step, index, section, video, isLast, back, next } = tour

  return (
    <>
      <header className="flex items-center gap-2">
        <p className="caption min-w-0 flex-1">
          {t('guide.step')} {index - section.from + 1}/{section.to - section.from + 1} · {t(section.name)}
        </p>
        <IconButton size="sm" icon={X} label={t('guide.finish')} className="-m-1.5 touch:-m-3" onClick={onClose} />
      </header>
      <StepBar tour={tour} />
      {video ? (
        <p className={classes('overflow-y-auto', isCompact ? 'max-h-14 text-xs' : 'max-h-24 text-sm')}>
          {t(step.caption)}
        </p>
      ) : (
        <div>
          <h2 className="mb-1 text-md font-semibold">{t(step.menuLabel)}</h2>
          <p className="text-soft">{t(step.caption)}</p>
        </div>
      )}
      {lacksLead && <Hint icon={Info} text={t('sek.KelvoGuideOverlay.dodajKlientaZebyZobaczyc')} />}
      {!lacksLead && !video && step.waitHint && <Hint icon={MousePointerClick} text={t(step.waitHint)} />}
      <footer className="flex items-center gap-2">
        {isCompact ? (
          <IconButton icon={SkipForward} label={t('guide.skip')} onClick={onClose} />
        ) : (
          <Button variant="ghost" className="-ml-2" onClick={onClose}>
            {t('guide.skip')}
          </Button>
        )}
        <IconButton
          variant="secondary"
          icon={ArrowLeft}
          label={t('guide.prev')}
          disabled={!back}
          className="ml-auto"
          onClick={back}
        />
        <Button autoFocus variant="primary" onClick={next}>
          {t(isLast ? 'guide.finish' : 'guide.next')}
        </Button>
      </footer>
    </>
  )
}

function StepBar({ tour: { index, section, phase } }: { tour: GuideTour }) {
  const indexes = Array.from({ length: section.to - section.from + 1 }, (_, place) => section.from + place)
  const current = phase === 'idle' ? '60%' : '15%'

  return (
    <div className="flex gap-1">
      {indexes.map((one) => (
        <div key={one} className="h-1 flex-1 overflow-hidden rounded-full bg-fill-strong">
          <div
            className="h-full bg-accent transition-[width] duration-400"
            style={{ width: one < index ? '100%' : one === index ? current : 0 }}
          />
        </div>
      ))}
    </div>
  )
}

function Hint({ icon: Sign, text }: { icon: Icon; text: string }) {
  return (
    <p className="flex gap-2 rounded-md bg-accent-soft px-2.5 py-2 text-sm font-medium text-accent-text">
      <Sign className="mt-0.5 shrink-0" />
      {text}
    </p>
  )
}
