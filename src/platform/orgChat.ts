// The server function that knows the people beyond the own office: address book, presence, announcements, alarms.
import { minutaMs } from '@/core/time/days'
import type { KsiazkaAdresowa } from '@/core/records/messages'
import { UserError } from '@/core/texts/userError'
import { callFunction } from './callFunction'

export type { KsiazkaAdresowa }

export async function callOrgChat<Answer = object>(body: { akcja: string; [field: string]: unknown }): Promise<Answer> {
  const { ok, status, answer } = await callFunction<object>('czatOrganizacji', body)
  if (!ok || answer.ok !== true) throw new UserError(answer.message ?? answer.error ?? `HTTP ${status}`)
  return answer as Answer
}

/** Callers within the time share one request, also while it is under way. A failure is not kept. */
function keptFor<Answer>(ms: number, ask: () => Promise<Answer>) {
  const kept = new Map<string, { at: number; answer: Promise<Answer> }>()
  return (uid: string, { odswiez = false } = {}): Promise<Answer> => {
    const last = kept.get(uid)
    if (last && !odswiez && Date.now() - last.at < ms) return last.answer
    const answer = ask()
    kept.set(uid, { at: Date.now(), answer })
    answer.catch(() => kept.get(uid)?.answer === answer && kept.delete(uid))
    return answer
  }
}

export const pobierzKsiazkeAdresowa = keptFor(30 * minutaMs, () => callOrgChat<KsiazkaAdresowa>({ akcja: 'ksiazka' }))

/** When each person outside the own office was last active, by e-mail. */
export const pobierzObecnosc = keptFor(minutaMs, async () => {
  return (await callOrgChat<{ obecnosc?: Record<string, string> }>({ akcja: 'obecnosc' })).obecnosc ?? {}
})

export function wyslijOgloszenie(tekst: string): Promise<object> {
  return callOrgChat({ akcja: 'ogloszenie', tekst })
}

export function wyslijAlarm(rodzaj: 'eksport' | 'bot', dane: object): Promise<object> {
  return callOrgChat({ akcja: 'alarm', rodzaj, dane })
}
