// A page for strangers that is written here, for when the app's own pages would be too much.
import { escapeHtml } from '@/core/texts/escapeHtml'
import { languageOf } from '@/core/texts/languages'

const style = `
:root{color-scheme:light dark}
body{font:16px/1.5 system-ui,sans-serif;margin:0;background:#f4f5f7;color:#1d2433}
main{max-width:34rem;margin:0 auto;padding:1.5rem 1rem 3rem}
h1{font-size:1.35rem;margin:0 0 .25rem}
p{margin:.25rem 0 1rem}
fieldset{border:1px solid #d5d9e0;border-radius:.75rem;background:#fff;margin:0 0 .75rem;padding:.75rem 1rem 1rem}
legend{font-weight:600;padding:0 .25rem}
label{display:inline-flex;align-items:center;gap:.4rem;min-height:2.75rem;margin-right:1.1rem}
input{width:1.15rem;height:1.15rem}
button{width:100%;min-height:2.9rem;border:0;border-radius:.75rem;background:#1f6feb;color:#fff;font:600 1rem system-ui}
.note{border-radius:.75rem;padding:.75rem 1rem;background:#e3f4e8;color:#14532d}
@media(prefers-color-scheme:dark){body{background:#12161f;color:#e8ebf1}fieldset{background:#1b212d;border-color:#333c4d}
.note{background:#14361f;color:#c9f2d5}}
`

const policy =
  "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'; base-uri 'none'"

interface SmallPage {
  language?: string
  title: string
  /** HTML. */
  body: string
  status?: number
}

export function smallPage({ language, title, body, status }: SmallPage): Response {
  const html = `<!doctype html><html lang="${languageOf(language).locale}"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<meta name="robots" content="noindex"><title>${escapeHtml(title)}</title><style>${style}</style></head>
<body><main>${body}</main></body></html>`
  return new Response(html, {
    status,
    headers: {
      'content-type': 'text/html; charset=utf-8',
      'content-security-policy': policy,
      'referrer-policy': 'no-referrer',
      'cache-control': 'no-store',
    },
  })
}
