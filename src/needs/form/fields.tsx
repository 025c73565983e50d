import type { ReactNode } from 'react'
import { limityTekstuApk } from '@/core/needs/needsDocument'
import { classes } from '@/ui/classes'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'

interface PoleProps {
  etykieta: string
  value: string
  onChange: (text: string) => void
  required?: boolean
  wiersze?: number
  podpowiedz?: string
  maxLength?: number
}

const dictated = { line: 300, text: 2000 }

/** Yellow while something that must be there is missing. The frame lies around the field, which stays in its place. */
export const missingLook = '-m-1 rounded-lg bg-warning-soft p-1 ring-1 ring-warning'

/** The document cuts what is longer than its limits, so nothing longer can be typed. */
export function PoleApk({
  required,
  wiersze = 0,
  value,
  maxLength = wiersze > 0 ? limityTekstuApk.dlugi : limityTekstuApk.krotki,
  ...field
}: PoleProps) {
  return (
    <PoleTekstowe
      {...field}
      required={required}
      className={classes(required && !value.trim() && missingLook)}
      wiersze={wiersze}
      tryb={wiersze > 0 ? 'tekst' : 'krotkie'}
      maxLength={maxLength}
      max={Math.min(maxLength, wiersze > 0 ? dictated.text : dictated.line)}
      value={value}
    />
  )
}

export function SekcjaApk({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-3">
      <h3 className="border-b pb-1.5 font-semibold">{title}</h3>
      {children}
    </section>
  )
}
