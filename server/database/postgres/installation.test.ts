import { chownSync, mkdirSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { secretInDataDir } from '../../secrets'
import { scratchFolder } from '../../testing/scratchFolder'
import { prepareInstallation } from './installation'

const [service, other] = [60_001, 60_002]

test.runIf(process.getuid?.() === 0).for([
  ['its own user', { cluster: service, folder: other }],
  ['the user of the data folder, when root has put it back', { cluster: 0, folder: service }],
] as const)('given as root, a command leaves the database to %s', async ([, owners]) => {
  const dataDir = scratchFolder()
  const cluster = join(dataDir, 'postgres/cluster')
  mkdirSync(cluster, { recursive: true })
  chownSync(cluster, owners.cluster, owners.cluster)
  chownSync(dataDir, owners.folder, owners.folder)

  expect((await prepareInstallation(dataDir)).user).toMatchObject({ uid: service, gid: service })
  expect(statSync(cluster).uid).toBe(service)
})

test.runIf(process.getuid?.() === 0)(
  "given as root, a command leaves nobody a file of root's to which a link leads",
  () => {
    const [dataDir, rootsFile] = [scratchFolder(), join(scratchFolder(), 'file')]
    writeFileSync(rootsFile, 'x')
    chownSync(dataDir, service, service)
    symlinkSync(rootsFile, join(dataDir, 'database.secret'))
    secretInDataDir(dataDir, 'database')
    expect(statSync(rootsFile).uid).toBe(0)
  },
)
