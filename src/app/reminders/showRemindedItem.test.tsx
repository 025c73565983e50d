import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { Dialog } from '@/ui/Dialog'
import type { Root } from '../root'
import { showRemindedItem } from './showRemindedItem'

test('a notification pressed over a half-typed window leaves it open, and its reminder waits on the page', () => {
  const root = { setOwnReminders: vi.fn(), beginAt: vi.fn() }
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
