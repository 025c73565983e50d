// The built server as a process of its own, on its own database, in a folder closed to others.
import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import type { SignedIn } from '@/core/people/accountWords'
import { newMailQueueItem, plainMailTemplate } from '@/core/email/mailQueueItem'
import {
  dataPath,
  leadIndexCollection,
  leadsCollection,
  mailQueueCollection,
  personalNotesCollection,
  usersCollection,
} from '@/core/database/paths'
import { formatTimeWarsaw } from '@/core/time/formatDates'
import {
  addDocument,
  deleteDocument,
  onRestore,
  readDocument,
  readList,
  setDatabaseAccount,
  setDocument,
  where,
} from '@/platform/database'
import { freePort } from '@server/freePort'
import { emptyDatabase } from '@server/testing/emptyDatabase'
import { removeDataFolder, scratchFolder } from '@server/testing/scratchFolder'
import { openTab, watchList } from '../support/nodeTabs'

const owner = 'owner@kelvo.example'
const dataDir = scratchFolder()
chmodSync(dataDir, 0o700)
const processes: ChildProcess[] = []

async function stop(child: ChildProcess, signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
  if (child.exitCode === null && child.signalCode === null && child.kill(signal)) await once(child, 'close')
}

afterAll(async () => {
  await Promise.all(processes.map((child) => stop(child)))
  removeDataFolder(dataDir)
})

/** Settles when the server is ready, or has ended. */
async function start(settings: Record<string, string> = {}) {
  const env = { PATH: process.env.PATH, PORT: '0', HOST: '127.0.0.1', DATA_DIR: dataDir, ...settings }
  const child = spawn(process.execPath, [`${process.env.TEST_BUILD_DIR}/server/main.js`], { env, cwd: dataDir })
  processes.push(child)
  let output = ''
  const url = await new Promise<string>((resolve) => {
    child.on('close', () => resolve(''))
    for (const stream of [child.stdout, child.stderr]) {
      stream.on('data', (text) => {
        output += text
        const ready = /^KELVO: (.+)\n/m.exec(output)
        if (ready) resolve(ready[1])
      })
    }
  })
  return { child, url, output }
}

function runCommand(name: string, folder: string): string {
  const env = { PATH: process.env.PATH, DATA_DIR: folder }
  return execFileSync(process.execPath, [`${process.env.TEST_BUILD_DIR}/server/${name}.js`], { env, encoding: 'utf8' })
}

function databasePid(): number {
  return Number(readFileSync(join(dataDir, 'postgres/cluster/postmaster.pid'), 'utf8').split('\n')[0])
}

/** With a device it keeps a copy there, as a browser does. */
async function signIn(address: string, password: string, device?: string) {
  const body = JSON.stringify({ email: owner, password })
  const response = await fetch(`${address}/accounts/sign-in`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body,
  })
  const { token, account }: SignedIn = await response.json()
  return openTab(address, account.uid, device, token)
}

test('an installation survives hard kills with every acknowledged write, and refuses a second server', async () => {
  let server = await start()
  const password = /shown only once: (\S+)/.exec(server.output)![1]
  expect(statSync(join(dataDir, 'database.secret')).mode & 0o777).toBe(0o600)

  const onSameFolder = await start()
  expect([onSameFolder.child.exitCode, onSameFolder.output]).toEqual([
    1,
    expect.stringMatching(/^Another KELVO server .*\n$/),
  ])
  const onSamePort = await start({ PORT: new URL(server.url).port })
  expect([onSamePort.child.exitCode, onSamePort.output]).toEqual([1, expect.stringMatching(/^[^\n]*PORT[^\n]*\n$/)])

  const notes = dataPath(personalNotesCollection)
  const acknowledged: string[] = []
  for (const killsDatabaseToo of [false, true]) {
    const writers = await Promise.all(Array.from({ length: 4 }, () => signIn(server.url, password)))
    const before = acknowledged.length
    const writing = Array.from({ length: 20 }, async (_, index) => {
      while (true)
        acknowledged.push(await addDocument(writers[index % 4], notes, { user: owner, content: 'Oddzwonić' }))
    }).map((writer) => writer.catch(() => {}))
    await expect.poll(() => acknowledged.length, { interval: 5 }).toBeGreaterThan(before + 200)

    if (killsDatabaseToo) process.kill(databasePid(), 'SIGKILL')
    await stop(server.child, 'SIGKILL')
    for (const db of writers) setDatabaseAccount(db, null)
    await Promise.all(writing)

    server = await start()
    expect(server.output).not.toContain(password)
    const reader = await signIn(server.url, password)
    const stored = new Set((await readList(reader, notes, [where('user', '==', owner)])).map((note) => note.id))
    setDatabaseAccount(reader, null)
    expect(acknowledged.filter((id) => !stored.has(id))).toEqual([])
  }
  await stop(server.child)
})

