import { z } from 'zod'
import { documentIdIn, type Path } from '@/core/database/documents'
import { reviveTimes } from '@/core/database/query'
import { addAuditEntry } from '../../addAuditEntry'
import { serverFunction } from '../frame/serverFunction'
import { backupSections, pathIn } from './backup/sections'

/** Brings back what is missing of a part of a backup. Whatever is stored stays as it is. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  maxMegabytes: 20,
  body: z.object({
    exportVersion: z.number().int().min(1).max(3),
    sekcja: z.enum([...backupSections.keys()]),
    rekordy: z.array(z.looseObject({ id: z.string().min(1).max(5000) })).max(400),
    /** Only counts those that are stored. Their ids are enough. */
    tylkoPolicz: z.boolean().default(false),
    /** The last part of the whole backup, which the log then notes. */
    ostatnia: z.boolean().default(false),
  }),
  async handle({ body: { sekcja, rekordy, tylkoPolicz, ostatnia }, caller, documents, store }) {
    const rules = backupSections.get(sekcja)!
    if (tylkoPolicz) {
      const paths = rekordy.map(({ id }) => pathIn(rules, id))
      const above = (path: Path) => path.slice(0, -1).join('/')
      const counts = [...new Set(paths.map(above))].map((collection) => {
        const ids = paths.filter((path) => above(path) === collection).map((path) => path.at(-1)!)
        return documents.count(collection.split('/'), [documentIdIn(ids)])
      })
      return { jest: (await Promise.all(counts)).reduce((sum, count) => sum + count, 0) }
    }
    await store.restore(rekordy.map(({ id, ...record }) => [pathIn(rules, id), reviveTimes(record) as object]))
    if (ostatnia) {
      const details = 'Przywrócono brakujące dane z pliku kopii zapasowej.'
      await addAuditEntry(documents, caller, { type: 'critical', action: 'BACKUP_RESTORED', details })
    }
  },
})
