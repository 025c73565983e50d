import { callFunction } from '@/platform/callFunction'
import { translate } from '@/core/texts/text'

export type ReviewChannel = 'sms' | 'email' | 'telefon'

interface Answer {
  kanal: ReviewChannel
  powod: string
  telefon: string
  tekst: string
}

/** Rejects only without a connection. */
export async function sendReviewRequest(leadId: string, tryb: 'wyslij' | 'telefon' | 'pomin') {
  const { ok, answer } = await callFunction<Answer>('prosbaOOpinie', { leadId, tryb })
  return { ...answer, ok }
}

const refusalKeys: Record<string, string> = {
  brak_linku: 'sek.OpinieGoogle.bladBrakLinku',
  brak_zgody: 'sek.OpinieGoogle.bladBrakZgody',
  juz_wyslano: 'sek.OpinieGoogle.bladJuzWyslano',
}

export function reviewRefusalText({ powod = '', error }: { powod?: string; error?: string }): string {
  const key = refusalKeys[powod]
  return key ? translate(key) : error || translate('sek.OpinieGoogle.bladNieUdaloSieWyslac')
}

const channelKeys: Record<string, string> = { sms: 'kanalSms', email: 'kanalEmail', telefon: 'kanalTelefon' }

export function reviewChannelLabel(channel: string | undefined): string {
  const key = channelKeys[channel ?? '']
  return key ? translate(`sek.OpinieGoogle.${key}`) : ''
}
