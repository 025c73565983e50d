import { expect, test, vi } from 'vitest'
import { orderMoney } from './orderMoney'
import { wywolajRozliczenia } from './settlements'

vi.mock('./settlements')

test('an order given again after a lost answer keeps its id, and any other gets a new one', async () => {
  const ask = vi.mocked(wywolajRozliczenia).mockRejectedValueOnce(new Error('offline')).mockResolvedValue({})
  await expect(orderMoney('rozdziel', { opis: 'Maj' })).rejects.toThrow('offline')
  for (const opis of ['Czerwiec', 'Maj', 'Maj']) await orderMoney('rozdziel', { opis })

  const [lost, other, repeated, next] = ask.mock.calls.map(([, pola]) => (pola as { zlecenie: string }).zlecenie)
  expect(repeated).toBe(lost)
  expect(new Set([lost, other, next]).size).toBe(3)
})
