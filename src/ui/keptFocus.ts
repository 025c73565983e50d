/** Marks what has the focus only because the control that had it is gone. */
const mark = 'data-keeps-focus'

/** Nothing that somebody chose has the focus, so it may be given to what he is about to go on with. */
export function isFocusFree(): boolean {
  const holder = document.activeElement
  return !holder || holder === document.body || holder.hasAttribute(mark)
}

function trailOf(control: EventTarget | null, area: Element): HTMLElement[] {
  const trail: HTMLElement[] = []
  for (let place = control as HTMLElement | null; place && place !== area; place = place.parentElement)
    trail.push(place)
  return trail
}

/**
 * Controls may vanish when they are pressed, as the button of a finished task does. The focus then stays with what was
 * around them, and the keyboard and a screen reader go on from there.
 */
export function keepFocus(area: HTMLElement): () => void {
  let trail: HTMLElement[] = []
  const listening = new AbortController()
  const { signal } = listening

  area.addEventListener('focusin', ({ target }) => (trail = trailOf(target, area)), { signal })
  area.addEventListener(
    'focusout',
    ({ target, relatedTarget: next }) => {
      // What is done on leaving a field may draw the next one anew, before it has the focus.
      if (next instanceof Node && area.contains(next)) trail = trailOf(next, area)
      // Left by choice. A control that is being taken away may tell so too, and is gone a moment later.
      else queueMicrotask(() => trail[0] === target && trail[0].isConnected && (trail = []))
    },
    // Before the field itself hears of it.
    { signal, capture: true },
  )
  const changes = new MutationObserver(() => {
    if (trail.length === 0 || trail[0].isConnected || document.activeElement !== document.body) return
    // A list to choose from may have taken the place of a plain field, with its label.
    const heir = trail[0].id && document.getElementById(trail[0].id)
    if (heir) return heir.focus()
    const around = trail.find((element) => element.isConnected && element.checkVisibility?.() !== false)
    const place = around ?? area.querySelector('main') ?? area
    if (!place.hasAttribute('tabindex')) place.tabIndex = -1
    place.setAttribute(mark, '')
    place.addEventListener('blur', () => place.removeAttribute(mark), { once: true })
    place.focus({ preventScroll: true })
  })
  changes.observe(area, { childList: true, subtree: true })

  return () => {
    listening.abort()
    changes.disconnect()
  }
}
