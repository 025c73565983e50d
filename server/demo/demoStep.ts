import type { Pool } from 'pg'
import type { Path } from '@/core/database/documents'
import type { Documents } from '../database/contract'
import type { DemoClient } from './clients/clientEvents'
import type { OfficeClock } from './officeClock'
import type { Random } from './seededRandom'
import type { DemoPeople } from './staff'

export interface DemoOffice {
  /** With the server's rights. */
  documents: Documents
  pool: Pool
  /** Gives the file's address. */
  storeFile(path: string, bytes: Uint8Array): Promise<string>
  /** An account at `<key>@kelvo.example` with the sample office's password. */
  addLogin(key: string, name: string): Promise<{ uid: string; email: string }>
  orgId: string
  people: DemoPeople
  /** Stored by the step `clients`; later steps hang their records on them. */
  clients: readonly DemoClient[]
  clock: OfficeClock
  /** The step's own, so that a new step changes nothing in the others. */
  random: Random
}

/** The default export of a file in `steps/`. Steps run by rising `order`; the base records take the numbers below 100. */
export interface DemoStep {
  order: number
  fill(office: DemoOffice): Promise<void>
}

const batchSize = 250

/** Stores any number of records, a batch at a time. */
export async function storeAll(documents: Documents, records: readonly (readonly [Path, object])[]): Promise<void> {
  for (let start = 0; start < records.length; start += batchSize) {
    await documents.batch((batch) => {
      for (const [path, record] of records.slice(start, start + batchSize)) batch.set(path, record)
    })
  }
}
