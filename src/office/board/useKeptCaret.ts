import { type SyntheticEvent, useLayoutEffect, useRef } from 'react'

/** For a text area in which others may write too: their words leave the caret where its owner types. */
export function useKeptCaret(text: string) {
  const ref = useRef<HTMLTextAreaElement>(null)
  const seen = useRef({ text, caret: 0 })

  useLayoutEffect(() => {
    const area = ref.current
    const { text: before, caret } = seen.current
    if (!area || area !== document.activeElement || before === text) return
    const place = caretAfter(before, caret, text)
    area.setSelectionRange(place, place)
    seen.current = { text, caret: place }
  }, [text])

  function remember({ currentTarget }: SyntheticEvent<HTMLTextAreaElement>) {
    seen.current = { text: currentTarget.value, caret: currentTarget.selectionEnd }
  }

  return { ref, onInput: remember, onSelect: remember }
}

export function caretAfter(before: string, caret: number, text: string): number {
  // Whoever was about to begin the last line goes on behind what has been written there.
  if (caret === before.length && /(?:^|\n)$/.test(before)) return text.length
  let same = 0
  while (same < caret && before[same] === text[same]) same++
  return same === caret ? caret : Math.max(same, caret + text.length - before.length)
}
