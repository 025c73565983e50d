import { render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import * as documents from '@/secretariat/officeDocuments'
import { DocumentForm } from './DocumentForm'

test('a window that was left while its file went up closes no other one', async () => {
  let store = (_id: string) => {}
  vi.spyOn(documents, 'createOfficeDocument').mockReturnValue(new Promise((resolve) => (store = resolve)))
  const onClose = vi.fn()
  const ewa = { uid: 'ewa', email: 'ewa@kelvo.example' }
  const { unmount } = render(<DocumentForm user={ewa} orgId="biuro" leads={[]} bosses={[]} onClose={onClose} />)
  await user.type(screen.getByRole('textbox', { name: 'Co to za dokument' }), 'Umowa')
  await user.click(screen.getByRole('button', { name: 'Zapisz' }))
  unmount()
  store('umowa')
  await new Promise((resolve) => setTimeout(resolve))
  expect(onClose).not.toHaveBeenCalled()
})
