import type { CytatOwu } from '@/core/records/claim'
import { useQuotes, useText } from '@/ui/useText'

/** The words of the terms on which a verdict rests. */
export function TermsQuote({ cytat }: { cytat: CytatOwu }) {
  const { t } = useText('szkody')
  const quoted = useQuotes()
  const place = [cytat.dokument, cytat.strona > 0 && t('strona', { n: cytat.strona })].filter(Boolean).join(', ')
  return (
    <blockquote className="text-sm text-soft wrap-anywhere">
      <span className="italic">{quoted(cytat.tekst)}</span>
      {place && <footer className="caption">{place}</footer>}
    </blockquote>
  )
}
