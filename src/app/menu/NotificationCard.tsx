import { classes } from '@/ui/classes'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'
import { announcementDay, announcementLook } from '../banners/announcementLook'
import type { Announcement } from '../banners/useAnnouncements'

interface Props {
  announcement: Announcement
  expanded: boolean
  onToggle: () => void
}

export function NotificationCard({ announcement, expanded, onToggle }: Props) {
  const { t, language } = useText('app')
  const { type, title, body } = announcement

  return (
    <article className="flex items-start gap-2.5 py-3">
      <IconTile {...announcementLook(type === 'warning' || type === 'update' ? type : 'info')} />
      <div className="min-w-0 flex-1 text-sm wrap-break-word">
        <h4 className="font-semibold">{title}</h4>
        <p className={classes('whitespace-pre-line text-soft', !expanded && 'line-clamp-2')}>{body}</p>
        <p className="mt-1 flex items-center justify-between gap-2 text-xs">
          <span className="text-muted">
            {t('notificationSentOn')} {announcementDay(announcement, language)}
          </span>
          <button type="button" aria-expanded={expanded} onClick={onToggle} className="link touch:-my-3 touch:py-3">
            {expanded ? t('notificationCollapse') : t('notificationExpand')}
          </button>
        </p>
      </div>
    </article>
  )
}
