import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { GuideCaption } from './GuideCaption'
import { GuideVideo } from './GuideVideo'
import type { Box } from './panelPlace'
import { type TourOptions, useGuideTour } from './useGuideTour'
import { useHighlight } from './useHighlight'
import { usePanelLayout } from './usePanelLayout'

const sides = {
  left: 'bottom-6 left-6',
  // Above the buttons of a form, which somebody may be filling in meanwhile.
  right: 'right-6 bottom-6 in-[:root:has(.page-foot)]:bottom-20',
  middle: 'top-1/2 left-1/2 -translate-1/2',
}

const frameGap = 5

interface Props extends TourOptions {
  hasFocusLead: boolean
  /** Given when the guide has opened by itself. */
  onOptOut?: () => void
}

/** The guide's panel. It floats over the app and its windows and leaves them usable. */
export function KelvoGuideOverlay({ hasFocusLead, onOptOut, ...options }: Props) {
  const { t } = useText()
  const tour = useGuideTour(options)
  const { step, section, offered, video, goTo } = tour
  const { onClose } = options
  const highlight = useHighlight(tour.targetId)
  const lacksLead = !!step.openFocusLead && !hasFocusLead
  const layout = usePanelLayout(step, { hasVideo: video !== null, highlight, lacksLead })
  const { setPanel, size, cycleSize, width, isCompact, side } = layout
  const asksForEntry = typeof step.gate === 'string' && step.gate !== 'click'

  return (
    <>
      {side === 'middle' && <div className="fixed inset-0 z-tooltip animate-appear bg-veil" />}
      {highlight && <HighlightFrame box={highlight} />}
      {/* Being a live region also keeps the panel readable while a window hides the page from screen readers. */}
      <aside
        ref={setPanel}
        aria-live="polite"
        aria-label={t('sek.KelvoGuideOverlay.przewodnik')}
        style={{ width }}
        className={classes(
          'fixed z-tooltip max-h-[calc(100dvh-3rem)] max-w-[calc(100vw-3rem)] animate-appear overflow-y-auto rounded-xl bg-raised shadow-dialog',
          sides[side],
          // A phone has no room beside the window in which the entry is made.
          asksForEntry && 'max-md:in-[:root:has([role=dialog])]:hidden',
        )}
      >
        <GuideVideo tour={tour} size={size} onResize={cycleSize} />
        <div className={classes('flex flex-col', isCompact ? 'gap-2 p-3' : 'gap-3 p-4')}>
          {offered ? (
            <SectionEnd
              ended={t(section.name)}
              offered={t(offered.name)}
              onAccept={() => goTo(offered.from)}
              onClose={onClose}
            />
          ) : (
            <GuideCaption tour={tour} isCompact={isCompact} lacksLead={lacksLead} onClose={onClose} />
          )}
        </div>
        {onOptOut && (
          <button
            type="button"
            title={t('sek.KelvoGuideOverlay.tenPrzewodnikPojawilSieSamKliknij')}
            className="caption w-full border-t py-2.5 -outline-offset-2 hover:bg-fill hover:text-text"
            onClick={onOptOut}
          >
            {t(
              isCompact
                ? 'sek.KelvoGuideOverlay.niePokazujAutomatycznie'
                : 'sek.KelvoGuideOverlay.niePokazujMiTegoAutomatycznie',
            )}
          </button>
        )}
      </aside>
    </>
  )
}

function HighlightFrame({ box: { left, top, width, height } }: { box: Box }) {
  return (
    <div
      data-guide-highlight
      style={{ left: left - frameGap, top: top - frameGap, width: width + 2 * frameGap, height: height + 2 * frameGap }}
      className="pointer-events-none fixed z-tooltip animate-appear rounded-lg ring-[200vmax] ring-veil/25"
    >
      <div className="size-full animate-pulse rounded-lg border-3 border-accent" />
    </div>
  )
}

interface EndProps {
  ended: string
  offered: string
  onAccept: () => void
  onClose: () => void
}

function SectionEnd({ ended, offered, onAccept, onClose }: EndProps) {
  const { t } = useText('sek.KelvoGuideOverlay')
  const wrapping = 'h-auto min-h-9 py-1.5 whitespace-normal'

  return (
    <>
      <h2 className="text-md font-semibold">
        {t('koniec')} {ended}
      </h2>
      <p className="text-sm text-soft">
        {t('swietnieNajwazniejszeMaszJuzZaSoba')}{' '}
        <strong className="font-semibold text-text">{t('nieMusiszTegoOgladacTerazAni')}</strong>{' '}
        {t('wchodzTamWtedyKiedyBedzieszCzegos')}
      </p>
      <div className="flex flex-col gap-2">
        <Button autoFocus variant="primary" className={wrapping} onClick={onAccept}>
          {t('wlacz')} {offered}
        </Button>
        <Button className={wrapping} onClick={onClose}>
          {t('wystarczyWracamDoPracy')}
        </Button>
      </div>
    </>
  )
}
