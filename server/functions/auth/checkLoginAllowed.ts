import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'

/** Lets the sign-in screen say how long to wait. The sign-in enforces the limit itself. */
export default serverFunction({
  caller: 'anyone',
  body: z.object({ email: z.string() }),
  async handle({ body, accounts, origin }) {
    const { isAllowed, retryAfterSeconds } = await accounts.maySignIn(body.email, origin)
    return { blocked: !isAllowed, retryAfterSeconds }
  },
})
