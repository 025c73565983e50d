import { expect, test, vi } from 'vitest'

const showNotification = vi.fn()
let onPush: (event: object) => void
let pages: object[]

vi.stubGlobal('self', {
  registration: { showNotification },
  clients: { matchAll: async () => pages },
  addEventListener: (_: string, listener: typeof onPush) => (onPush = listener),
})
vi.spyOn(console, 'log').mockImplementation(() => {})
await import('./pushWorker')

test.each([
  ['{"notification":{"title":"Nowy klient","body":"Jan"}}', 'hidden', [['Nowy klient', 'Jan']]],
  ['nie JSON', 'hidden', [['Nowy alert CRM', undefined]]],
  ['{"notification":{"title":"Nowy klient"}}', 'visible', []],
])('the push %s beside a %s page', async (payload, visibilityState, shown) => {
  showNotification.mockClear()
  pages = [{ visibilityState }]
  await new Promise((waitUntil) => onPush({ data: { json: () => JSON.parse(payload) }, waitUntil }))
  expect(showNotification.mock.calls.map(([title, { body }]) => [title, body])).toEqual(shown)
})
