/*
 * Runs the rule on short sources under invented file names, since the name decides whether the
 * rule looks at the code at all.
 */
import { RuleTester } from 'oxlint/plugins-dev'
import { describe, test } from 'vitest'
import plugin from './whoSends.js'

// The tester registers its cases through these functions, so they are set before run is called.
Object.assign(RuleTester, { describe, it: test })

const message = 'Messages go out by reach, by sendNow or by a queue'
const refused = (code: string) => ({ filename: 'server/functions/a.ts', code, errors: [{ message }] })

new RuleTester().run('by-few', plugin.rules['by-few'], {
  valid: [
    { filename: 'server/sendNow.ts', code: 'providers.sms.send()' },
    { filename: 'server/jobs/mailer.test.ts', code: 'providers.sms.send()' },
    { filename: 'server/functions/a.ts', code: 'providers.ai.generate(); const { email } = caller' },
  ],
  invalid: [
    refused('providers.sms.send()'),
    refused("call.providers['email'].send()"),
    refused('const { email } = call.providers'),
    refused('function f({ providers: { sms } }) {}'),
  ],
})
