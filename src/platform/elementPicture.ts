// A part of the page as a picture. The library is heavy and loads on first use.
import { bytesToBase64 } from './base64'
import { explainMissingCode } from './missingCode'

const fontAddress = /url\("?([^")]+)"?\)/

function fontFaces(rules: CSSRuleList, base: string): { css: string; address: string; base: string }[] {
  return [...rules].flatMap((rule) => {
    if (rule instanceof CSSGroupingRule) return fontFaces(rule.cssRules, base)
    const address = rule instanceof CSSFontFaceRule && fontAddress.exec(rule.cssText)?.[1]
    return address ? { css: rule.cssText, address, base } : []
  })
}

/** The picture is drawn apart from the page and can fetch nothing, so it takes the page's fonts along. */
async function pageFonts(): Promise<string> {
  const faces = [...document.styleSheets].flatMap((sheet) => fontFaces(sheet.cssRules, sheet.href ?? document.baseURI))
  const texts = faces.map(async ({ css, address, base }) => {
    const response = await fetch(new URL(address, base))
    const bytes = new Uint8Array(await response.arrayBuffer())
    return css.replace(fontAddress, `url("data:font/woff2;base64,${bytesToBase64(bytes)}")`)
  })
  return (await Promise.all(texts)).join('\n')
}

/** PNG, at twice the size. */
export async function elementPicture(element: HTMLElement): Promise<Blob> {
  const { domToBlob } = await import('modern-screenshot').catch(explainMissingCode)
  const backgroundColor = getComputedStyle(document.body).backgroundColor
  return domToBlob(element, { scale: 2, type: 'image/png', backgroundColor, font: { cssText: await pageFonts() } })
}
