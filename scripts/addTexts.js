// Adds or replaces texts in a catalogue:  echo '{"sek.TaskQueue.zadania": "Zadania"}' | npm run -s texts [language]
import { existsSync, mkdirSync, readFileSync, renameSync, rmdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

const language = process.argv[2] ?? 'pl'
const texts = JSON.parse(readFileSync(0, 'utf8'))
const lock = 'node_modules/.texts-lock'

function fileAndKey(fullKey) {
  const segments = fullKey.split('.')
  const depth = segments[0] === 'sek' ? 2 : 1
  if (segments.length <= depth || !segments.every((segment) => /^[\w-]+$/.test(segment))) {
    throw new Error(`"${fullKey}" is no text key.`)
  }
  return [`catalogues/${language}/${segments.slice(0, depth).join('/')}.json`, segments.slice(depth).join('.')]
}

function addText(fullKey, text) {
  const [file, key] = fileAndKey(fullKey)
  const stored = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  if (stored[key] === text) return
  if (key in stored) console.log(`${fullKey}: replaced "${stored[key]}"`)
  const sorted = Object.entries({ ...stored, [key]: text }).sort(([a], [b]) => (a < b ? -1 : 1))
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(`${file}.new`, `${JSON.stringify(Object.fromEntries(sorted), null, 2)}\n`)
  renameSync(`${file}.new`, file)
}

/** Several people may add texts in one working folder at the same moment. */
async function takeLock() {
  for (let attempt = 0; attempt < 200; attempt++) {
    try {
      return mkdirSync(lock)
    } catch {
      await sleep(50)
    }
  }
  throw new Error(`Somebody else is still adding texts; if not, remove ${lock}.`)
}

await takeLock()
try {
  for (const [fullKey, text] of Object.entries(texts)) addText(fullKey, text)
} finally {
  rmdirSync(lock)
}
