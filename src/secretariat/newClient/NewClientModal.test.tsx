import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import user from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { Delegation } from '@/core/records/secretariat'
import { endPage, signInAs } from '@/platform/fakeDevice'
import { NewClientModal } from './NewClientModal'
import { registerClientForBoss } from './registerClient'

vi.mock('./registerClient')
vi.mock('@/ui/aiToast')

const adviser = (name: string) =>
  ({ bossUid: name, bossEmail: `${name}@x.pl`, bossName: name, scope: { clients: true } }) as Delegation

test('a half-typed client whose adviser has ended her access since becomes nobody else’s by itself', async () => {
  vi.mocked(registerClientForBoss).mockResolvedValue('new')
  const opened = {
    orgId: 'biuro',
    actorEmail: 'ala@x.pl',
    leads: [],
    globalEvents: [],
    coworkers: [],
    onClose: vi.fn(),
  }
  signInAs('ala')
  render(<NewClientModal {...opened} bosses={[adviser('jan'), adviser('ola')]} />)
  fireEvent.change(screen.getByRole('textbox', { name: /^Nazwa/ }), { target: { value: 'Ewa Maj' } })
  endPage()

  render(<NewClientModal {...opened} bosses={[adviser('ola')]} />)
  const save = () => fireEvent.click(screen.getByRole('button', { name: /^Zapisz na koncie/ }))
  save()
  await new Promise((resolve) => setTimeout(resolve))
  expect(registerClientForBoss).not.toHaveBeenCalled()
  await user.type(screen.getByRole('combobox', { name: 'Dla kogo zapisujesz' }), 'ola')
  save()
  await waitFor(() => expect(vi.mocked(registerClientForBoss).mock.lastCall?.[1].boss.bossUid).toBe('ola'))
})
