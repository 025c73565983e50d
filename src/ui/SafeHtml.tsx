import DOMPurify from 'dompurify'
import { useLayoutEffect, useRef } from 'react'
import { classes } from './classes'

/** A style sheet would reach the whole page, and a form could pass for the app's own. */
const FORBIDDEN_TAGS = ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog']

function cleanedNodes(html: string): Node[] {
  const nodes = DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: FORBIDDEN_TAGS,
    FORBID_ATTR: ['id', 'class', 'popover'],
    ALLOW_DATA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })
  if (!nodes) return []
  for (const link of nodes.querySelectorAll('a, area')) {
    link.setAttribute('target', '_blank')
    link.setAttribute('rel', 'noopener noreferrer')
  }
  return [...nodes.childNodes]
}

/** The only way foreign HTML enters a screen. Nothing in it runs, and it cannot paint outside its box. */
export function SafeHtml({ html, className }: { html: string | null | undefined; className?: string }) {
  const box = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => box.current?.replaceChildren(...cleanedNodes(html ?? '')), [html])

  return (
    <div
      ref={box}
      className={classes(
        'wrap-break-word contain-content [&_a]:text-accent-text [&_a]:underline',
        '[&_ol]:list-decimal [&_ul]:list-disc [&_:is(ol,ul)]:pl-5 [&_:is(h1,h2,h3,h4)]:font-semibold [&>*+:is(p,ol,ul)]:mt-2',
        className,
      )}
    />
  )
}
