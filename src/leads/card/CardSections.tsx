import { memo } from 'react'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { type GuestPiece, inOneOrder } from '@/ui/guestPiece'
import type { CardPlace, CardProps, CardSection } from './cardProps'

const files = import.meta.glob<CardSection>(['./sections/*.tsx', '!**/*.test.tsx'], { eager: true, import: 'default' })
const sections = Object.entries(files).map(([file, section]) => ({
  ...section,
  file,
  // A guest's section is new at every key typed, which must not redraw these.
  Component: memo(section.Component),
}))

interface Props {
  place: CardPlace
  card: CardProps
  guests: readonly GuestPiece[]
}

/** The sections of one place of the card: its own, found by folder, and those of other subsystems. */
export function CardSections({ place, card, guests }: Props) {
  const own = sections
    .filter((section) => section.place === place && (section.when?.(card) ?? true))
    .map(({ file, order, Component }) => ({
      order,
      node: (
        <ErrorBoundary key={file} logAs={`[KartaKlienta] ${file}:`}>
          <Component {...card} />
        </ErrorBoundary>
      ),
    }))
  return inOneOrder(
    own,
    guests.filter((guest) => guest.place === place),
  )
}
