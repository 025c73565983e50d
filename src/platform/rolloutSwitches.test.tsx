/*
 * Drives both switches against a mocked database whose queued answers are used up one per read. A
 * switch keeps its cache in module scope, so the steps of the first test depend on their order,
 * and the second test takes the other switch to begin with an empty cache.
 */
import { renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { SystemConfig } from '@/core/records/systemConfig'
import { UserError } from '@/core/texts/userError'
import { db, readDocument, setDocument } from './database'
import {
  loadClaimsPilotConfig,
  readClaimsPilotConfig,
  saveClaimsPilotConfig,
  useClientPanelAccess,
} from './rolloutSwitches'

vi.mock('./database', () => ({ db: {}, readDocument: vi.fn(), setDocument: vi.fn() }))

const stored = (config: SystemConfig) => ({ id: 'system_config', ...config })

test('a failed read admits nobody, blocks saving and is tried again', async () => {
  const pilotSzkody = { biura: ['a'] }
  vi.mocked(readDocument).mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(stored({ pilotSzkody }))

  expect(await loadClaimsPilotConfig(db)).toEqual({})
  await expect(saveClaimsPilotConfig(db, {})).rejects.toThrow(UserError)
  expect(setDocument).not.toHaveBeenCalled()
  expect(await loadClaimsPilotConfig(db)).toEqual(pilotSzkody)

  const saved = { wszyscy: false, pelny: true, biura: ['a', 'B'], konta: ['x@y.pl'] }
  // Saving splits the lists and drops repeats: "a; B" and "a" give a and B. Accounts are
  // lower-cased first, so two spellings of one become a single entry.
  await saveClaimsPilotConfig(db, { pelny: true, biura: ['a; B', 'a'], konta: ['X@y.pl', 'x@y.pl'] })
  expect(setDocument).toHaveBeenCalledWith(db, expect.anything(), { pilotSzkody: saved }, { merge: true })
  // No answer is queued for this load, so it passes only if saving has cached its own result.
  expect(await loadClaimsPilotConfig(db)).toEqual(saved)

  const withMover = { ...saved, konta: ['x@y.pl', 'moved@y.pl'] }
  vi.mocked(readDocument).mockResolvedValueOnce(stored({ pilotSzkody: withMover }))
  expect(await readClaimsPilotConfig(db)).toEqual(withMover)
})

test('a screen knows nothing at first, then follows the office without another read', async () => {
  vi.mocked(readDocument)
    .mockReset()
    .mockResolvedValue(stored({ panelKlienta: { biura: ['a'] } }))
  const { result, rerender } = renderHook((orgId) => useClientPanelAccess({ db, user: {}, orgId }), {
    initialProps: 'a',
  })

  expect(result.current).toBeNull()
  await waitFor(() => expect(result.current).toBe(true))
  // The loaded config stays in the hook's state, so the new office is judged in the same render,
  // with no null in between.
  rerender('b')
  expect(result.current).toBe(false)
  expect(readDocument).toHaveBeenCalledTimes(1)
})
