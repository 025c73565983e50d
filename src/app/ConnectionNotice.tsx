import { CloudOff } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Notice } from '@/ui/Notice'
import { useText } from '@/ui/useText'

/** A moment's break is not worth a word. */
const patienceMs = 1500

/** With `needsSecondFactor` the server is there, but takes nothing until he has one. */
export function ConnectionNotice({ needsSecondFactor }: { needsSecondFactor: boolean }) {
  const { t } = useText('sek.App')
  const [isDue, setIsDue] = useState(false)
  useEffect(() => {
    const timer = setTimeout(setIsDue, patienceMs, true)
    return () => clearTimeout(timer)
  }, [])

  return (
    isDue && (
      <Notice>
        <p
          role="status"
          className="flex animate-appear items-center gap-2 rounded-full border bg-raised px-3.5 py-1.5 text-sm text-soft"
        >
          <CloudOff className="flex-none text-warning-text" />
          {needsSecondFactor ? t('wyslemyPoWlaczeniu2fa') : t('brakPolaczenia')}
        </p>
      </Notice>
    )
  )
}
