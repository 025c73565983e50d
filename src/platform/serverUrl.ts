import { publicUrl } from '@/core/settings'
import { isNativeApp } from './device'

/** The address of one of our server's paths. The phone shell's own origin is not the server's. */
export function serverUrl(path: string): string {
  return path.startsWith('/') && isNativeApp() ? publicUrl + path : path
}
