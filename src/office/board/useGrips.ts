import type { ComponentProps } from 'react'
import { useCardDrag } from '@/ui/useCardDrag'

/** The handlers that let a card be carried by mouse, finger and keyboard, and the place that it is held over. */
export function useGrips<Card extends { id: string | number }>(board: Parameters<typeof useCardDrag<Card>>[0]) {
  const { drag, onPointerDown, onKeyDown, onBlur } = useCardDrag<Card>(board)

  function gripOf(card: Card): ComponentProps<'article'> {
    return {
      tabIndex: 0,
      className: card.id === drag?.card.id ? 'opacity-40' : undefined,
      onPointerDown: (event) => onPointerDown(card, event),
      onBlur,
      onKeyDown(event) {
        if (event.target === event.currentTarget && onKeyDown(card, event)) event.preventDefault()
      },
    }
  }

  return { over: drag?.over, gripOf }
}
