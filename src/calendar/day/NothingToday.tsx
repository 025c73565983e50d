import { CalendarCheck } from 'lucide-react'
import { useText } from '@/ui/useText'

export function NothingToday() {
  const { t } = useText('tasks')
  return (
    <p className="panel flex items-center gap-2.5 p-4 text-muted">
      <CalendarCheck className="flex-none" />
      {t('noTasksToday')}
    </p>
  )
}
