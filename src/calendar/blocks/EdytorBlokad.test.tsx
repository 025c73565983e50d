import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { type BlokadaKalendarza, domyslnaBlokada } from '@/core/time/calendarBlocks'
import { EdytorBlokad } from './EdytorBlokad'

const mornings = { ...domyslnaBlokada, id: 'b1' }

function open(blokady: BlokadaKalendarza[]) {
  const onZapisz = vi.fn().mockResolvedValue(undefined)
  render(<EdytorBlokad blokady={blokady} onZapisz={onZapisz} onClose={() => {}} />)
  return onZapisz
}

const press = (text: string) => fireEvent.click(screen.getByText(text))
const labelInput = () => screen.getByLabelText<HTMLInputElement>('Nazwa (nieobowiązkowo)')

test('a block that could not be saved stays in the form and is added at the second try', async () => {
  const onZapisz = open([mornings]).mockRejectedValueOnce(new Error(''))
  press('Po południu')
  press('Pn')
  fireEvent.change(labelInput(), { target: { value: 'Teren' } })
  press('Dodaj blokadę')
  expect((await screen.findByRole('alert')).textContent).toBe('Nie udało się zapisać. Spróbuj ponownie.')

  press('Dodaj blokadę')
  await waitFor(() => expect(labelInput().value).toBe(''))
  const added = { od: '12:00', do: '18:00', dni: [2, 3, 4, 5], etykieta: 'Teren' }
  expect(onZapisz.mock.lastCall).toEqual([{ added: expect.objectContaining(added) }])
})

test.each([
  [0, 'Jednorazowo lub okres', 'Wybierz dni tygodnia albo datę.'],
  [20, 'Co tydzień', 'Możesz mieć najwyżej 20 blokad. Usuń niepotrzebne.'],
])('beside %i blocks an untouched form of the kind "%s" is refused', async (count, kind, refusal) => {
  const onZapisz = open(Array.from({ length: count }, (_, index) => ({ ...mornings, id: `b${index}` })))
  press(kind)
  press('Dodaj blokadę')
  await screen.findByText(refusal)
  expect(onZapisz).not.toHaveBeenCalled()
})

test('the first switch turns off a block that never said it was on', async () => {
  const onZapisz = open([mornings])
  fireEvent.click(screen.getByRole('switch'))
  await waitFor(() =>
    expect(onZapisz).toHaveBeenCalledWith({ removed: mornings, added: { ...mornings, aktywna: false } }),
  )
})
