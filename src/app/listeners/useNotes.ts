import { useEffect } from 'react'
import { dataPath, personalNotesCollection } from '@/core/database/paths'
import type { PersonalNote } from '@/core/records/calendar'
import { where } from '@/platform/database'
import { writeNotesWidgetData } from '@/platform/native/widgets'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'

/** The own notes, which the phone's widget gets too. */
export function useNotes(email: string) {
  const { records, isComplete } = useList<PersonalNote>(dataPath(personalNotesCollection), [where('user', '==', email)])
  const { t, language } = useText('notes')
  const checklist = t('viewerChecklist')
  const untitled = t('untitled')

  useEffect(() => {
    if (isComplete) void writeNotesWidgetData(records, { lang: language, checklist, untitled })
  }, [records, isComplete, language, checklist, untitled])

  return records
}
