import { CSPProvider } from '@base-ui/react/csp-provider'
import { LucideProvider } from 'lucide-react'
import type { ReactNode } from 'react'
import './styles.css'

/** Stands once around every page that uses the kit: its styles, the size of icons, no inline style elements. */
export function KitRoot({ children }: { children: ReactNode }) {
  return (
    <CSPProvider disableStyleElements>
      <LucideProvider size={16} strokeWidth={1.75}>
        {children}
      </LucideProvider>
    </CSPProvider>
  )
}
