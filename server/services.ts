import type { Pool } from 'pg'
import type { Accounts } from './accounts/openAccounts'
import type { Counters } from './counters'
import type { Documents, DocumentStore } from './database/contract'
import type { FileStore } from './files/store'
import type { Log } from './log'
import type { Providers } from './providers/contract'
import type { Settings } from './settings'

/** What every server function and job has at hand. */
export interface Services {
  settings: Settings
  /** Signs links and encrypts grants. The same on all servers of an installation. */
  secret: string
  log: Log
  pool: Pool
  store: DocumentStore
  /** With the server's own rights. */
  documents: Documents
  accounts: Accounts
  files: FileStore
  providers: Providers
  counters: Counters
}
