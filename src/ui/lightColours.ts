import type { CSSProperties } from 'react'

/**
 * The light theme's colours, for a light part of a dark page; class `dark` does the reverse. The style sheet gives them
 * to the whole page, where the dark theme covers them.
 */
export function lightColours(): CSSProperties {
  const colours: Record<string, string> = { colorScheme: 'light' }
  const read = (rule: CSSRule): void => {
    if (rule instanceof CSSStyleRule && rule.selectorText.includes(':root')) {
      const names = Array.from(rule.style).filter((name) => /^--(color|depth)-/.test(name))
      for (const name of names) colours[name] = rule.style.getPropertyValue(name)
    } else if (rule instanceof CSSGroupingRule) Array.from(rule.cssRules).forEach(read)
  }
  for (const sheet of document.styleSheets) Array.from(sheet.cssRules).forEach(read)
  return colours
}
