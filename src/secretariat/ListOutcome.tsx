import type { ReactNode } from 'react'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import type { LiveList } from '@/ui/useLive'

interface Props {
  of: Pick<LiveList<unknown>, 'loading' | 'error'>
  children: ReactNode
}

/** What a live list gave, or that it has not come. A refused one never looks empty. */
export function ListOutcome({ of: { loading, error }, children }: Props) {
  if (error) return <LoadFailed />
  return loading ? <Skeleton lines={4} className="p-4" /> : children
}
