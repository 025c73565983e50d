import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Stored } from '@/core/database/documents'
import { newSecretariatRequest } from '@/core/newSecretariatRequest'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { BossRequestsInbox } from './BossRequestsInbox'

const people = {
  bossUid: 'jan',
  bossEmail: 'jan@kelvo.example',
  assistantUid: 'ala',
  assistantEmail: 'ala@kelvo.example',
}
const mail = (id: string): Stored<SecretariatRequest> => ({
  ...newSecretariatRequest({
    ...people,
    question: id,
    kind: 'email_approval',
    draft: { subject: '', message: `Treść ${id}` },
  }),
  id,
})
const records = [mail('pierwszy'), mail('drugi')]
vi.mock('../officeLists', () => ({ useSecretariatRequests: () => ({ records, loading: false, error: null }) }))
vi.mock('../useMarkSeen', () => ({ useMarkSeen: () => {} }))

test('a mail that is opened to be read is unfolded, also after another was folded by hand', () => {
  const scrolled = (Element.prototype.scrollIntoView = vi.fn())
  const inbox = (shown: string) => (
    <BossRequestsInbox
      user={{ uid: 'jan', email: people.bossEmail }}
      isUnlocked
      opened={{ shown }}
      onToggle={() => {}}
      mayAgree={async () => true}
    />
  )
  const { rerender } = render(inbox('pierwszy'))
  fireEvent.click(screen.getByRole('button', { name: 'Zwiń treść' }))
  expect(screen.queryByText('Treść pierwszy')).toBeNull()

  rerender(inbox('drugi'))
  expect(screen.getByText('Treść drugi')).toBeTruthy()
  expect(scrolled).toHaveBeenCalledTimes(2)
})
