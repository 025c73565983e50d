/** An appointment's hour is Warsaw's, wherever its owner happens to be: reminders and colleagues go by it too. */
export const appointmentZone = 'Europe/Warsaw'

/** `YYYY-MM-DDTHH:MM:SS` as if the wall clock showed UTC: for measuring and adding. */
export function wallMs(local: string): number {
  return Date.parse(`${local}Z`)
}
