import { escapeHtml } from '@/core/texts/escapeHtml'
import type { OfertaPracy } from '@/core/records/recruitment'
import { printPage } from '@/platform/printPage'

const styles = `@page{size:A4;margin:18mm}
body{margin:0;font-family:sans-serif;text-align:center;color:#111827}
.logo{display:block;max-height:28mm;max-width:90mm;margin:0 auto}
.office{margin:10mm 0 0;font-size:14pt;font-weight:700;letter-spacing:.15em;text-transform:uppercase}
h1{margin:8mm 0 2mm;font-size:34pt;line-height:1.15}
.city{font-size:18pt;margin:0}
.code{width:110mm;height:110mm;margin:10mm auto 4mm;display:block}
.call{font-size:20pt;font-weight:700;margin:0 0 4mm}
.link{font-size:11pt;word-break:break-all;margin:0}`

const cleanPicture = /^data:image\/(?:png|jpeg);base64,[A-Za-z0-9+/]+=*$/

/** In Polish, like the page that it leads to. */
export function posterHtml(
  { tytul, miasto, nazwaBiura }: Pick<OfertaPracy, 'tytul' | 'miasto' | 'nazwaBiura'>,
  { logo, code, link }: { logo: string; code: string; link: string },
): string {
  return [
    cleanPicture.test(logo) && `<img class="logo" alt="" src="${logo}">`,
    `<p class="office">${escapeHtml(nazwaBiura)}</p>`,
    `<h1>${escapeHtml(tytul)}</h1>`,
    miasto && `<p class="city">${escapeHtml(miasto)}</p>`,
    `<img class="code" alt="Kod QR" src="${code}">`,
    '<p class="call">Zeskanuj telefonem i wyślij zgłoszenie</p>',
    `<p class="link">${escapeHtml(link)}</p>`,
  ]
    .filter(Boolean)
    .join('')
}

/** False when the browser refuses the new window. */
export function drukujPlakat(offer: OfertaPracy, pictures: { logo: string; code: string; link: string }): boolean {
  return printPage(`Plakat: ${offer.tytul}`, posterHtml(offer, pictures), styles)
}

/** Polish letters part the words too. */
export function qrFileName(title: string): string {
  const slug = (title || 'oferta').toLowerCase().replace(/[^a-z0-9]+/g, '-')
  return `kod-qr-${slug.slice(0, 40)}.png`
}
