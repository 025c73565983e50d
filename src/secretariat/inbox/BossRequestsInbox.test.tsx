import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Stored } from '@/core/database/documents'
import { newSecretariatRequest } from '@/core/secretariat/newSecretariatRequest'
import type { Delegation, SecretariatRequest } from '@/core/records/secretariat'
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
const { decide } = vi.hoisted(() => ({ decide: vi.fn(async (..._given: unknown[]) => {}) }))
vi.mock('../requests', async (original) => ({ ...(await original<object>()), decideSecretariatRequest: decide }))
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
      emailOf={() => undefined}
      isOthersClient={() => false}
      assistants={[]}
    />
  )
  const { rerender } = render(inbox('pierwszy'))
  fireEvent.click(screen.getByRole('button', { name: 'Zwiń treść' }))
  expect(screen.queryByText('Treść pierwszy')).toBeNull()

  rerender(inbox('drugi'))
  expect(screen.getByText('Treść drugi')).toBeTruthy()
  expect(scrolled).toHaveBeenCalledTimes(2)
})

test('where the card has another address by now, the adviser says to which the mail goes', async () => {
  records.splice(0, 2, { ...mail('oferta'), leadId: 'ewa', leadEmail: 'ewa@stary.pl' })
  render(
    <BossRequestsInbox
      user={{ uid: 'jan', email: people.bossEmail }}
      isUnlocked
      opened={{}}
      onToggle={() => {}}
      mayAgree={async () => true}
      emailOf={() => 'Ewa@Nowy.pl'}
      isOthersClient={() => false}
      assistants={[]}
    />,
  )
  expect(screen.getByRole('button', { name: 'Wyślij: ewa@stary.pl' })).toBeTruthy()
  fireEvent.click(screen.getByRole('button', { name: 'Wyślij: ewa@nowy.pl' }))
  await vi.waitFor(() => expect(decide).toHaveBeenCalled())
  expect(decide.mock.lastCall?.at(-1)).toBe('ewa@nowy.pl')
})

test('he writes to whoever has asked him while she works for him', () => {
  const inbox = (assistants: Delegation[]) => (
    <BossRequestsInbox
      user={{ uid: 'jan', email: people.bossEmail }}
      isUnlocked
      opened={{}}
      onToggle={() => {}}
      mayAgree={async () => true}
      emailOf={() => undefined}
      isOthersClient={() => false}
      assistants={assistants}
    />
  )
  const { rerender } = render(inbox([{ ...people, status: 'active' } as Delegation]))
  expect(screen.getAllByText('Napisz wiadomość')).toHaveLength(records.length)
  rerender(inbox([]))
  expect(screen.queryByText('Napisz wiadomość')).toBeNull()
})
