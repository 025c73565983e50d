// Adds, replaces, lists and checks texts; docs/texts.md tells how.
import { mkdirSync, readdirSync, readFileSync, rmdirSync } from 'node:fs'
import { setTimeout as sleep } from 'node:timers/promises'
import { addTexts, readCatalogue, readObject, writeSorted } from './catalogueFiles.js'
import { markOf, textFaults } from './textFaults.js'

const lock = 'node_modules/.texts-lock'
/** The Polish wording that the translations render, as a mark for each key. */
const translatedFrom = 'catalogues/translatedFrom.json'
const languages = readdirSync('catalogues', { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map(({ name }) => name)
const others = languages.filter((language) => language !== 'pl')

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

async function add(language = 'pl') {
  const given = JSON.parse(readFileSync(0, 'utf8'))
  await takeLock()
  try {
    const byLanguage = {}
    for (const [key, text] of Object.entries(given)) {
      const wordings = typeof text === 'string' ? { [language]: text } : text
      for (const [name, wording] of Object.entries(wordings)) (byLanguage[name] ??= {})[key] = wording
    }
    for (const [name, texts] of Object.entries(byLanguage)) addTexts(name, texts)
    settle(Object.keys(given).filter((key) => others.every((name) => key in (byLanguage[name] ?? {}))))
  } finally {
    rmdirSync(lock)
  }
}

/** The translations of these keys render the Polish text as it stands now. */
function settle(keys) {
  if (keys.length === 0) return
  const polish = readCatalogue('pl')
  const marks = Object.fromEntries(keys.map((key) => [key, markOf(polish[key])]))
  const stored = Object.entries({ ...readObject(translatedFrom), ...marks }).filter(([key]) => key in polish)
  writeSorted(translatedFrom, Object.fromEntries(stored))
}

/** What is new in Polish, or worded differently since it was translated. */
function due(language) {
  const [polish, marks] = [readCatalogue('pl'), readObject(translatedFrom)]
  const texts = readCatalogue(language ?? 'en')
  const keys = Object.keys(polish).filter(
    (key) => !(key in texts) || (key in marks && marks[key] !== markOf(polish[key])),
  )
  console.log(JSON.stringify(Object.fromEntries(keys.map((key) => [key, polish[key]])), null, 2))
}

function check(names) {
  const polish = readCatalogue('pl')
  const faults = names.flatMap((language) => textFaults(language, polish, readCatalogue(language)))
  if (faults.length > 0) console.log(faults.join('\n'))
  process.exitCode = faults.length > 0 ? 1 : 0
}

const [command, ...names] = process.argv.slice(2)
if (command === 'due') due(names[0])
else if (command === 'check') check(names.length > 0 ? names : others)
else if (command === 'settle') settle(names.length > 0 ? names : Object.keys(readCatalogue('pl')))
else await add(command)
