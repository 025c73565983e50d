import { useEffect } from 'react'
import { writeWidgetData } from '@/platform/native/widgets'
import { useText } from '@/ui/useText'
import type { Root } from '../root'
import { widgetFeed } from './widgetFeed'

/** Keeps the phone's calendar widget in step. Until the leads are there it keeps what it had. */
export function useWidgetFeed({ getBriefingData, getAllMeetings: meetings, notes, user, leadsLoaded }: Root): void {
  const { language } = useText()
  const { email } = user

  useEffect(() => {
    if (!leadsLoaded) return
    void writeWidgetData(widgetFeed({ todayItems: getBriefingData.today, meetings, notes, email, language }))
  }, [leadsLoaded, getBriefingData, meetings, notes, email, language])
}
