// Few send mails and SMS by themselves: each must count them, and say what became of them whatever the service does.
import { relative, sep } from 'node:path'

/**
 * Paths below server/, compared with what follows the first seven characters of the file's path:
 * server/jobs/mailer.ts is looked up as jobs/mailer.ts.
 */
const senders = ['reach.ts', 'sendNow.ts', 'jobs/mailer.ts', 'jobs/smsAutomations.ts', 'jobs/clientPanelNotice.ts']
const message = 'Messages go out by reach, by sendNow or by a queue'

/**
 * The first name fits a bare providers, the second call.providers.
 */
const isProviders = (node) => [node?.name, node?.property?.name].includes('providers')
/**
 * An identifier has a name and a quoted key a value, so ['sms'] counts like .sms.
 */
const isSending = (key) => ['sms', 'email'].includes(key?.name ?? key?.value)

function create(context) {
  const file = relative(context.cwd, context.filename).replaceAll(sep, '/')
  if (!file.startsWith('server/') || file.includes('.test.') || senders.includes(file.slice(7))) return {}
  return {
    MemberExpression(node) {
      if (isProviders(node.object) && isSending(node.property)) context.report({ node, message })
    },
    ObjectPattern(node) {
      // A nested pattern takes its source from the key it stands under, a declaration from its
      // initial value.
      const source = node.parent.type === 'Property' ? node.parent.key : node.parent.init
      if (isProviders(source) && node.properties.some(({ key }) => isSending(key))) context.report({ node, message })
    },
  }
}

export default { meta: { name: 'sending' }, rules: { 'by-few': { create } } }
