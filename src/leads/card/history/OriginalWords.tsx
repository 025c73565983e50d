import type { HistoryEntry } from '@/core/records/lead'
import { useText } from '@/ui/useText'

/** Behind an edited note stand the words as they were typed or dictated. */
export function OriginalWords({ entry: { original } }: { entry: HistoryEntry }) {
  const { t } = useText()
  return (
    original && (
      <details className="caption mt-1">
        <summary className="w-fit cursor-pointer touch:py-2">{t('leadCard.originalWords')}</summary>
        <p className="wrap-anywhere whitespace-pre-line">{original}</p>
      </details>
    )
  )
}
