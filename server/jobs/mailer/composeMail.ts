/*
 * Turns a queued mail into the message handed to the provider. One name writer serves the whole
 * letter: it fills the subject first, then the template's texts before they are cleaned, then the
 * laid-out HTML, so all three draw on one count. Letters are returned at that point, while
 * campaigns also get an opening pixel and an unsubscribe header.
 */
import type { Stored } from '@/core/database/documents'
import { scenarioOf } from '@/core/email/mailScenarios'
import { withPlainMarks } from '@/core/email/readerMarks'
import { renderEmailHtml } from '@/core/email/renderEmailHtml'
import { escapeHtml, oneLine } from '@/core/texts/escapeHtml'
import type { MailQueueItem } from '@/core/records/messages'
import { publicUrl } from '@/core/settings'
import type { Mail } from '../../providers/contract'
import { signatureOf } from '../../signedLinks'
import { cleanTemplate } from './cleanTemplate'

/** No letter names its reader more often: a text of nothing but names would keep the server busy for seconds. */
const mostNames = 200
const longestName = 100
const longestAddress = 254

/** Counts through all texts of one letter. */
function nameWriter({ recipientName, to }: MailQueueItem) {
  // Lives as long as the returned function, so a letter needs one writer throughout; a second
  // would start again at 0.
  let count = 0
  return (written: string, escape: (value: string) => string) => {
    const text = withPlainMarks(written)
    return (recipientName ? text : withoutName(text)).replace(/\{\{(imie|email)\}\}/g, (_, name) => {
      if (++count > mostNames) return ''
      // Cut before escaping, so that the limit cannot split an entity such as &amp; in half.
      return escape(name === 'email' ? to.slice(0, longestAddress) : recipientName.slice(0, longestName))
    })
  }
}

/** "Dzień dobry {{imie}}," greets a reader whose name nobody knows with "Dzień dobry,", and "{{imie}}, mam…" with "Mam…". */
function withoutName(text: string): string {
  return text
    .replace(/^\s*\{\{imie\}\}[\s,!]*(\p{L}?)/u, (_, first: string) => first.toUpperCase())
    .replace(/,?(?:\s|&nbsp;){0,3}\{\{imie\}\}/g, '')
}

export function composeMail(item: Stored<MailQueueItem>, secret: string): Mail {
  const { template, to } = item
  // Variant B without a subject of its own falls back to the usual one.
  const subject = (item.subjectVariant === 'B' && template.subjectB) || template.subject || ''
  // The signature covers the lower-cased address while the link carries it as written, so a check
  // has to lower-case it first.
  const unsubscribeUrl = `${publicUrl}/unsubscribe?${new URLSearchParams({ email: to, sig: signatureOf(secret, 'unsubscribe', to.toLowerCase()) })}`
  const fillIn = nameWriter(item)
  const fillInHtml = (html: string) => fillIn(html, escapeHtml)
  const title = oneLine(fillIn(subject, String))
  const design = cleanTemplate({ ...template, subject }, fillInHtml)
  const html = fillInHtml(renderEmailHtml(design, { toEmail: to, unsubscribeUrl }))
  const mail = {
    from: item.agentName,
    to,
    replyTo: item.agentEmail,
    subject: title,
    html,
  }
  // The unsubscribe link has gone to the layout for letters too; only the header and pixel are
  // kept for campaigns.
  if (!scenarioOf(item)?.isCampaign) return mail

  const pixel = `<img src="${publicUrl}/e/${encodeURIComponent(item.id)}${signatureOf(secret, 'opened', item.id)}.gif" width="1" height="1" alt="">`
  return {
    ...mail,
    html: html.replace('</body>', `${pixel}</body>`),
    headers: { 'List-Unsubscribe': `<${unsubscribeUrl}>` },
  }
}
