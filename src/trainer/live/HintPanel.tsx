/*
 * Draws the hints as a log that scrolls itself to the newest one, and stops doing so once the
 * agent scrolls away from the end. The scroll handler keeps two things in step: whether the list
 * follows, and the id of the last hint that was there when it stopped following. Hints with a
 * higher id are counted on a button that leads back to the end, so ids have to grow from hint to
 * hint.
 */
import { ArrowDown, Lightbulb } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import type { LiveHint } from '../desk/deskState'
import { type HintBlock, parseHintBlocks } from './hintText'

interface Props {
  hints: readonly LiveHint[]
  isAsking: boolean
}

/**
 * Being almost at the end counts as being there: a list 1000 px high, scrolled to 600 with 360 in
 * view, has 40 px left and goes on following.
 */
const nearEndPx = 48

/** Follows the newest hint, until the agent scrolls up to an older one. */
export function HintPanel({ hints, isAsking }: Props) {
  const { t } = useText('trenerAI')
  const list = useRef<HTMLDivElement>(null)
  // A ref, since the effect and the scroll handler need the current value and a change of it alone
  // should draw nothing.
  const isFollowing = useRef(true)
  // Zero means that nothing is being missed, either because the list follows or because there was
  // no hint yet.
  const [seen, setSeen] = useState(0)
  const newestId = hints.at(-1)?.id ?? 0
  const missed = seen ? hints.filter(({ id }) => id > seen).length : 0

  useEffect(() => {
    // It runs after the new hint is in the page, so `scrollHeight` already includes it.
    if (isFollowing.current) list.current?.scrollTo({ top: list.current.scrollHeight, behavior: 'smooth' })
  }, [newestId])

  function noteScroll({ scrollHeight, scrollTop, clientHeight }: HTMLElement) {
    isFollowing.current = scrollHeight - scrollTop - clientHeight < nearEndPx
    // The first mark stays while the agent keeps scrolling above the end. Left at hint 4, with 5
    // and 6 arriving later, it remains 4 and the button counts 2.
    setSeen(isFollowing.current ? 0 : (known) => known || newestId)
  }

  function goToEnd() {
    isFollowing.current = true
    setSeen(0)
    list.current?.scrollTo({ top: list.current.scrollHeight, behavior: 'smooth' })
  }

  return (
    <Card title={t('trainerLabel')} badge={isAsking && <Spinner />} className="relative">
      <div
        ref={list}
        tabIndex={0}
        role="log"
        aria-label={t('trainerLabel')}
        onScroll={({ currentTarget }) => noteScroll(currentTarget)}
        className="flex h-130 flex-col gap-3 overflow-y-auto p-0.5 narrow:h-auto narrow:max-h-100 narrow:min-h-24"
      >
        {hints.length === 0 && <EmptyState icon={Lightbulb} title={t('trainerPlaceholder')} />}
        {hints.map(({ id, text, time }) => (
          <article key={id} className={classes('rounded-lg', id === newestId && 'ring-2 ring-accent')}>
            <p className="caption num py-0.5 text-center">{time}</p>
            {parseHintBlocks(text).map((block, place) => (
              <HintCard key={place} block={block} />
            ))}
          </article>
        ))}
      </div>
      {missed > 0 && (
        <Button
          size="sm"
          variant="primary"
          icon={ArrowDown}
          className="absolute bottom-6 left-1/2 -translate-x-1/2"
          onClick={goToEnd}
        >
          {missed} {missed === 1 ? t('newHint') : t('newHints')}
        </Button>
      )}
    </Card>
  )
}

function HintCard({ block: { type, text } }: { block: HintBlock }) {
  const { t } = useText('sek.TrenerAI')
  if (type === 'plain') return <p className="rounded-lg bg-accent-soft px-3 py-2 text-accent-text">{text}</p>
  // Plain text has returned by now, so what is not a cue is a block to be read out, and its words
  // are set larger.
  const isCue = type === 'uwaga'
  return (
    <div
      className={classes(
        'rounded-lg px-3 py-2 not-first:mt-1.5',
        isCue ? 'bg-warning-soft text-warning-text' : 'bg-success-soft text-success-text',
      )}
    >
      <p className="text-xs">{isCue ? t('wskazowkaNieCzytajNaGlos') : t('przeczytajNaGlos')}</p>
      <p className={classes('font-semibold', !isCue && 'text-md')}>{text}</p>
    </div>
  )
}
