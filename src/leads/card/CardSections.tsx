import { ErrorBoundary } from '@/ui/ErrorBoundary'
import type { CardPlace, CardProps, CardSection } from './cardProps'

const files = import.meta.glob<CardSection>(['./sections/*.tsx', '!**/*.test.tsx'], { eager: true, import: 'default' })
const sections = Object.entries(files).sort(([, a], [, b]) => a.order - b.order)

/** The sections of one place of the card, found by folder. */
export function CardSections({ place, card }: { place: CardPlace; card: CardProps }) {
  return sections
    .filter(([, section]) => section.place === place && (section.when?.(card) ?? true))
    .map(([file, { Component }]) => (
      <ErrorBoundary key={file} logAs={`[KartaKlienta] ${file}:`}>
        <Component {...card} />
      </ErrorBoundary>
    ))
}
