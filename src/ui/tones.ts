export type Tone = 'neutral' | 'success' | 'warning' | 'danger' | 'info' | 'teal' | 'accent' | 'outline'

/** A soft ground with its text. */
export const softTones: Record<Tone, string> = {
  neutral: 'bg-fill-strong text-soft',
  success: 'bg-success-soft text-success-text',
  warning: 'bg-warning-soft text-warning-text',
  danger: 'bg-danger-soft text-danger-text',
  info: 'bg-info-soft text-info-text',
  teal: 'bg-teal-soft text-teal-text',
  accent: 'bg-accent-soft text-accent-text',
  outline: 'text-muted inset-ring inset-ring-line-strong',
}

/** The full colour with white on it. */
export const solidTones: Record<Tone, string> = {
  neutral: softTones.neutral,
  success: 'bg-success text-white',
  warning: 'bg-warning text-white',
  danger: 'bg-danger text-white',
  info: 'bg-info text-white',
  teal: 'bg-teal text-white',
  accent: 'bg-accent text-on-accent',
  outline: softTones.outline,
}

/** Text on the page's own ground. */
export const textTones: Record<Tone, string> = {
  neutral: 'text-text',
  success: 'text-success-text',
  warning: 'text-warning-text',
  danger: 'text-danger-text',
  info: 'text-info-text',
  teal: 'text-teal-text',
  accent: 'text-accent-text',
  outline: 'text-muted',
}

/** The tone as a CSS colour, for dots, bars and lines. */
export function toneColor(tone: Tone): string {
  return tone === 'neutral' || tone === 'outline' ? 'var(--color-faint)' : `var(--color-${tone})`
}
