const signs: Record<string, string> = { nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }

function plain(html: string): string {
  return html
    .replace(/<[^<>]*>/g, '')
    .replace(/&(?:#(\d{1,6})|([a-z]{2,4}));/gi, (whole, code, name) =>
      code ? String.fromCodePoint(Number(code)) : (signs[name.toLowerCase()] ?? whole),
    )
}

/** The words of a mail, what its pictures show, and where its links lead: for readers and filters that take no HTML. */
export function mailText(html: string): string {
  const lines = html
    .slice(Math.max(0, html.indexOf('<body')))
    .replace(/\s+/g, ' ')
    .replace(/<img\b[^<>]* alt="([^"<>]*)"[^<>]*>/gi, '$1')
    .replace(/<a\b[^<>]* href="([^"<>]*)"[^<>]*>((?:(?!<a\b)[^])*?)<\/a>/gi, (_, address, words) =>
      !address || plain(words).trim() === plain(address) ? words : `${words}: ${address}`,
    )
    .replace(/<td\b/gi, ' <td')
    .replace(/<(?:br|\/?(?:p|div|tr|table|li|h\d))\b[^<>]*>/gi, '\n')
  return plain(lines)
    .replace(/[^\S\n]+/g, ' ')
    .replace(/ ?\n ?/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}
