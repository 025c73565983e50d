import { DayScheduleDialog } from '@/voice/commands/DayScheduleDialog'
import type { BinderProps } from '../root'

export default function DaySchedule({ root }: BinderProps) {
  const { scheduleModalData, setScheduleModalData } = root
  return (
    scheduleModalData && <DayScheduleDialog schedule={scheduleModalData} onClose={() => setScheduleModalData(null)} />
  )
}
