import type { Company } from '@/core/records/company'
import { hasAi } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { NOT_CONFIGURED } from '@/platform/aiRefusal'
import { callFunction } from '@/platform/callFunction'
import { fetchGusData } from './fetchGusData'

const unknownRecord = 400

/** With its dashes. */
export const longestNip = 13
/** With "PL" or "NIP:" before it. */
const longestTyped = 20

const tenDigits = String.raw`\d(?:[\s\p{Pd}]{0,3}\d){9}`
const namedNip = new RegExp(String.raw`nip[^\d\n]{0,9}(${tenDigits})`, 'iu')
const loneNip = new RegExp(String.raw`(?<!\d[\s\p{Pd}]{0,3})(${tenDigits})(?![\s\p{Pd}]{0,3}\d)`, 'u')

/** As it stands in its field: of a longer text that is pasted there, such as a company's whole footer, the number alone. */
export function typedNip(text: string): string {
  if (text.length <= longestNip) return text
  return (namedNip.exec(text) ?? loneNip.exec(text))?.[1] ?? text.slice(0, longestTyped)
}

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