test('page and server of a build have one version, with its time as the last part', () => {
  const versionsIn = (folder: string) => {
    const place = join(process.env.TEST_BUILD_DIR!, folder)
    const files = readdirSync(place).filter((file) => file.endsWith('.js'))
    const found = files.flatMap(
      (file) => readFileSync(join(place, file), 'utf8').match(/\b\d+\.\d+\.\d+\.\d{10}\b/g) ?? [],
    )
    return [...new Set(found)]
  }
  expect(versionsIn('server')).toHaveLength(1)
  expect(versionsIn('client/assets')).toEqual(versionsIn('server'))
})

test("a database killed under its server comes back, and the folder stays that server's", async () => {
  const { url } = await start()
  const killed = databasePid()
  process.kill(killed, 'SIGKILL')
  await expect.poll(databasePid).not.toBe(killed)
  await expect.poll(async () => (await fetch(`${url}/health`)).status).toBe(200)
  expect((await start()).output).toMatch(/^Another KELVO server .*\n$/)
})

test.each<[string, (folder: string) => void, RegExp]>([
  ['was copied while it was in use', () => {}, /was copied while its database was running[^]*^KELVO: /m],
  ['has lost the password of its database', (folder) => rmSync(join(folder, 'database.secret')), /^KELVO: /m],
  [
    'lacks the secret of the second factors',
    (folder) => rmSync(join(folder, 'accounts.secret')),
    /accounts\.secret is missing.*\n$/,
  ],
  [
    'links to a database that is gone',
    (folder) => {
      rmSync(join(folder, 'postgres'), { recursive: true })
      symlinkSync('/gone', join(folder, 'postgres'))
    },
    /postgres is a link to \/gone.*\n$/,
  ],
])('a data folder that %s opens, or one sentence says why not', async (_, change, expected) => {
  const folder = scratchFolder()
  execFileSync('cp', ['-r', `${dataDir}/.`, folder])
  change(folder)

  const { child, output } = await start({ DATA_DIR: folder })
  expect(output).toMatch(expected)
  expect(output).not.toContain('    at ')
  await stop(child)
  expect(existsSync(join(folder, 'postgres/cluster/postmaster.pid'))).toBe(false)
  removeDataFolder(folder)
})

