import { execFileSync } from 'node:child_process'
import { statSync } from 'node:fs'

/** What root has installed or built, the service's own user replaces after the next upgrade. */
export function leaveToOwner(folder) {
  if (process.getuid?.() !== 0) return
  const { uid, gid } = statSync('.')
  if (uid === 0) return
  try {
    execFileSync('chown', ['-R', `${uid}:${gid}`, folder])
  } catch {
    console.warn(`${folder} stays root's.`)
  }
}
