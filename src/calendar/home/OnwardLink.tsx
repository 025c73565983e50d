/*
 * Draws a text button with a chevron after its label; it has no address, so where it leads is up
 * to `onClick`.
 */
import { ChevronRight } from 'lucide-react'

export function OnwardLink({ onClick, children }: { onClick: () => void; children: string }) {
  return (
    <button type="button" className="link inline-flex items-center gap-1 text-sm touch:min-h-11" onClick={onClick}>
      {children}
      <ChevronRight size={14} />
    </button>
  )
}