test('after a restore, browsers that knew the later state show the restored one', async () => {
  const folder = scratchFolder()
  const settings = { DATA_DIR: folder, PORT: String(await freePort()), OWNER_PASSWORD: 'for-this-test' }
  const note = (id: string) => dataPath(personalNotesCollection, id)
  const openDevice = async (device: string) => {
    const db = await signIn(server.url, settings.OWNER_PASSWORD, device)
    const list = watchList<{ content: string }>(db, dataPath(personalNotesCollection), [where('user', '==', owner)])
    const shown = () => list.last?.fromCache === false && list.last.records.map(({ content }) => content).toSorted()
    return { db, shown }
  }

  let server = await start(settings)
  const office = await openDevice('office')
  const told = vi.fn()
  onRestore(office.db, told)
  const write = (id: string, content: string) => setDocument(office.db, note(id), { user: owner, content })
  await Promise.all(['one', 'two', 'three'].map((id) => write(id, `${id}, saved`)))
  const [{ id: uid }] = await readList(office.db, dataPath(usersCollection), [where('email', '==', owner)])
  const mail = { sender: { uid, email: owner }, to: 'ewa@example.com', template: plainMailTemplate('Oferta', 'Tekst') }
  const planned = { scenario: 'MARKETING', scheduledAt: new ServerTime(Date.parse('2099-01-01')) } as const
  await setDocument(office.db, [mailQueueCollection, 'planned'], newMailQueueItem({ ...mail, ...planned }))
  await stop(server.child)
  execFileSync('cp', ['-a', folder, `${folder}-backup`])

  server = await start(settings)
  await write('one', 'one, undone')
  await write('four', 'four, undone')
  await deleteDocument(office.db, note('two'))
  const later = ['four, undone', 'one, undone', 'three, saved']
  const home = await openDevice('home')
  for (const { shown } of [office, home]) await expect.poll(shown).toEqual(later)
  // Its copy is stored, and is then opened without having seen the server in between.
  setDatabaseAccount(home.db, null)
  await stop(server.child)
  rmSync(folder, { recursive: true })
  renameSync(`${folder}-backup`, folder)
  expect(runCommand('restored', folder)).toContain('will not go out: 1')

  server = await start(settings)
  await write('five', 'five, new')
  const restored = ['five, new', 'one, saved', 'three, saved', 'two, saved']
  const homeAgain = await openDevice('home')
  for (const { shown } of [office, homeAgain]) await expect.poll(shown).toEqual(restored)
  expect(told).toHaveBeenCalled()
  expect(await readDocument(office.db, [mailQueueCollection, 'planned'])).toMatchObject({ status: 'error' })

  for (const { db } of [office, homeAgain]) setDatabaseAccount(db, null)
  await stop(server.child)
  removeDataFolder(folder)
})

test('two servers share the database of DATABASE_URL: a change through one reaches a live query on the other', async () => {
  const database = await emptyDatabase()
  const settings = { DATABASE_URL: database.url, DATA_DIR: scratchFolder(), OWNER_PASSWORD: 'for-this-test' }
  expect((await start({ ...settings, DATA_DIR: dataDir })).output).toMatch(
    /^The database of DATABASE_URL is empty.*\n$/,
  )
  const servers = await Promise.all([start(settings), start(settings)])
  const [writer, watcher] = await Promise.all(servers.map(({ url }) => signIn(url, settings.OWNER_PASSWORD)))

  const notes = dataPath(personalNotesCollection)
  const watched = watchList(watcher, notes, [where('user', '==', owner)])
  await expect.poll(() => watched.last?.fromCache).toBe(false)
  await addDocument(writer, notes, { user: owner, content: 'Z drugiego serwera' })
  await expect.poll(() => watched.last?.records).toMatchObject([{ content: 'Z drugiego serwera' }])

  for (const db of [writer, watcher]) setDatabaseAccount(db, null)
  await Promise.all(servers.map(({ child }) => stop(child)))
  await database.drop()
})

test("a client's anniversary begins at midnight in Warsaw, wherever the machine stands", async () => {
  const database = await emptyDatabase()
  const settings = {
    DATABASE_URL: database.url,
    DATA_DIR: scratchFolder(),
    OWNER_PASSWORD: 'for-this-test',
    TZ: 'America/New_York',
  }
  const { child, url } = await start(settings)
  const db = await signIn(url, settings.OWNER_PASSWORD)

  const [{ id: agentUid }] = await readList(db, dataPath(usersCollection), [where('email', '==', owner)])
  const client = { name: 'Anna', agentUid, agentEmail: owner, activePolicy: { startDate: '2020-05-10' } }
  const id = await addDocument(db, [leadsCollection], client)
  const listed = await readDocument<{ staleAt: number }>(db, [leadIndexCollection, id])
  expect(formatTimeWarsaw(listed?.staleAt)).toBe('00:00')

  setDatabaseAccount(db, null)
  await stop(child)
  await database.drop()
})
