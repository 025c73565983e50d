import type { ReactNode } from 'react'
import type { CalendarItem } from '@/core/records/calendar'
import { withColon } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { InPortions } from '@/ui/InPortions'
import { PageSection } from '@/ui/PageSection'
import { useText } from '@/ui/useText'
import { NothingToday } from './NothingToday'

interface Props {
  items: readonly CalendarItem[]
  /** What is counted. The number follows it, since after a number the word would need another form for one or two. */
  countWord: string
  columns: string
  children: (item: CalendarItem) => ReactNode
}

export function TodayPlan({ items, countWord, columns, children }: Props) {
  const { t } = useText('tasks')
  const badge = (
    <Badge className="num uppercase">
      {withColon(countWord)} {items.length}
    </Badge>
  )

  return (
    <PageSection title={t('todayPlan')} badge={badge}>
      {items.length === 0 ? (
        <NothingToday />
      ) : (
        <ul aria-label={t('todayPlan')} className={`grid gap-3 ${columns}`}>
          <InPortions items={items}>{children}</InPortions>
        </ul>
      )}
    </PageSection>
  )
}
