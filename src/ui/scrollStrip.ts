const slackPx = 2

/**
 * The ref of an element of class `strip`, which scrolls sideways without a scrollbar: it fades towards where more
 * follows. What is chosen in it is in sight from the start.
 */
export function scrollStrip(strip: HTMLElement | null) {
  if (!strip || typeof ResizeObserver === 'undefined') return

  const showMore = () => {
    const before = strip.scrollLeft > slackPx
    const after = strip.scrollLeft < strip.scrollWidth - strip.clientWidth - slackPx
    strip.dataset.more = [before && 'before', after && 'after'].filter(Boolean).join(' ')
  }

  const chosen = strip.querySelector<HTMLElement>('[aria-pressed="true"], [aria-selected="true"]')
  if (chosen) {
    const [frame, item] = [strip.getBoundingClientRect(), chosen.getBoundingClientRect()]
    if (item.right > frame.right) strip.scrollLeft += item.right - frame.right + frame.width / 4
  }
  const sizes = new ResizeObserver(showMore)
  sizes.observe(strip)
  strip.addEventListener('scroll', showMore, { passive: true })
  return () => {
    sizes.disconnect()
    strip.removeEventListener('scroll', showMore)
  }
}
