/** "KELVO_Raport_19-12-2026.pdf" */
export function reportFileName(locale: string, extension: string, now = new Date()): string {
  return `KELVO_Raport_${now.toLocaleDateString(locale).replace(/[./]/g, '-')}.${extension}`
}
