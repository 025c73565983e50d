/** For the value of an attribute in double quotes. Element text needs `escapeHtml`. */
export function escapeAttr(value: unknown): string {
  return String(value ?? '').replaceAll('"', '&quot;')
}

export function escapeHtml(value: unknown): string {
  return String(value ?? '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;')
}

/** For a mail's subject and other headers, where a line end would begin a new header. */
export function oneLine(value: unknown): string {
  return String(value ?? '')
    .replace(/[\s\p{Cc}]+/gu, ' ')
    .trim()
}
