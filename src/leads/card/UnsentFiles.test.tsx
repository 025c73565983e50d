import 'fake-indexeddb/auto'
import { renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { keepFile, sendKept } from '@/platform/keptFiles'
import { useUnsentFiles } from './UnsentFiles'

test('a file whose sending breaks off is named while another is still on its way, and told of once', async () => {
  const tell = vi.fn()
  const { result } = renderHook(() => useUnsentFiles('Anna', tell))
  const [long, broken] = await Promise.all(
    ['umowa.pdf', 'dowod.pdf'].map((name) => keepFile('Anna', new File([], name))),
  )

  void sendKept(long, () => new Promise(() => {}))
  const offline = Object.assign(new Error('offline'), { code: 'unavailable' })
  await expect(sendKept(broken, () => Promise.reject(offline))).rejects.toBe(offline)
  await waitFor(() => expect(result.current.files.map(({ id }) => id)).toEqual([broken.id]))

  const before = result.current.files
  await sendKept(await keepFile('Jan', new File([], 'polisa.pdf')), async () => {})
  await waitFor(() => expect(result.current.files).not.toBe(before))
  expect(tell).toHaveBeenCalledTimes(1)
})
