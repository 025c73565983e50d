// Every test file starts with this. Many share a process: what one has set must not reach the next.
import { afterAll, vi } from 'vitest'
import { WebSocket } from 'ws'
import { switchLanguage } from '@/core/texts/text'
import './polishTexts'

// Node 20 has none. It stays for good, since a page that a test has left open goes on looking for its server.
globalThis.WebSocket ??= WebSocket as unknown as typeof globalThis.WebSocket

afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  switchLanguage('pl')
})
