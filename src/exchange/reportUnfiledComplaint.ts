import { wyslijAlarm } from '@/platform/orgChat'

/** Never rejects: the complaint goes on without it. */
export async function reportUnfiledComplaint(leadId: string, blad: string): Promise<void> {
  console.error('Błąd aktualizacji w HUBie:', blad)
  await wyslijAlarm('reklamacjaBlad', { leadId, blad }).catch((error: unknown) => {
    console.error('Nie udało się wysłać alertu o błędzie HUB:', error)
  })
}
