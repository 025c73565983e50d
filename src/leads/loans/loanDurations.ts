/** `text` goes into the history and the chat, in Polish. */
export const loanDurations = [
  { hours: 72, text: '72 h', labelKey: 'app.supportDuration72h' },
  { hours: 168, text: '7 dni', labelKey: 'app.supportDuration7d' },
  { hours: 336, text: '14 dni', labelKey: 'app.supportDuration14d' },
]
