import type { FastifyReply } from 'fastify'
import { Refusal } from './functions/frame/Refusal'
import { say } from './say'

/** What is on its way from each sender. Whoever never sends the last byte must not fill the server's memory. */
const coming = new Map<string, number>()

/** Refuses beyond `most` at once; `size` counts until the reply is closed. */
export function admitUpload(reply: FastifyReply, sender: string, size: number, most: number): void {
  const before = coming.get(sender) ?? 0
  if (before > 0 && before + size > most) throw new Refusal(503, say('server.busy'))
  coming.set(sender, before + size)
  reply.raw.once('close', () => {
    const left = (coming.get(sender) ?? 0) - size
    if (left > 0) coming.set(sender, left)
    else coming.delete(sender)
  })
}

/** Several of the largest files that anybody may send. */
export const mostBytesOfAccount = 160 * 1024 * 1024
