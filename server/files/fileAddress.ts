import type { Settings } from '../settings'
import type { StoredFile } from './store'

/** Works without signing in, for whoever has it. */
export function fileAddress({ PUBLIC_URL }: Settings, { path, key }: StoredFile): string {
  return `${PUBLIC_URL}/files/${key}/${encodeURIComponent(path.split('/').at(-1) ?? '')}`
}
