import type { CSSProperties, ReactNode } from 'react'
import { getAgentColor } from '@/core/people/people'

/** In the colour that the person has everywhere. */
export function OwnerName({ email, children }: { email?: string; children: ReactNode }) {
  return (
    <span className="own truncate text-xs" style={{ '--own': getAgentColor(email) } as CSSProperties}>
      {children}
    </span>
  )
}
