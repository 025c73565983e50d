// Every test file starts with this. Many share a process: what one has set must not reach the next.
import { afterAll, vi } from 'vitest'
import { switchLanguage } from '@/core/text'
import './polishTexts'

afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  switchLanguage('pl')
})
