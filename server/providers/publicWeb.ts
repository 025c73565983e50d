// Fetches addresses that people typed or that stand on outside pages. They lead out into the web only: an address of
// our own network is refused, also as the target of a redirect or behind a harmless name.
import { lookup } from 'node:dns'
import { type IncomingMessage, request as requestPlainly } from 'node:http'
import { request as requestSecurely } from 'node:https'
import { isIP, type LookupFunction } from 'node:net'
import ipaddr from 'ipaddr.js'
import { httpLink } from '@/core/texts/links'
import { type PublicWeb, ProviderFailure, type WebAnswer } from './contract'

const timeoutMs = 60_000
const mostRedirects = 5
const mostBytes = 50 * 1024 * 1024

export function isPublicAddress(ip: string): boolean {
  return ipaddr.process(ip).range() === 'unicast'
}

/** `mayReach` judges the address that is really connected to, so a name cannot change between test and call. */
export function publicWeb(mayReach = isPublicAddress): PublicWeb {
  const guardedLookup: LookupFunction = (host, options, done) =>
    lookup(host, { ...options, all: true }, (error, found) => {
      const open = (found ?? []).filter(({ address }) => mayReach(address))
      if (error || open.length === 0) done(error ?? refusal(), [])
      else if (options.all) done(null, open)
      else done(null, open[0].address, open[0].family)
    })

  function ask(url: URL, signal: AbortSignal): Promise<IncomingMessage> {
    const host = url.hostname.replace(/^\[|\]$/g, '')
    if (isIP(host) && !mayReach(host)) throw refusal()
    const request = url.protocol === 'https:' ? requestSecurely : requestPlainly
    const headers = { 'user-agent': 'Mozilla/5.0 (compatible; KELVO)', accept: 'application/pdf,text/html,*/*' }
    return new Promise((resolve, reject) => {
      // Without an agent: a connection that is kept open would be used again without a lookup.
      request(url, { lookup: guardedLookup, signal, headers, agent: false }, resolve).on('error', reject).end()
    })
  }

  return {
    async fetch(address) {
      const signal = AbortSignal.timeout(timeoutMs)
      let url = httpLink(address)
      for (let hops = 0; url && hops <= mostRedirects; hops++) {
        const answer = await ask(new URL(url), signal)
        const { statusCode: status = 0, headers } = answer
        if (status < 300 || status >= 400 || !headers.location) return { status, url, body: await bodyOf(answer) }
        answer.destroy()
        url = httpLink(URL.canParse(headers.location, url) ? new URL(headers.location, url) : '')
      }
      throw refusal()
    },
  }
}

async function bodyOf(answer: IncomingMessage): Promise<WebAnswer['body']> {
  const pieces: Buffer[] = []
  let size = 0
  for await (const piece of answer as AsyncIterable<Buffer>) {
    size += piece.length
    if (size > mostBytes) throw new ProviderFailure('web: the file is too large')
    pieces.push(piece)
  }
  return Buffer.concat(pieces)
}

function refusal(): ProviderFailure {
  return new ProviderFailure('web: the address does not lead to a public server')
}
