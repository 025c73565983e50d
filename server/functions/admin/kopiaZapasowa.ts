import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { backupSections, readPage } from './backup/sections'

/** The names of the backup's sections, or the next records of one. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: z.object({
    sekcja: z.string().optional(),
    po: z.string().max(5000).default(''),
  }),
  async handle({ body: { sekcja, po }, asCaller, documents, store }) {
    const rules = backupSections.get(sekcja ?? '')
    if (!rules) return { sekcje: [...backupSections.keys()] }
    // What is kept from the owner is left out of the copies that he gets. Some collections no person reads.
    return { rekordy: await readPage(store, rules.private ? documents : asCaller, rules, po) }
  },
})
