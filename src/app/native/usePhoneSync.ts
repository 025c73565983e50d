import { useEffect } from 'react'
import { writeCallerOverlayData } from '@/platform/native/callerOverlay'
import { type PhoneLead, syncPhoneContacts } from '@/platform/native/phoneBook'

/** Keeps the phone book and the caller overlay in step. A list that is still loading would empty both. */
export function usePhoneSync(leads: readonly PhoneLead[], isLoaded: boolean): void {
  useEffect(() => {
    if (!isLoaded) return
    void syncPhoneContacts(leads)
    void writeCallerOverlayData(leads)
  }, [leads, isLoaded])
}
