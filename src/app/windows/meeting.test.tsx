import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { emptyMeeting } from '@/leads/emptyForms'
import { keptForms } from '@/platform/keptForms'
import { handleSaveMeeting } from '@/leads/meetings/saveMeeting'
import { endPage, signInAs } from '@/platform/fakeDevice'
import type { Root } from '../root'
import Meeting from './meeting'

vi.mock('@/platform/dictation')
vi.mock('@/leads/meetings/saveMeeting', async (original) => ({ ...(await original()), handleSaveMeeting: vi.fn() }))

test('a half-planned appointment is there again when the phone has ended the page, until it is stored or left', async () => {
  const root = {
    user: { uid: 'anna', email: 'anna@x.pl' },
    newMeeting: { ...emptyMeeting, date: '2099-03-02' },
    selectedLeadId: 'sobol',
    leads: [],
    takenTime: [],
    ownerEmailForNewRecords: () => 'anna@x.pl',
    setIsMeetingModalOpen: vi.fn(),
  } as unknown as Root
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: /Dodatkowe informacje/i })
  const open = (selectedLeadId = 'sobol') => render(<Meeting root={{ ...root, selectedLeadId }} />)
  const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

  signInAs('anna')
  open()
  fireEvent.change(field(), { target: { value: 'Polisa na dom' } })
  endPage()
  open('lis')
  expect(field().value).toBe('')
  endPage()

  open()
  expect(field().value).toBe('Polisa na dom')
  await press('Dodaj do grafiku')
  expect(keptForms('anna')).toEqual(['meeting:sobol'])
  vi.mocked(handleSaveMeeting).mockImplementationOnce(async (deps) => deps.setIsMeetingModalOpen(false))
  await press('Dodaj do grafiku')
  expect(root.setIsMeetingModalOpen).toHaveBeenCalledWith(false)
  cleanup()
  expect(keptForms('anna')).toEqual([])
})
