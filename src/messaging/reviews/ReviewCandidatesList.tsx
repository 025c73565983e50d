/*
 * Lists clients who could be asked for a Google review and lets the agent ask or skip each one.
 * Candidates are worked out from the leads, less those skipped here and those the parent reports
 * as already asked. Asking is handed to the parent, while skipping is sent to the server from
 * here, with the row hidden at once and brought back if the server refuses.
 */
import { useMemo, useState } from 'react'
import { reviewCandidates } from '@/core/leads/reviews'
import type { Lead, LoadedLead } from '@/core/records/lead'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { firstClickOnly } from '@/ui/firstClickOnly'
import { FoldedPanel } from '@/ui/FoldedPanel'
import { InPortions } from '@/ui/InPortions'
import { useText } from '@/ui/useText'
import { sendReviewRequest } from './sendReviewRequest'

/**
 * Also the threshold for the button below: with three candidates there is nothing to unfold, with
 * four the button appears.
 */
const shownAtFirst = 3

interface Props {
  leads: readonly LoadedLead[]
  /** Asked since the page was opened. */
  ukryteIds: Readonly<Record<string, true>>
  onPoprosOOpinie: (lead: Lead) => void
  setAiToast: SetToast
}

export function ReviewCandidatesList({ leads, ukryteIds, onPoprosOOpinie, setAiToast }: Props) {
  const { t } = useText('sek.OpinieGoogle')
  // Holds false as well as true, since a failed skip sets its mark back; the filter looks only at
  // whether the mark is truthy.
  const [skipped, setSkipped] = useState<Readonly<Record<string, boolean>>>({})
  const [isWhole, setIsWhole] = useState(false)
  const candidates = useMemo(
    () => reviewCandidates(leads).filter(({ id }) => !skipped[id] && !ukryteIds[id]),
    [leads, skipped, ukryteIds],
  )
  // Has to stand below the hooks, which must run in the same order on every render. With no
  // candidates the panel is not drawn at all, not even its title.
  if (candidates.length === 0) return null

  async function skip(id: string) {
    // Works on the previous state, so two skips under way at once do not wipe out each other's
    // marks.
    const mark = (isSkipped: boolean) => setSkipped((old) => ({ ...old, [id]: isSkipped }))
    mark(true)
    // A lost connection is turned into the same result as a refusal, so both take the path below,
    // which shows the row again and tells the agent.
    const { ok } = await sendReviewRequest(id, 'pomin').catch(() => ({ ok: false }))
    if (ok) return
    mark(false)
    setAiToast({ type: 'error', message: t('nieUdaloSiePominacProsby') })
  }

  return (
    <FoldedPanel flush title={t('opinieGoogle')} count={candidates.length}>
      <div className="border-b px-4 py-3">
        <h3 className="font-semibold">{t('poprosOOpinieGoogleN', { n: candidates.length })}</h3>
        <p className="text-sm text-muted">{t('klienciPoSprzedazyLubWyplacieZe')}</p>
      </div>
      <ul className="divide-y" {...firstClickOnly}>
        <InPortions items={isWhole ? candidates : candidates.slice(0, shownAtFirst)} portion={50}>
          {(lead) => (
            <li key={lead.id} className="flex items-center gap-2 px-4 py-2">
              <span className="min-w-0 flex-1">
                <span className="block truncate font-medium">{lead.name || lead.fullName || t('bezNazwy')}</span>
                <span className="caption block">
                  {t(lead._powodOpinii === 'wyplata' ? 'poWyplacieSwiadczenia' : 'poSprzedazy')}
                </span>
              </span>
              <Button size="sm" onClick={() => onPoprosOOpinie(lead)}>
                {t('popros')}
              </Button>
              <Button size="sm" variant="ghost" onClick={() => void skip(lead.id)}>
                {t('pomin')}
              </Button>
            </li>
          )}
        </InPortions>
      </ul>
      {candidates.length > shownAtFirst && (
        <Button variant="ghost" block onClick={() => setIsWhole(!isWhole)}>
          {isWhole ? t('pokazMniej') : t('pokazWszystkich', { length: candidates.length })}
        </Button>
      )}
    </FoldedPanel>
  )
}
