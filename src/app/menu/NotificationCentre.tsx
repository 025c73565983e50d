import { X } from 'lucide-react'
import { useEffect, useEffectEvent, useId, useRef } from 'react'
import { mailtoLink, telLink } from '@/core/texts/links'
import { supportAddress, supportPhone } from '@/core/settings'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { Fact } from '@/ui/Fact'
import { IconButton } from '@/ui/IconButton'
import { useEscape } from '@/ui/useEscape'
import { useText } from '@/ui/useText'
import type { Announcement } from '../banners/useAnnouncements'
import { NotificationCard } from './NotificationCard'

interface Props {
  announcements: readonly Announcement[]
  expandedIds: readonly string[]
  onToggleCard: (id: string) => void
  /** Closed on purpose: what is listed has been seen. */
  onClose: () => void
  /** A press elsewhere, which says nothing of what was read. */
  onPressOutside: () => void
}

/** Lies over the side menu: the administrator's contact and the announcements. */
export function NotificationCentre({ announcements, expandedIds, onToggleCard, onClose, onPressOutside }: Props) {
  const { t } = useText()
  const titleId = useId()
  const panel = useRef<HTMLElement>(null)
  const pressOutside = useEffectEvent(onPressOutside)
  useEscape(onClose)

  useEffect(() => {
    const notePress = ({ target }: Event) => {
      if (target instanceof Node && !panel.current?.contains(target)) pressOutside()
    }
    panel.current?.focus()
    const listening = new AbortController()
    document.addEventListener('mousedown', notePress, { signal: listening.signal })
    // The Tab key that leads out of the panel leaves it just as a press does.
    document.addEventListener('keyup', (event) => event.key === 'Tab' && notePress(event), { signal: listening.signal })
    return () => listening.abort()
  }, [])

  return (
    <section
      ref={panel}
      role="dialog"
      aria-labelledby={titleId}
      tabIndex={-1}
      className="absolute inset-y-0 left-0 flex w-64 animate-appear flex-col bg-raised shadow-pop outline-none md:w-80"
    >
      <header className="flex h-15 flex-none items-center justify-between border-b pr-2.5 pl-4">
        <h2 id={titleId} className="text-md font-semibold">
          {t('app.notificationCenter')}
        </h2>
        <IconButton label={t('kit.close')} icon={X} onClick={onClose} />
      </header>
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-4">
        <AdministratorContact />
        <h3 className="font-semibold">{t('app.notificationSystemTitle')}</h3>
        {announcements.length === 0 && <p className="mt-2 text-sm text-muted">{t('app.notificationEmpty')}</p>}
        <div className="divide-y">
          {announcements.map((announcement) => (
            <NotificationCard
              key={announcement.id}
              announcement={announcement}
              expanded={expandedIds.includes(announcement.id)}
              onToggle={() => onToggleCard(announcement.id)}
            />
          ))}
        </div>
      </div>
    </section>
  )
}

function AdministratorContact() {
  const { t } = useText('app')
  const ways = [
    { label: t('notificationPhone'), text: formatPhone(supportPhone), href: telLink(supportPhone) },
    { label: t('notificationEmail'), text: supportAddress, href: mailtoLink(supportAddress) },
  ].filter((way) => way.text)
  if (ways.length === 0) return null

  return (
    <div className="mb-5 space-y-2 rounded-md bg-fill p-3">
      <h3 className="text-sm font-semibold">{t('notificationAdminContact')}</h3>
      {ways.map(({ label, text, href }) => (
        <Fact key={label} label={label}>
          <a href={href} className="link text-sm wrap-anywhere">
            {text}
          </a>
        </Fact>
      ))}
    </div>
  )
}
