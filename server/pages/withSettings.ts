import { escapeHtml } from '@/core/texts/escapeHtml'
import type { PublicSettings } from '@/core/settings'

/** Writes the public settings into a page: as a block of JSON for its script, and the logos into its markup. */
export function withSettings(html: string, settings: PublicSettings): string {
  const json = JSON.stringify(settings).replaceAll('<', '\\u003c')
  return html
    .replaceAll('/logo.svg?agency', () => escapeHtml(settings.agencyLogoUrl || settings.logoUrl))
    .replaceAll('/logo.svg?product', () => escapeHtml(settings.logoUrl))
    .replace('</head>', () => `<script type="application/json" id="kelvo-settings">${json}</script></head>`)
}
