import type { ReactNode } from 'react'
import { httpLink } from '@/core/texts/links'
import { websiteUrl } from '@/core/settings'

/** The exchange's terms lie on the product's web site. Without one there is no link. */
export function TermsLink({ children }: { children: ReactNode }) {
  const address = websiteUrl && httpLink(`${websiteUrl.replace(/\/$/, '')}/regulamin-gielda.html`)
  return (
    address && (
      <a href={address} target="_blank" rel="noreferrer" className="link">
        {children}
      </a>
    )
  )
}
