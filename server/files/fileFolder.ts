import type { FileLimit } from '@/core/limits/fileRules'
import { officeIdOf } from '@/core/people/roles'
import type { Caller } from '../access/caller'
import type { Documents } from '../database/contract'
import type { StoredFile } from './store'

export interface FileRequest {
  caller: Caller
  /** With the server's rights. */
  documents: Documents
  /** The path's segments after the folder's own name; the last is the file's name. */
  segments: string[]
  /** False for a file that is there already: what was stored before a client changed offices stays in its place. */
  isNew: boolean
}

/** A top folder of stored files. A file of `folders/` exports these. */
export interface FileFolder {
  name: string
  /** How many segments follow the folder's name. */
  depth: number
  limit: FileLimit
  /** Uploading and deleting. */
  mayWrite(request: FileRequest): boolean | Promise<boolean>
  /** Asking for the address. Without it, those who may write. */
  mayRead?(request: FileRequest, file: StoredFile): boolean | Promise<boolean>
}

/** A new file's path names the office in whose export it belongs: that of its record, or the uploader's own. */
export function liesWithItsOffice(
  { caller, segments: [orgId], isNew }: FileRequest,
  record: { orgId?: string },
): boolean {
  return !isNew || [record, ...caller.actors].some((one) => officeIdOf(one) === orgId)
}

/** In a support session the page acts under either identity. */
export function isOneOfCaller(caller: Caller, uid: string | undefined): boolean {
  return caller.actors.some((actor) => actor.uid === uid)
}
