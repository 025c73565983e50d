import type { Company } from '@/core/records/company'
import { hasAi } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { NOT_CONFIGURED } from '@/platform/aiRefusal'
import { callFunction } from '@/platform/callFunction'
import { fetchGusData } from './fetchGusData'

const unknownRecord = 400

/** The ten digits of a tax number however it was typed; empty when it has more or fewer. */
export function nipDigits(nip: string | null | undefined): string {
  const digits = nip?.replace(/\D/g, '') ?? ''
  return digits.length === 10 ? digits : ''
}

/** Null when the register does not know the number. When it could not be asked, a `UserError` says why. */
export async function lookupCompany(nip: string): Promise<Company | null> {
  const query = { nip: nipDigits(nip) }
  const { status, answer } = await callFunction<Company>('pobierzDaneZGus', undefined, { method: 'GET', query })
  if (answer.success) return answer as Company
  if (status === unknownRecord) return null
  if (status === NOT_CONFIGURED && hasAi) return fetchGusData(query.nip)
  throw new UserError(answer.error || translate('app.toastGusError'))
}

export function companyAddress({ ulica, nrDomu, kodPocztowy, miasto, adres }: Company): string {
  if (adres) return adres
  const joined = (parts: string[], separator: string) => parts.filter(Boolean).join(separator)
  return joined([joined([ulica, nrDomu], ' '), joined([kodPocztowy, miasto], ' ')], ', ')
}
