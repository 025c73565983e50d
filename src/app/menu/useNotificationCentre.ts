import { useState } from 'react'
import { toggled } from '@/ui/option'
import { storeReadAnnouncements, useAnnouncements } from '../banners/useAnnouncements'

/** What the bell and its panel show. */
export function useNotificationCentre() {
  const { records, readIds } = useAnnouncements()
  const [isOpen, setOpen] = useState(false)
  const [expandedIds, setExpandedIds] = useState<string[]>([])
  const announcements = records.filter((announcement) => announcement.active === true)
  const unread = announcements.filter(({ id }) => !readIds.includes(id)).length

  function closeAsRead() {
    if (unread > 0) storeReadAnnouncements(announcements.map(({ id }) => id))
    setOpen(false)
  }

  const toggleCard = (id: string) => setExpandedIds(toggled(expandedIds, id))
  return { announcements, unread, isOpen, setOpen, closeAsRead, expandedIds, toggleCard }
}
