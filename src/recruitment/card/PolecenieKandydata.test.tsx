import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { Kandydat } from '@/core/records/recruitment'
import { saveRecruitment } from '../recruitmentCalls'
import { PolecenieKandydata } from './PolecenieKandydata'

vi.mock('../recruitmentCalls')

test('a bonus is sent as people write money, and what is none is not taken for no bonus', async () => {
  render(<PolecenieKandydata candidate={{ id: 'a' } as Stored<Kandydat>} team={[]} />)
  fireEvent.click(screen.getByRole('button', { name: 'Dodaj' }))
  for (const value of ['1 000', '1000,50', 'tysiąc', '-5', '']) {
    fireEvent.change(screen.getByLabelText('Premia zł'), { target: { value } })
    await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Zapisz' })))
  }
  expect(vi.mocked(saveRecruitment).mock.calls.map(([{ premia }]) => premia)).toEqual(['1 000', '1000,50', ''])
})
