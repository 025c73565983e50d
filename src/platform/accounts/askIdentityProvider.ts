import { AuthError, providerChannel, type ProviderConsent, type ProviderProof } from '@/core/people/accountWords'
import { isNativeApp } from '../device'
import { shellPlugin } from '../native/shell'
import { askAccounts } from './askAccounts'

const POPUP_CHECK_MS = 500

interface IdentityProviderPlugin {
  signIn(): Promise<{ credential?: { idToken?: string } }>
}

/** Lets the person prove to the outside identity provider who he is. */
export function askIdentityProvider(): Promise<ProviderProof> {
  return isNativeApp() ? askShell() : askInPopup()
}

async function askShell(): Promise<ProviderProof> {
  const answer = await shellPlugin<IdentityProviderPlugin>('IdentityProvider')?.signIn()
  const idToken = answer?.credential?.idToken
  if (!idToken) throw new AuthError('auth/google-no-token')
  return { idToken }
}

async function askInPopup(): Promise<ProviderProof> {
  // Opened before anything is awaited: browsers allow a pop-up only as the direct answer to a click.
  const popup = window.open('', providerChannel, 'popup,width=500,height=640')
  if (!popup) throw new AuthError('auth/popup-blocked')
  try {
    const { url, state, verifier } = await askAccounts<ProviderConsent>('provider/start')
    popup.location.href = url
    return { code: await codeFrom(popup, state), verifier }
  } finally {
    popup.close()
  }
}

function codeFrom(popup: Window, state: string): Promise<string> {
  const channel = new BroadcastChannel(providerChannel)
  let watch: ReturnType<typeof setInterval>

  return new Promise<string>((resolve, reject) => {
    channel.onmessage = ({ data }: MessageEvent<string>) => {
      const answer = new URLSearchParams(data)
      if (answer.get('state') !== state) return
      const code = answer.get('code')
      const wasDeclined = answer.get('error') === 'access_denied'
      if (code) resolve(code)
      else reject(new AuthError(wasDeclined ? 'auth/cancelled-popup-request' : 'auth/internal-error'))
    }
    // One more round after it has closed: its answer may still be on the way.
    let wasClosed = false
    watch = setInterval(() => {
      if (wasClosed) reject(new AuthError('auth/popup-closed-by-user'))
      wasClosed = popup.closed
    }, POPUP_CHECK_MS)
  }).finally(() => {
    clearInterval(watch)
    channel.close()
  })
}
