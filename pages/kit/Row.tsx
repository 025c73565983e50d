/*
 * Lays its children out in one wrapping flex line, vertically centred, with small gaps.
 */
import type { ReactNode } from 'react'

export function Row({ children }: { children: ReactNode }) {
  return <div className="flex flex-wrap items-center gap-2">{children}</div>
}
