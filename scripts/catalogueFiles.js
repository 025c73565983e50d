// The texts of one language: a file for each namespace, and below `sek` for each screen.
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** One text by its full key, such as `sek.TaskQueue.zostalo`. @returns {Record<string, string>} */
export function readCatalogue(language) {
  const folder = `catalogues/${language}`
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.json'))
  const texts = {}
  for (const file of files.sort()) {
    const prefix = file.slice(0, -'.json'.length).replaceAll(/[/\\]/g, '.')
    const stored = JSON.parse(readFileSync(`${folder}/${file}`, 'utf8'))
    for (const [key, text] of Object.entries(stored)) texts[`${prefix}.${key}`] = text
  }
  return texts
}

function fileAndKey(language, fullKey) {
  const segments = fullKey.split('.')
  const depth = segments[0] === 'sek' ? 2 : 1
  if (segments.length <= depth || !segments.every((segment) => /^[\p{L}\d_-]+$/u.test(segment))) {
    throw new Error(`"${fullKey}" is no text key.`)
  }
  return [`catalogues/${language}/${segments.slice(0, depth).join('/')}.json`, segments.slice(depth).join('.')]
}

/** Writes objects with their keys in order, so that two people's changes seldom meet. */
export function writeSorted(file, object) {
  const sorted = Object.entries(object).sort(([a], [b]) => (a < b ? -1 : 1))
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(`${file}.new`, `${JSON.stringify(Object.fromEntries(sorted), null, 2)}\n`)
  renameSync(`${file}.new`, file)
}

export const readObject = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {})

export function addTexts(language, texts) {
  const files = new Map()
  for (const [fullKey, text] of Object.entries(texts)) {
    if (typeof text !== 'string') throw new Error(`"${fullKey}" has no text.`)
    const [file, key] = fileAndKey(language, fullKey)
    if (!files.has(file)) files.set(file, readObject(file))
    const stored = files.get(file)
    if (key in stored && stored[key] !== text) console.log(`${fullKey}: replaced "${stored[key]}"`)
    stored[key] = text
  }
  for (const [file, stored] of files) writeSorted(file, stored)
}
