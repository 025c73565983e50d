/*
 * Shows the transcript in a scrolling box that jumps to its end each time the text changes, with a
 * placeholder while the text is empty.
 */
import { useEffect, useRef } from 'react'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'

export function TranscriptBox({ text }: { text: string }) {
  const { t } = useText('trenerAI')
  const box = useRef<HTMLDivElement>(null)

  // Runs after the new text is in the DOM, so scrollHeight already counts it.
  useEffect(() => {
    box.current?.scrollTo({ top: box.current.scrollHeight })
  }, [text])

  return (
    <Card title={t('transcriptLabel')}>
      <div
        ref={box}
        tabIndex={0}
        role="log"
        aria-live="off"
        aria-label={t('transcriptLabel')}
        className="h-130 overflow-y-auto wrap-anywhere whitespace-pre-line narrow:h-auto narrow:max-h-80 narrow:min-h-24"
      >
        {text || <span className="text-muted">{t('transcriptPlaceholder')}</span>}
      </div>
    </Card>
  )
}
