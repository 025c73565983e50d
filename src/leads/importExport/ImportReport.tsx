/*
 * Shows the outcome of an import as a dialog with a section for each matter, holding its title,
 * the number of its items and the items themselves. A matter with advice gets the alert icon, a
 * warning count and the advice under its title; one without gets a check mark and a neutral count.
 */
import { CircleAlert, CircleCheck } from 'lucide-react'
import { Count } from '@/ui/Count'
import { Dialog } from '@/ui/Dialog'
import { InPortions } from '@/ui/InPortions'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import type { ImportMatter } from './importMatters'

interface Props {
  matters: readonly ImportMatter[]
  onClose: () => void
}

/**
 * Titles serve as React keys, so two matters must not share one. Items are keyed by their place,
 * so the same text may come twice.
 */
export function ImportReport({ matters, onClose }: Props) {
  const { t } = useText('sek.eksportImport')
  return (
    <Dialog forReading title={t('raport')} onClose={onClose}>
      <div>
        {matters.map(({ title, items, advice }) => (
          <Section
            key={title}
            icon={advice ? CircleAlert : CircleCheck}
            badge={<Count value={items.length} tone={advice ? 'warning' : 'neutral'} />}
            title={
              <span className="min-w-0">
                {title}
                {advice && <span className="caption block font-normal">{advice}</span>}
              </span>
            }
          >
            <ul className="pl-6 text-soft">
              <InPortions items={items.map((item, place) => ({ item, place }))} portion={100}>
                {({ item, place }) => (
                  <li key={place} className="wrap-anywhere">
                    {item}
                  </li>
                )}
              </InPortions>
            </ul>
          </Section>
        ))}
      </div>
    </Dialog>
  )
}
