import { mailQueueCollection } from '@/core/database/paths'
import { isSigned } from '../../signedLinks'
import { serverFunction } from '../frame/serverFunction'

const clearPixel = Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64')

/** The invisible picture in a campaign's mail. Its code is the mail's id followed by our signature. */
export default serverFunction({
  method: 'GET',
  route: '/e/:code.gif',
  caller: 'anyone',
  async handle({ documents, secret, params: { code } }) {
    const [id, signature] = [code.slice(0, -32), code.slice(-32)]
    const path = [mailQueueCollection, id]
    const mail = isSigned(secret, 'opened', id, signature) && (await documents.find<{ opened?: boolean }>(path))
    if (mail && !mail.opened) await documents.update(path, { opened: true })
    return new Response(clearPixel, { headers: { 'content-type': 'image/gif' } })
  },
})
