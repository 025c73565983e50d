import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { postAi } from '@/platform/aiGateway'
import { useReportCoach } from './useReportCoach'

vi.mock('@/platform/aiGateway', async (original) => ({ ...(await original<object>()), postAi: vi.fn() }))

const figures = {
  ...{ name: 'Anna', activeLeads: 9, calls: 4, emails: 0, meetingsHeld: 4, meetingsFailed: 1, sales: 1 },
  ...{ premium: 0, pipelineValue: 0, hibernatedPipeline: 700 },
}
const answering = (text: string) => ({
  ok: true,
  status: 200,
  answer: { candidates: [{ content: { parts: [{ text }] } }] },
})

test('a diagnosis is shown as plain text, and a refusal says to try later', async () => {
  const { result } = renderHook(() => useReportCoach())
  const answer =
    '```json\n{"diagnosis": ["Mało spotkań.", "4 z 9."], "bottleneck": "umawianie", "actionPlan": "Zadzwoń"}\n```'
  vi.mocked(postAi).mockResolvedValueOnce(answering(answer))
  await act(() => result.current.ask('anna@biuro.pl', figures, null))
  expect(result.current.answers['anna@biuro.pl']).toMatchObject({
    diagnosis: 'Mało spotkań. 4 z 9.',
    actionPlan: 'Zadzwoń',
  })
  const prompt = vi.mocked(postAi).mock.calls[0][0].geminiPayload.contents[0].parts[0].text
  expect(prompt).toContain('Konwersja: 25%, Kontaktowalność: brak%')

  vi.mocked(postAi).mockResolvedValueOnce({ ok: false, status: 403, answer: {} })
  await act(() => result.current.ask('team', figures, null))
  expect(result.current.answers.team?.diagnosis).toBe('Analiza chwilowo niedostępna.')
  act(() => result.current.drop('team'))
  expect(result.current.answers.team).toBeUndefined()
})
