export interface JsonBounds {
  values: number
  depth: number
}

/**
 * Asked before a text from outside is parsed: many small values, or deep ones, take far longer to read than the length
 * of the text tells.
 */
export function isModestJson(text: string, most: JsonBounds): boolean {
  let values = 1
  let depth = 0
  for (let at = 0; at < text.length; at++) {
    switch (text[at]) {
      case '"':
        at = endOfText(text, at)
        break
      case '[':
      case '{':
        if (++depth > most.depth) return false
        values++
        break
      case ',':
        values++
        break
      case ']':
      case '}':
        depth--
    }
  }
  return values <= most.values
}

function endOfText(text: string, start: number): number {
  let end = text.indexOf('"', start + 1)
  while (end > 0 && isEscaped(text, end)) end = text.indexOf('"', end + 1)
  return end < 0 ? text.length : end
}

function isEscaped(text: string, at: number): boolean {
  let slashes = 0
  while (text[at - 1 - slashes] === '\\') slashes++
  return slashes % 2 === 1
}
