import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { Dialog } from '@/ui/Dialog'
import type { Root } from '../root'
import { showRemindedItem } from './showRemindedItem'

test('a notification pressed over a half-typed window leaves it open, and its reminder waits on the page', () => {
  const root = { setOwnReminders: vi.fn(), beginAt: vi.fn(), getAllMeetings: [] }
  const item = { id: 'a', isVoiceTask: true }
  const show = () => showRemindedItem(root as unknown as Root, item)
  const { unmount } = render(
    <Dialog dirty title="Narada">
      Opis
    </Dialog>,
  )
  show()
  expect(root.beginAt).not.toHaveBeenCalled()
  expect(root.setOwnReminders.mock.lastCall?.[0]([])).toEqual([item])

  unmount()
  show()
  expect(root.beginAt).toHaveBeenCalledOnce()
})

test('what he has changed since the reminder rang is opened as it stands now', () => {
  vi.useFakeTimers()
  const texts = { newNote: '', statusNote: '', saleAmount: '', notInterestedReason: '', activeNoteType: 'note' }
  const root = {
    ...texts,
    getAllMeetings: [{ id: 'a', isGlobalEvent: true, time: '09:40' }],
    beginAt: vi.fn(),
    setQuickCalendarData: vi.fn(),
    setIsQuickCalendarModalOpen: vi.fn(),
  }
  showRemindedItem(root as unknown as Root, { id: 'a', isGlobalEvent: true, time: '07:00' })
  vi.runAllTimers()
  expect(root.setQuickCalendarData.mock.lastCall?.[0]).toMatchObject({ eventId: 'a', time: '09:40' })
})
