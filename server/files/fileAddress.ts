import type { Settings } from '../settings'
import type { StoredFile } from './store'

/** As it was uploaded: most paths add the moment, so that no file takes the place of another. */
export function fileName({ path }: StoredFile): string {
  return (path.split('/').at(-1) ?? '').replace(/^\d{13}_/, '')
}

/** Works without signing in, for whoever has it. */
export function fileAddress({ PUBLIC_URL }: Settings, file: StoredFile): string {
  return `${PUBLIC_URL}/files/${file.key}/${encodeURIComponent(fileName(file))}`
}
