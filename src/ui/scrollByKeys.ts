/** The ref of an area that may scroll sideways: while it does, the arrow keys reach what is hidden. */
export function scrollByKeys(area: HTMLElement | null) {
  if (!area || typeof ResizeObserver === 'undefined') return
  const sizes = new ResizeObserver(() => {
    if (area.scrollWidth > area.clientWidth) area.tabIndex = 0
    else area.removeAttribute('tabindex')
  })
  sizes.observe(area)
  return () => sizes.disconnect()
}
