import { execFile } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { chownSync, existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { promisify } from 'node:util'
import pg from 'pg'
import { errorCode } from '@/core/texts/userError'
import { freePort } from '../../freePort'
import { StartError } from '../../startError'
import { type Installation, moveUnlessThere, prepareInstallation } from './installation'

export interface OwnPostgres {
  url: string
  wasRunning: boolean
  /** Starts it again, at the same address, if it has ended by itself. */
  revive(): Promise<void>
  stop(): Promise<void>
}

interface Cluster extends Installation {
  folder: string
  password: string
  options: string[]
}

const tuning = ['listen_addresses=127.0.0.1', 'unix_socket_directories=', 'max_connections=400', 'max_wal_size=2GB']
/** Linux leads a process there even through folders closed to it, which is where root may keep the data. */
const workingFolder = '/proc/self/cwd'

const recovering = '57P03'
const wrongPassword = '28P01'

/** Goes on with the database that a killed server left running, else starts it. */
export async function startOwnPostgres(
  dataDir: string,
  password: string,
  options: string[] = [],
): Promise<OwnPostgres> {
  const installation = await prepareInstallation(dataDir)
  const cluster = { ...installation, folder: join(installation.home, 'cluster'), password, options }
  if (!existsSync(cluster.folder)) await createCluster(cluster)

  const { url, wasRunning } = await open(cluster)
  return {
    url,
    wasRunning,
    revive: async () => void (await open(cluster, Number(new URL(url).port))),
    stop: () => stop(cluster),
  }
}

async function createCluster(cluster: Cluster): Promise<void> {
  const { home, user, password } = cluster
  const folder = join(home, `cluster.${randomUUID()}`)
  const passwordFile = `${folder}.password`
  mkdirSync(folder, { mode: 0o700 })
  writeFileSync(passwordFile, password, { mode: 0o600 })
  try {
    if (user) for (const path of [folder, passwordFile]) chownSync(path, user.uid, user.gid)
    const account = ['--username=postgres', '--auth=scram-sha-256', `--pwfile=../${basename(passwordFile)}`]
    await run({ ...cluster, folder }, 'initdb', ['--locale=C', '--encoding=UTF8', ...account])
  } finally {
    rmSync(passwordFile)
  }
  moveUnlessThere(folder, cluster.folder)
}

async function open(cluster: Cluster, port?: number): Promise<{ url: string; wasRunning: boolean }> {
  // The helper processes of a database that was killed itself need a moment to notice and leave.
  for (let attempt = 0; attempt < 10; attempt++) {
    const url = urlOfRunning(cluster)
    let failure = url && (await failureAt(url))
    while (url && failure === recovering) {
      await sleep(200)
      failure = await failureAt(url)
    }
    if (url && failure === null) return { url, wasRunning: attempt === 0 }
    if (failure === wrongPassword) await setPassword(cluster)

    await sleep(attempt * 200)
    await launch(cluster, port)
  }
  throw new StartError(`The database did not start; ${logOf(cluster)} says why.`)
}

async function launch(cluster: Cluster, port?: number): Promise<void> {
  const settings = [`port=${port ?? (await freePort())}`, ...tuning, ...cluster.options]
  const flags = settings.map((setting) => `-c ${setting}`).join(' ')
  // A failure may only mean that another start was quicker; whether the database answers decides.
  await run(cluster, 'pg_ctl', ['start', '-l', '../postgres.log', '-o', flags]).catch(() => {})
}

async function stop(cluster: Cluster): Promise<void> {
  await run(cluster, 'pg_ctl', ['stop', '-m', 'fast'])
}

/** For a data folder whose secret was lost: whoever may write to the folder may open its database. */
async function setPassword(cluster: Cluster): Promise<void> {
  await stop(cluster)
  const statement = `alter role postgres password '${cluster.password}'`
  await run(cluster, 'postgres', ['--single', 'postgres'], statement)
}

const logOf = ({ home }: Cluster) => join(home, 'postgres.log')

/** `postmaster.pid` names the database that works in this folder; in a copy of the folder, that of the original. */
function urlOfRunning({ folder, password }: Cluster): string | null {
  const lockFile = join(folder, 'postmaster.pid')
  if (!existsSync(lockFile)) return null
  const [pid, path, , port] = readFileSync(lockFile, 'utf8').split('\n')
  const url = `postgres://postgres:${password}@127.0.0.1:${port}/postgres`
  if (!existsSync(workingFolder)) return resolve(path) === folder ? url : null

  const process = `/proc/${pid}`
  if (!existsSync(process) || isSameFolder(`${process}/cwd`, folder)) return url
  if (existsSync(`${process}/cwd/PG_VERSION`)) {
    console.warn(`${folder} was copied while its database was running, so it may be damaged.`)
  }
  // The number is that of another program by now, for which PostgreSQL would refuse to start.
  rmSync(lockFile)
  return null
}

function isSameFolder(one: string, other: string): boolean {
  try {
    const [a, b] = [statSync(one), statSync(other)]
    return a.dev === b.dev && a.ino === b.ino
  } catch {
    return false
  }
}

/** Null when it answers. */
async function failureAt(url: string): Promise<string | null> {
  const client = new pg.Client({ connectionString: url, connectionTimeoutMillis: 10_000 })
  client.on('error', () => {})
  try {
    await client.connect()
    return null
  } catch (error) {
    return errorCode(error) || 'no answer'
  } finally {
    await client.end().catch(() => {})
  }
}

async function run(
  { programs, folder, user }: Pick<Cluster, 'programs' | 'folder' | 'user'>,
  program: string,
  args: string[],
  input?: string,
): Promise<void> {
  const place = user && existsSync(workingFolder) ? workingFolder : folder
  const running = promisify(execFile)(join(programs, program), [args[0], '-D', place, ...args.slice(1)], {
    cwd: folder,
    ...user,
  })
  running.child.stdin?.end(input)
  await running
}
