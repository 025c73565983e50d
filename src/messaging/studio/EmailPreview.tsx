import { useEffect, useRef, useState } from 'react'
import { prepareTemplate, renderEmailHtml } from '@/core/email/renderEmailHtml'
import type { EmailAccent, EmailTemplate } from '@/core/records/messages'
import { errorMessage } from '@/core/texts/userError'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'

const phoneWidth = 390
const margin = 24

interface Props {
  template: EmailTemplate
  accentColor: EmailAccent
}

function render(template: EmailTemplate, accentColor: EmailAccent): { html: string; fault?: string } {
  try {
    return { html: renderEmailHtml(prepareTemplate(template, accentColor), { toEmail: 'klient@example.com' }) }
  } catch (error) {
    return { html: '', fault: errorMessage(error) }
  }
}

/** The mail as its reader will see it. */
export function EmailPreview({ template, accentColor }: Props) {
  const { t } = useText('sek.AgentEmailStudio')
  const { t: text } = useText('emailStudio')
  const [isPhone, setIsPhone] = useState(false)
  const { html, fault } = render(template, accentColor)
  const width = isPhone ? phoneWidth : (Number(template.width) || 600) + 40

  return (
    <Card
      title={text('previewLabel')}
      actions={<Switch label={t('telefon390Px')} checked={isPhone} onChange={setIsPhone} />}
    >
      {fault && <Banner tone="danger">{t('bladPodgladu', { error: fault })}</Banner>}
      {!template.blocks?.length && (
        <Banner title={t('wiadomoscJestJeszczePusta')}>{t('wybierzGotowyUkladNizejAlboDoloz')}</Banner>
      )}
      {html && <MailFrame html={html} width={width} label={text('previewLabel')} />}
    </Card>
  )
}

/**
 * No script can run in the frame. The page's content policy, which the frame inherits, also refuses inline styles
 * that stand in the markup, so these are set one by one.
 */
function MailFrame({ html, width, label }: { html: string; width: number; label: string }) {
  const box = useRef<HTMLDivElement>(null)
  const frame = useRef<HTMLIFrameElement>(null)
  const [room, setRoom] = useState(0)
  const [height, setHeight] = useState(600)
  const scale = room > margin ? Math.min(1, (room - margin) / width) : 1

  useEffect(() => {
    if (!box.current) return
    const observer = new ResizeObserver(([{ contentRect }]) => setRoom(contentRect.width))
    observer.observe(box.current)
    return () => observer.disconnect()
  }, [])

  useEffect(() => {
    const page = frame.current?.contentDocument
    const view = frame.current?.contentWindow
    if (!page || !view) return
    draw(page, view, html)
    const measure = () => setHeight(page.body.scrollHeight)
    measure()
    // Pictures come later.
    page.body.addEventListener('load', measure, true)
    return () => page.body.removeEventListener('load', measure, true)
  }, [html, width])

  return (
    <div ref={box} className="flex justify-center overflow-hidden" style={{ height: height * scale }}>
      <iframe
        ref={frame}
        title={label}
        sandbox="allow-same-origin"
        className="flex-none origin-top bg-white"
        style={{ width, height, transform: `scale(${scale})` }}
      />
    </div>
  )
}

function draw(page: Document, view: Window, html: string) {
  // The one within a comment is for a single mail program.
  const sheet = /^<style>([\s\S]*?)<\/style>/m.exec(html)?.[1] ?? ''
  const body = /<body[^>]*>([\s\S]*)<\/body>/.exec(html)?.[1] ?? ''
  page.body.innerHTML = body.replaceAll(' style="', ' data-css="')
  page.body.style.margin = '0'
  for (const element of page.querySelectorAll<HTMLElement>('[data-css]')) {
    element.style.cssText = element.dataset.css ?? ''
  }
  const { CSSStyleSheet } = view as Window & typeof globalThis
  const rules = new CSSStyleSheet()
  rules.replaceSync(sheet)
  page.adoptedStyleSheets = [rules]
}
