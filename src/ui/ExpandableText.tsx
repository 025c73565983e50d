import { useLayoutEffect, useRef, useState } from 'react'
import { classes } from './classes'
import { useText } from './useText'

interface Props {
  text: string
  lines?: number
  moreLabel?: string
  lessLabel?: string
  className?: string
}

/** A text cut to its first lines, with a link to the rest when there is more. */
export function ExpandableText({ text, lines = 3, moreLabel, lessLabel, className }: Props) {
  const { t } = useText('kit')
  const paragraph = useRef<HTMLParagraphElement>(null)
  const [expanded, setExpanded] = useState(false)
  const [isCut, setIsCut] = useState(false)

  useLayoutEffect(() => {
    const element = paragraph.current
    if (!element || !text || !window.ResizeObserver) return
    const observer = new ResizeObserver(() => setIsCut(element.scrollHeight > element.clientHeight + 1))
    observer.observe(element)
    return () => observer.disconnect()
  }, [text])

  return (
    <div className={className}>
      <p
        ref={paragraph}
        className={classes('wrap-anywhere whitespace-pre-line', !expanded && 'line-clamp-3')}
        style={{ WebkitLineClamp: expanded ? undefined : lines }}
      >
        {text}
      </p>
      {(isCut || expanded) && (
        <button
          type="button"
          aria-expanded={expanded}
          onClick={() => setExpanded(!expanded)}
          className="link text-sm touch:min-h-11"
        >
          {expanded ? (lessLabel ?? t('showLess')) : (moreLabel ?? t('showMore'))}
        </button>
      )}
    </div>
  )
}
