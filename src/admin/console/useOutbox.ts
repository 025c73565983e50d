import { useAdminAnswer } from '../useAdminAnswer'

interface OutboxMessage {
  id: string
  at: number
  channel: 'email' | 'sms' | 'push'
  to: string
  subject?: string
  text: string
}

interface Outbox {
  wiadomosci: OutboxMessage[]
  wysyla: { email: boolean; sms: boolean }
}

export function useOutbox() {
  const { answer, failure, ask } = useAdminAnswer<Outbox>('skrzynkaNadawcza')
  return {
    messages: answer?.wiadomosci ?? null,
    /** E-mail or SMS stay on this server. */
    isLocal: !!answer?.wysyla && !(answer.wysyla.email && answer.wysyla.sms),
    /** Whether SMS leave this server; null while that is not known. */
    sendsSms: answer?.wysyla?.sms ?? null,
    failure,
    load: ask,
  }
}
