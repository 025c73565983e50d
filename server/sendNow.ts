// Sends a message while a person waits, and has its caller say what holds in each case. Queued ones are sent by their job.
import type { Transaction } from '@/core/database/documents'
import { errorMessage } from '@/core/texts/userError'
import type { Documents } from './database/contract'
import { Refusal } from './functions/frame/Refusal'
import { enforceThrottle, type Throttle } from './functions/frame/throttle'
import type { Log } from './log'
import { type Mail, NotConfigured, ProviderFailure, type Providers } from './providers/contract'
import { say } from './say'
import type { Counting } from './sendingLimits'
import { sendsMail, sendsSms } from './settings'

interface SendingServices extends Counting {
  documents: Documents
  log: Log
  providers: Pick<Providers, 'email' | 'sms'>
}

interface Text {
  channel: 'sms'
  to: string
  text: string
  /** Whoever presses again after an end in doubt gives the same: within a day the gateway sends it once. */
  id: string
  holdsSecret?: boolean
}

interface Letter extends Omit<Mail, 'isQueued'> {
  channel: 'email'
}

type End<Result> = Result | Refusal | Promise<Result | Refusal>

export interface Sending<Result> {
  message: Text | Letter
  /** What it uses up; given back for what has surely not left. */
  counts?: (readonly [key: readonly string[], throttle: Throttle])[]
  /** A code or link that only the outbox has will do: whoever runs the server hands it on. */
  mayStayInOutbox?: boolean
  /** What must hold once the message arrives, such as the link in it. One of the three below follows. */
  store?(tx: Transaction): Promise<void> | void
  left(tx: Transaction): End<Result>
  /** The line broke while it was handed over: what `store` wrote has to hold. */
  unsure(tx: Transaction, why: Refusal): End<Result>
  /** It has surely not left: takes back what `store` wrote. */
  cannot(tx: Transaction, why: Refusal): End<Result>
}

/** A refusal that one of the three gives back is thrown once its writes are done. */
export async function sendNow<Result = void>(
  services: SendingServices,
  { store, left, unsure, cannot, ...sending }: Sending<Result>,
): Promise<Result> {
  const { documents } = services
  if (store) await documents.transaction(async (tx) => store(tx))
  const fault = await handOver(services, sending)
  const end = await documents.transaction(async (tx) => {
    if (!fault) return left(tx)
    return fault.mayHaveLeft ? unsure(tx, fault.why) : cannot(tx, fault.why)
  })
  if (end instanceof Refusal) throw end
  return end
}

async function handOver(
  services: SendingServices,
  { message, counts = [], mayStayInOutbox }: Pick<Sending<unknown>, 'message' | 'counts' | 'mayStayInOutbox'>,
): Promise<{ why: Refusal; mayHaveLeft: boolean } | null> {
  const { counters, log, providers, settings } = services
  const { channel } = message
  const counted: (readonly string[])[] = []
  try {
    for (const [key, throttle] of counts) {
      counted.push(key)
      await enforceThrottle(services, key, throttle)
    }
    await send(providers, message)
    const leavesServer = { sms: sendsSms, email: sendsMail }[channel](settings)
    if (!leavesServer && !mayStayInOutbox) throw new NotConfigured()
    return null
  } catch (error) {
    const mayHaveLeft = error instanceof ProviderFailure && error.mayHaveLeft
    if (!mayHaveLeft) await Promise.all(counted.map((key) => counters.refund(key)))
    const why = whyNot(channel, error)
    const fault = why.status === 500 && error instanceof Error ? error.stack : errorMessage(error)
    if (why !== error) log.warn({ channel, fault, mayHaveLeft }, 'a message was not sent')
    return { why, mayHaveLeft }
  }
}

function send({ sms, email }: SendingServices['providers'], message: Text | Letter): Promise<string> {
  switch (message.channel) {
    case 'sms':
      return sms.send(message.to, message.text, message)
    case 'email':
      return email.send(message)
  }
}

const wording = {
  sms: { absent: 'server.notConfigured', refused: 'server.outsideFailed', unsure: 'server.smsMayHaveLeft' },
  email: { absent: 'server.needs.noMail', refused: 'server.needs.mailFailed', unsure: 'server.mailMayHaveLeft' },
}

function whyNot(channel: keyof typeof wording, error: unknown): Refusal {
  const { absent, refused, unsure } = wording[channel]
  if (error instanceof Refusal) return error
  if (error instanceof NotConfigured) return new Refusal(501, say(absent))
  if (!(error instanceof ProviderFailure)) return new Refusal(500, say('server.ownFault'))
  if (error.mayHaveLeft) return new Refusal(502, say(unsure), { mayHaveLeft: true })
  return error.isBusy ? new Refusal(503, say('server.busy')) : new Refusal(502, say(refused))
}
