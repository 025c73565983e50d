// The PostgreSQL that an installation without DATABASE_URL runs in its data folder.
import { execFile } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { chownSync, existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { promisify } from 'node:util'
import pg from 'pg'
import { freePort } from '../../freePort'
import { StartError } from '../../startError'
import { type Installation, moveUnlessThere, prepareInstallation } from './installation'

export interface OwnPostgres {
  url: string
  wasRunning: boolean
  stop(): Promise<void>
}

const tuning = ['listen_addresses=127.0.0.1', 'unix_socket_directories=', 'max_connections=400', 'max_wal_size=2GB']

/** Goes on with the database that a killed server left running, else starts it. */
export async function startOwnPostgres(
  dataDir: string,
  password: string,
  options: string[] = [],
): Promise<OwnPostgres> {
  const installation = await prepareInstallation(dataDir)
  const cluster = join(installation.home, 'cluster')
  if (!existsSync(cluster)) await createCluster(installation, cluster, password)

  let url = await runningAt(cluster, password)
  const wasRunning = url !== null
  // The helper processes of a database that was killed itself need a moment to notice and leave.
  for (let attempt = 0; !url && attempt < 10; attempt++) {
    await sleep(attempt * 200)
    await launch(installation, cluster, options)
    url = await runningAt(cluster, password)
  }
  if (!url) throw new StartError(`The database did not start; ${join(installation.home, 'postgres.log')} says why.`)

  return { url, wasRunning, stop: () => run(installation, 'pg_ctl', ['stop', '-D', cluster, '-m', 'fast']) }
}

async function createCluster(installation: Installation, cluster: string, password: string): Promise<void> {
  const draft = `${cluster}.${randomUUID()}`
  const passwordFile = `${draft}.password`
  writeFileSync(passwordFile, password, { mode: 0o600 })
  try {
    if (installation.user) chownSync(passwordFile, installation.user.uid, installation.user.gid)
    const account = ['--username=postgres', '--auth=scram-sha-256', `--pwfile=${passwordFile}`]
    await run(installation, 'initdb', ['-D', draft, '--locale=C', '--encoding=UTF8', ...account])
  } finally {
    rmSync(passwordFile)
  }
  moveUnlessThere(draft, cluster)
}

async function launch(installation: Installation, cluster: string, options: string[]): Promise<void> {
  const flags = [`port=${await freePort()}`, ...tuning, ...options].map((option) => `-c ${option}`).join(' ')
  const log = join(installation.home, 'postgres.log')
  // A failure may only mean that another start was quicker; whether the database answers decides.
  await run(installation, 'pg_ctl', ['start', '-D', cluster, '-l', log, '-o', flags]).catch(() => {})
}

async function runningAt(cluster: string, password: string): Promise<string | null> {
  const pidFile = join(cluster, 'postmaster.pid')
  if (!existsSync(pidFile)) return null
  const port = readFileSync(pidFile, 'utf8').split('\n')[3]
  const url = `postgres://postgres:${password}@127.0.0.1:${port}/postgres`
  try {
    const client = new pg.Client({ connectionString: url, connectionTimeoutMillis: 10_000 })
    await client.connect()
    await client.end()
    return url
  } catch {
    return null
  }
}

async function run({ programs, home, user }: Installation, program: string, args: string[]): Promise<void> {
  await promisify(execFile)(join(programs, program), args, { cwd: home, ...user })
}
