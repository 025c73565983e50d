import { WandSparkles } from 'lucide-react'
import { useState } from 'react'
import type { PlannedEvent } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import { Dialog } from '@/ui/Dialog'
import { Tabs } from '@/ui/Tabs'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { CallSessionPlanner } from './CallSessionPlanner'
import type { Diary } from './smartPlanner'
import { type TaskForm, TaskPlanner } from './TaskPlanner'

interface Props {
  /** It is only hidden while closed, so that the form is still filled in the next time. */
  isOpen: boolean
  diary: Diary
  /** In whose calendar the plan will stand, where that must be said. */
  calendarName?: string
  leads: readonly Lead[]
  /** Tells whether they were stored. */
  onCreateEvents: (events: PlannedEvent[]) => Promise<boolean>
  onClose: () => void
}

const emptyTask: TaskForm = { name: '', totalHours: '10', maxSessionHours: '2', deadline: '' }

export function SmartPlannerModal({ isOpen, diary, calendarName, leads, onCreateEvents, onClose }: Props) {
  const { t } = useText('sek.SmartPlannerModal')
  const [tab, setTab] = useState<'task' | 'calls'>('task')
  // Closed, it keeps what is typed.
  const [form, setForm] = useDraft(null, '', emptyTask, { mayGo: () => !isOpen })
  if (!isOpen) return null

  async function accept(events: PlannedEvent[]) {
    if (!(await onCreateEvents(events))) return
    if (tab === 'task') setForm((old) => ({ ...old, name: '' }))
    onClose()
  }

  return (
    <Dialog title={t('smartPlaner')} subtitle={calendarName} icon={WandSparkles} dirty={false} onClose={onClose}>
      <Tabs
        options={[
          { value: 'task', label: t('zaplanujZadanie') },
          { value: 'calls', label: t('wypelnijWolnyCzas') },
        ]}
        value={tab}
        onChange={setTab}
      >
        {tab === 'task' ? (
          <TaskPlanner form={form} diary={diary} onChange={setForm} onAccept={accept} />
        ) : (
          <CallSessionPlanner diary={diary} leads={leads} onAccept={accept} />
        )}
      </Tabs>
    </Dialog>
  )
}
