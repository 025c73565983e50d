import { createHash } from 'node:crypto'

function hashesOf(html: string, tag: 'script' | 'style'): string {
  const blocks = [...html.matchAll(new RegExp(`<${tag}>([\\s\\S]*?)</${tag}>`, 'g'))]
  return blocks.map(([, block]) => ` 'sha256-${createHash('sha256').update(block).digest('base64')}'`).join('')
}

/** Only our own files run. The few inline blocks of the built page (splash, start-up overlay) are named by hash. */
export function contentPolicyFor(html: string): string {
  return [
    `default-src 'self'`,
    `script-src 'self'${hashesOf(html, 'script')}`,
    `style-src 'self'${hashesOf(html, 'style')}`,
    `img-src 'self' data: blob: https:`,
    `media-src 'self' data: blob:`,
    `connect-src 'self' data: blob:`,
    `object-src 'none'`,
    `base-uri 'none'`,
    `form-action 'self'`,
    `frame-ancestors 'self'`,
  ].join('; ')
}
