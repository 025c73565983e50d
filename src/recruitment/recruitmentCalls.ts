// Whatever changes a candidate beyond his stage and the office's own notes goes through the server.
import type { Replaced } from '@/core/merging/mergeForm'
import { recruitmentError } from '@/core/recruitment/errors'
import { currentLanguage, translate } from '@/core/texts/text'
import { callRoute } from '@/platform/callFunction'
import { sendForm } from '@/ui/saveForm'

export interface RecruitmentAnswer {
  ok: boolean
  /** The code of a refusal. */
  blad: string
  /** Why a mail did not go out. */
  kod: string
}

/** It rejects only when the server cannot be asked. */
export async function wyslijAkcjeRekrutacji<Answer = object>(
  body: { akcja: string } & Record<string, unknown>,
): Promise<{ status: number; j: Partial<Answer & RecruitmentAnswer> }> {
  const { status, answer } = await callRoute<Answer & RecruitmentAnswer>('/api/rekrutacja/menadzer', body)
  return { status, j: answer as Partial<Answer & RecruitmentAnswer> }
}

const notYetServed = 404

export function tekstBleduRekrutacji(
  { status, j }: { status: number; j: Partial<RecruitmentAnswer> },
  otherwise: string,
): string {
  const known = recruitmentError(j.blad)
  if (known) return known
  return status === notYetServed ? translate('sek.PanelRekrutacja.funkcjaPoWdrozeniu') : otherwise
}

/** The text for a code that a file's preparation failed with. */
export function fileErrorText(error: unknown, otherwise: string): string {
  return recruitmentError(error instanceof Error ? error.message : '') || otherwise
}

/** What was asked for, or the sentence that says why not. */
export type Outcome<Answer> =
  | { fault: string; answer?: undefined }
  | { fault: null; answer: Partial<Answer & RecruitmentAnswer> }

/** For an action that is done when the answer says `ok`. A mail that did not go out is a fault too. */
export async function askRecruitment<Answer = object>(
  body: { akcja: string } & Record<string, unknown>,
  otherwise: string,
): Promise<Outcome<Answer>> {
  try {
    const result = await wyslijAkcjeRekrutacji<Answer>(body)
    if (result.status === 200 && result.j.ok) return { fault: null, answer: result.j }
    if (result.status !== 200) return { fault: tekstBleduRekrutacji(result, otherwise) }
    return { fault: recruitmentError(result.j.kod) || mailFault(result.j.kod) }
  } catch (error) {
    console.warn(`[Rekrutacja] ${body.akcja}:`, error)
    return { fault: noConnection() }
  }
}

/**
 * The same for a form that a colleague may save meanwhile. His words in the same place are shown first; null when the
 * person then goes back to the form.
 */
export async function saveRecruitment(
  body: { akcja: string; przed: object } & Record<string, unknown>,
  otherwise: string,
  nameOf?: (place: string) => string,
): Promise<Outcome<object> | null> {
  return sendForm(
    (pokazane) => askRecruitment<{ zastapi: Replaced[] }>({ ...body, pokazane }, otherwise),
    ({ answer }) => answer?.zastapi,
    nameOf,
  )
}

export function noConnection(): string {
  return translate('sek.PanelRekrutacja.nieUdaloSiePolaczycZSerwerem')
}

export function mailFault(code = ''): string {
  return translate('sek.PanelRekrutacja.eMailNieWyszedl', { a: code || translate('sek.rekrutacja.mail_blad') })
}

/** For texts that the server writes for somebody. */
export function parametrJezyka(): { jezyk?: string } {
  const language = currentLanguage()
  return language === 'pl' ? {} : { jezyk: language }
}
