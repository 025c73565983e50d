// The outside identity provider, found by OpenID discovery. The page holds state and verifier, so we store nothing.
import { createAuthorizationURL, validateAuthorizationCode, validateToken } from 'better-auth/oauth2'
import { z } from 'zod'
import type { ProviderConsent, ProviderProof } from '@/core/people/accountWords'
import { toLowerTrimmed } from '@/core/contact/emails'
import { errorCode } from '@/core/texts/userError'
import { NotConfigured, ProviderFailure } from '../providers/contract'
import type { AccountContext } from './accountContext'
import { authRefusal } from './authRefusal'
import { createAccount, findByEmail, findLogin, type Login } from './logins'
import { newToken } from './secretTokens'

export const providerReturnPath = '/accounts/provider/return'

/**
 * The authorization endpoint becomes a link that the browser opens, so its scheme is held to http
 * or https; `z.url()` alone would let other schemes through.
 */
const discovery = z.object({
  issuer: z.string(),
  authorization_endpoint: z.url({ protocol: /^https?$/ }),
  token_endpoint: z.url(),
  jwks_uri: z.url(),
})

/**
 * Parsing also normalizes: the address comes out trimmed and in lower case, and a missing
 * `email_verified` counts as unconfirmed. Without an address the whole proof fails.
 */
const claims = z.object({
  iss: z.string(),
  sub: z.string().min(1),
  email: z.string().trim().toLowerCase(),
  email_verified: z.boolean().default(false),
  name: z.string().default(''),
})

type Person = z.output<typeof claims>

async function discoverProvider({ settings }: AccountContext) {
  const { IDENTITY_PROVIDER_URL: url, IDENTITY_CLIENT_ID: clientId, IDENTITY_CLIENT_SECRET: clientSecret } = settings
  if (!url || !clientId) throw new NotConfigured('identity provider')
  // A timeout, an answer that is not JSON and a missing endpoint all end as the same
  // `ProviderFailure`. The check for missing settings stays outside, so that `NotConfigured` keeps
  // its own type.
  try {
    const response = await fetch(`${url}/.well-known/openid-configuration`, { signal: AbortSignal.timeout(10_000) })
    const redirectURI = settings.PUBLIC_URL + providerReturnPath
    return { ...discovery.parse(await response.json()), options: { clientId, clientSecret }, redirectURI }
  } catch {
    throw new ProviderFailure('The identity provider does not describe itself.')
  }
}

export async function askForConsent(context: AccountContext): Promise<ProviderConsent> {
  const { options, redirectURI, authorization_endpoint } = await discoverProvider(context)
  // The verifier goes back to the page and must return with the code in `provePerson`, since the
  // token exchange needs the very one that this URL was made with.
  const [state, verifier] = [newToken(), newToken()]
  const url = await createAuthorizationURL({
    id: 'identity-provider',
    options,
    redirectURI,
    authorizationEndpoint: authorization_endpoint,
    state,
    codeVerifier: verifier,
    scopes: ['openid', 'email', 'profile'],
    prompt: 'select_account',
  })
  return { url: url.href, state, verifier }
}

export async function provePerson(context: AccountContext, proof: ProviderProof): Promise<Person> {
  const { options, redirectURI, issuer, token_endpoint: tokenEndpoint, jwks_uri } = await discoverProvider(context)
  const exchange = (code: string, codeVerifier: string) =>
    validateAuthorizationCode({ code, codeVerifier, options, redirectURI, tokenEndpoint })
  try {
    const { idToken = '' } = 'idToken' in proof ? proof : await exchange(proof.code, proof.verifier)
    // `exp` is demanded by name, because a JWT may leave it out and would then have no end.
    const expected = { issuer, audience: options.clientId, requiredClaims: ['exp'] }
    return claims.parse((await validateToken(idToken, jwks_uri, expected)).payload)
  } catch (error) {
    // A failed exchange, a bad token and unfit claims get one answer; only the log keeps the
    // difference.
    context.log.warn({ fault: errorCode(error) }, 'identity provider proof refused')
    throw authRefusal('auth/invalid-credential')
  }
}

export async function linkedLogin(context: AccountContext, { iss, sub }: Person): Promise<Login | null> {
  // `sub` is unique only within its issuer, so the key is the pair. It holds when the person's
  // address changes.
  const link = await context.library.findAccountByKey({ providerId: iss, accountId: sub })
  return link && findLogin(context, 'id', link.userId)
}

/**
 * The first time, the person gets a new account or joins the one with his address. Not one whose address is
 * unconfirmed, since whoever made it still knows its password; and never a super administrator's.
 */
export async function loginOfPerson(context: AccountContext, person: Person): Promise<Login> {
  // A linked person skips the checks below, which matter only for the first joining.
  const linked = await linkedLogin(context, person)
  if (linked) return linked

  const { email, name } = person
  if (!person.email_verified) throw authRefusal('auth/unverified-email')
  // "İpek@…" is a slip where somebody types his own address. The provider has proved that it is another's mailbox.
  if (toLowerTrimmed(email) !== email) throw authRefusal('auth/invalid-email')
  const existing = await findByEmail(context, email)
  // With no account yet, the first test compares undefined with false and lets the person through
  // to `createAccount`.
  if (existing?.emailVerified === false || context.settings.SUPER_ADMIN_EMAILS.includes(email)) {
    throw authRefusal('auth/account-exists-with-different-credential')
  }
  const login = existing ?? (await createAccount(context, { email, name, emailVerified: true }))
  // From now on `linkedLogin` finds the person. If this step fails after a new account was made,
  // the next try finds that account by its address, already confirmed, and links it.
  await context.library.linkAccount({ userId: login.uid, providerId: person.iss, accountId: person.sub })
  return login
}
