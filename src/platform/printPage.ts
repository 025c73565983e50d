/** Pictures are decoded by then. */
const printDelayMs = 400

/**
 * Opens a page of its own and prints it. False when the browser refuses the new window. The page may run no script and
 * no inline style of its own.
 */
export function printPage(title: string, html: string, styles: string): boolean {
  const view = window.open('', '_blank') as (Window & typeof globalThis) | null
  if (!view) return false
  view.document.title = title
  view.document.documentElement.lang = 'pl'
  view.document.body.innerHTML = html
  const sheet = new view.CSSStyleSheet()
  sheet.replaceSync(styles)
  view.document.adoptedStyleSheets = [sheet]
  view.focus()
  setTimeout(() => view.print(), printDelayMs)
  return true
}
