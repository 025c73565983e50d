import type { ReactNode } from 'react'
import type { Stored } from '@/core/database/documents'
import { Skeleton } from '@/ui/Skeleton'
import type { LiveList } from '@/ui/useLive'
import { useText } from '@/ui/useText'

interface Props<Visit> {
  title: string
  visits: LiveList<Visit>
  emptyText: string
  children: (visit: Stored<Visit>) => ReactNode
}

/** Who has looked in. A log that could not be read never passes as one that is empty. */
export function VisitLog<Visit>({ title, visits, emptyText, children }: Props<Visit>) {
  const { t } = useText()
  const { records, loading, isComplete } = visits

  return (
    <section className="mt-4 border-t pt-3">
      <h3 className="mb-1 text-sm font-medium text-soft">{title}</h3>
      {loading && <Skeleton lines={1} />}
      {!loading && records.length === 0 && (
        <p className="text-sm text-muted">{isComplete ? emptyText : t('ochronaDanych.wejsciaBlad')}</p>
      )}
      <div className="-mx-4 max-h-72 overflow-y-auto">{records.map((visit) => children(visit))}</div>
    </section>
  )
}
