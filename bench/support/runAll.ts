import { basename } from 'node:path'
import { startSharedPostgres } from '@server/testing/sharedPostgres'

/** A file of `bench/` exports a function that gives these. */
export interface Figure {
  what: string
  figure: string
  aim: string
  /** What the bare database does in the same run. */
  bare?: string
}

const files = import.meta.glob<() => Promise<Figure[]>>('../*.ts', { import: 'default' })
const named = process.argv.slice(2)

const stopPostgres = await startSharedPostgres({ durable: true })
try {
  for (const [file, load] of Object.entries(files)) {
    const name = basename(file, '.ts')
    if (named.length > 0 && !named.includes(name)) continue
    const measure = await load()
    console.log(`\n${name}`)
    for (const { what, figure, aim, bare } of await measure()) {
      console.log(`  ${what}: ${figure}   (aim: ${aim}${bare ? `; bare database: ${bare}` : ''})`)
    }
  }
} finally {
  await stopPostgres()
}
process.exit()
