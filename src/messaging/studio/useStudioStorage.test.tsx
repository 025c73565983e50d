/*
 * Runs the hook for the working template against a mocked database to check two matters of timing:
 * a change that arrives after another campaign was opened, and a store that begins before the last
 * one was answered.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { readDocument, setDocument } from '@/platform/database'
import { useWorkingTemplate } from './useStudioStorage'

vi.mock('@/platform/database')

test('what comes late for one campaign changes no letter of the next', async () => {
  // No stored record, so the hook opens the default template of the scenario.
  vi.mocked(readDocument).mockResolvedValue(null)
  const { result } = renderHook(() => useWorkingTemplate({ uid: 'anna', email: 'anna@x.pl' }))
  await vi.waitFor(() => expect(result.current.state).toBe('ready'))
  // Taken before the switch on purpose: this function belongs to the render in which WELCOME was
  // open.
  const { setTemplate } = result.current
  act(() => setTemplate((old) => ({ ...old, subject: 'Witamy' })))
  expect(result.current.template.subject).toBe('Witamy')

  act(() => result.current.load('MARKETING'))
  await vi.waitFor(() => expect(result.current.state).toBe('ready'))
  act(() => setTemplate((old) => ({ ...old, projectId: 'witamy' })))
  expect(result.current.template.projectId).toBe('')
})

test('what is taken back while it is being stored is stored once more', async () => {
  vi.mocked(readDocument).mockResolvedValue(null)
  // The first write succeeds and the later ones are never answered, so the third store below runs
  // while the second is still on its way.
  vi.mocked(setDocument)
    .mockResolvedValueOnce()
    .mockReturnValue(new Promise(() => {}))
  const { result } = renderHook(() => useWorkingTemplate({ uid: 'anna', email: 'anna@x.pl' }))
  await vi.waitFor(() => expect(result.current.state).toBe('ready'))
  const { store, template } = result.current
  await store(template)
  void store({ ...template, subject: 'Witamy' })
  void store(template)
  // The third store must send the empty subject again. Were the record updated only after the
  // answer, it would still equal the template and nothing would be sent.
  expect(vi.mocked(setDocument).mock.lastCall![2]).toEqual({ subject: '' })
})
