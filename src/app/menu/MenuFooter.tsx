import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { appVersion } from '@/core/appVersion'
import { httpLink } from '@/core/texts/links'
import { privacyUrl, termsUrl } from '@/core/settings'
import { readStoredJson, writeStored } from '@/platform/deviceStore'
import { LanguageSwitcher } from '@/ui/LanguageSwitcher'
import { useText } from '@/ui/useText'

const storeKey = 'crm_sidebar_footer_expanded'
const footerClass = 'flex-none border-t px-2 py-1.5'

export function MenuFooter({ folded, children }: { folded: boolean; children: ReactNode }) {
  const { t } = useText()
  const [expanded, setExpanded] = useState(() => readStoredJson<boolean>(storeKey, true))
  const Chevron = expanded ? ChevronUp : ChevronDown

  function toggle() {
    setExpanded(!expanded)
    writeStored(storeKey, JSON.stringify(!expanded))
  }

  if (folded) return <div className={footerClass}>{children}</div>

  return (
    <div className={footerClass}>
      <button
        type="button"
        aria-expanded={expanded}
        onClick={toggle}
        className="flex h-7.5 w-full items-center justify-between rounded-md px-2.5 text-xs font-medium text-muted -outline-offset-2 transition-colors hover:bg-fill-strong hover:text-text touch:h-11"
      >
        {t('nav.systemAccount')}
        <Chevron />
      </button>
      {expanded && (
        <>
          {children}
          <p className="flex flex-wrap gap-x-3 px-2.5 pt-1.5 text-2xs leading-4.5 text-muted empty:hidden">
            <LegalLink address={termsUrl}>{t('app.storeLinkTerms')}</LegalLink>
            <LegalLink address={privacyUrl}>{t('app.storeLinkPrivacy')}</LegalLink>
          </p>
          <div className="flex flex-wrap items-center pt-0.5 pr-2.5">
            <LanguageSwitcher variant="mini" />
            <span className="num ml-auto text-2xs text-muted">v.{appVersion}</span>
          </div>
        </>
      )}
    </div>
  )
}

function LegalLink({ address, children }: { address: string; children: ReactNode }) {
  const href = httpLink(address)
  if (!href) return null
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className="hover:text-text hover:underline">
      {children}
    </a>
  )
}
