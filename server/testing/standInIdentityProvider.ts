// An OpenID provider for tests. Its page asks for an address ("E-mail", "Continue") and believes it.
import { createHash, generateKeyPairSync, randomUUID, sign } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'

export interface StandInIdentityProvider {
  /** The settings that make a server use it. */
  environment: Record<string, string>
  /** What the phone shell's plugin would hand over. `claims` replace the honest ones. */
  idTokenFor(email: string, claims?: object): string
  close(): Promise<void>
}

/**
 * The secret is drawn once per load of this module, so a server can learn it only from
 * `environment`.
 */
const client = { id: 'kelvo-test', secret: randomUUID() }

const page = `<!doctype html><title>Identity provider</title>
<form method="post"><label>E-mail <input name="email"></label><button>Continue</button></form>`

export async function startStandInIdentityProvider(): Promise<StandInIdentityProvider> {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  // Carries the address and the PKCE challenge from the consent to the exchange, under the code
  // that was handed out.
  const grants = new Map<string, { email: string; challenge: string | null }>()
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  // Port 0 lets the system choose a free one, so the issuer is known only once the server listens.
  const issuer = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  // The token is valid for 600 seconds. `claims` are spread last and can replace even `iss`, `aud`
  // or `exp`, which lets a test make a token that ought to be refused.
  function idTokenFor(email: string, claims: object = {}): string {
    const exp = Math.floor(Date.now() / 1000) + 600
    const person = { sub: `person-${email}`, email, email_verified: true, name: email.split('@')[0] }
    const signed = [
      { alg: 'RS256', kid: 'only' },
      { iss: issuer, aud: client.id, exp, ...person, ...claims },
    ]
      .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
      .join('.')
    // RS256 signs the header and the payload as already encoded and joined by a dot, so the text
    // must not change after this.
    return `${signed}.${sign('sha256', Buffer.from(signed), privateKey).toString('base64url')}`
  }

  // The page's form has no `action`, so the browser posts to the address it was opened with, and
  // `redirect_uri`, `state` and the challenge are still in the query. Status 303 makes it go back
  // with a GET.
  function consent(query: URLSearchParams, form: URLSearchParams): Response {
    const code = randomUUID()
    grants.set(code, { email: form.get('email') ?? '', challenge: query.get('code_challenge') })
    const answer = new URLSearchParams({ code, state: query.get('state') ?? '' })
    return Response.redirect(`${query.get('redirect_uri')}?${answer}`, 303)
  }

  function exchange(form: URLSearchParams): Response {
    const { code, code_verifier = '', client_secret } = Object.fromEntries(form)
    const grant = grants.get(code)
    // Removed before anything is checked, so a code works once, even if that exchange fails.
    grants.delete(code)
    const challenge = createHash('sha256').update(code_verifier).digest('base64url')
    // The hash of the verifier must equal the challenge given at the start (S256). An unknown or
    // used code leaves `undefined` here and a sign-in without a challenge leaves null; neither
    // equals a hash, so both get `invalid_grant`.
    if (grant?.challenge !== challenge || client_secret !== client.secret) {
      return Response.json({ error: 'invalid_grant' }, { status: 400 })
    }
    return Response.json({ token_type: 'Bearer', access_token: randomUUID(), id_token: idTokenFor(grant.email) })
  }

  async function answer(request: IncomingMessage): Promise<Response> {
    const { pathname, searchParams } = new URL(request.url ?? '/', issuer)
    const form = new URLSearchParams(await text(request))
    switch (`${request.method} ${pathname}`) {
      case 'GET /.well-known/openid-configuration':
        return Response.json({
          issuer,
          authorization_endpoint: `${issuer}/authorize`,
          token_endpoint: `${issuer}/token`,
          jwks_uri: `${issuer}/keys`,
        })
      case 'GET /keys':
        // `kid` matches the header of the tokens, by which a client finds the key to check them
        // with.
        return Response.json({ keys: [{ ...publicKey.export({ format: 'jwk' }), kid: 'only', alg: 'RS256' }] })
      case 'GET /authorize':
        return new Response(page, { headers: { 'content-type': 'text/html' } })
      case 'POST /authorize':
        return consent(searchParams, form)
      case 'POST /token':
        return exchange(form)
      default:
        return new Response(null, { status: 404 })
    }
  }

  server.on('request', async (request, reply) => {
    const response = await answer(request)
    reply.writeHead(response.status, Object.fromEntries(response.headers)).end(await response.text())
  })

  return {
    environment: {
      IDENTITY_PROVIDER_URL: issuer,
      IDENTITY_CLIENT_ID: client.id,
      IDENTITY_CLIENT_SECRET: client.secret,
    },
    idTokenFor,
    async close() {
      // Kept-alive connections would hold back the `close` event, so they are cut first.
      server.closeAllConnections()
      await once(server.close(), 'close')
    },
  }
}
