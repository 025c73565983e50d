import { presentAddress } from '@/core/texts/links'
import type { Services } from '../../services'
import { ProviderFailure } from '../../providers/contract'

/** A file of our own is read from the store, also when our address was another one then; anything else from the web. */
export async function fetchTerms({ files, providers, settings }: Services, address: string): Promise<Buffer> {
  const key = ownFileKey(settings.PUBLIC_URL, address)
  if (key) {
    const file = await files.findByKey(key)
    if (!file) throw new ProviderFailure('terms: the stored file is gone')
    const pieces: Buffer[] = []
    for await (const piece of files.read(file)) pieces.push(piece)
    return Buffer.concat(pieces)
  }
  const { status, body } = await providers.web.fetch(address)
  if (status !== 200) throw new ProviderFailure(`terms: ${status}`)
  return body
}

/** Empty for an address outside. */
export function ownFileKey(publicUrl: string, address: string): string {
  const start = `${publicUrl}/files/`
  const present = presentAddress(address)
  return present.startsWith(start) ? present.slice(start.length).split('/')[0] : ''
}
