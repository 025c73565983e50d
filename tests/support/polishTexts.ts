// Once a process. Reading the files plainly is many times quicker than importing each as a module.
import { readdirSync, readFileSync } from 'node:fs'
import { addCatalogue } from '@/core/texts/text'

const folder = 'catalogues/pl'
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.json'))

addCatalogue(
  'pl',
  Object.fromEntries(files.map((file) => [`./${file}`, JSON.parse(readFileSync(`${folder}/${file}`, 'utf8'))])),
)
