import { render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import * as documents from '@/secretariat/officeDocuments'
import { DocumentForm } from './DocumentForm'

const ewa = { uid: 'ewa', email: 'ewa@kelvo.example' }

test('a window that was left while its file went up closes no other one', async () => {
  let store = (_id: string) => {}
  vi.spyOn(documents, 'createOfficeDocument').mockReturnValue(new Promise((resolve) => (store = resolve)))
  const onClose = vi.fn()
  const { unmount } = render(<DocumentForm user={ewa} orgId="biuro" leads={[]} bosses={[]} onClose={onClose} />)
  await user.type(screen.getByRole('textbox', { name: 'Co to za dokument' }), 'Umowa')
  await user.click(screen.getByRole('button', { name: 'Zapisz' }))
  unmount()
  store('umowa')
  await new Promise((resolve) => setTimeout(resolve))
  expect(onClose).not.toHaveBeenCalled()
})

test.each([
  ['of whom he has a card too', '601100200', 'of jan'],
  ['whose namesake he has', '602300400', 'of ola'],
])("a colleague's client %s, when the document becomes his matter", async (_, phone, leadId) => {
  const create = vi.spyOn(documents, 'createOfficeDocument').mockResolvedValue('umowa')
  const card = (agentUid: string, number: string) =>
    withLeadDefaults({ id: `of ${agentUid}`, name: 'Ewa Maj', phone: number, agentUid })
  const bosses = ['ola', 'jan'].map((name) => ({ bossUid: name, bossName: name }) as Delegation)
  const leads = [card('ola', '601100200'), card('jan', phone)]
  render(<DocumentForm user={ewa} orgId="biuro" leads={leads} bosses={bosses} onClose={() => {}} />)
  await user.type(screen.getByRole('textbox', { name: 'Co to za dokument' }), 'Umowa')
  await user.type(screen.getByRole('combobox', { name: /^Klient/ }), 'Maj{Enter}')
  await user.type(screen.getByRole('combobox', { name: 'Czyja to sprawa' }), 'jan')
  await user.click(screen.getByRole('button', { name: 'Zapisz' }))
  expect(create.mock.lastCall?.[1]).toMatchObject({ ownerUid: 'jan', leadId })
})
