/** In a comparison dashes part the two products. Those in a line with "|" belong to a table. */
export function productsIn(text: string): string[] {
  const divider = /^([^|\n]*?)-{3,}([^|\n]*)$/m.exec(text)
  if (!divider) return [text]
  const [line, before, behind] = divider
  const parts = [text.slice(0, divider.index) + before, behind + text.slice(divider.index + line.length)]
  return parts.filter((part) => part.trim())
}
