// A drawing that was made over an older version, perhaps on a device without a connection, is kept beside the newer one.
import type { DiagramSave, DrawioSave, DrawnOver } from '@/core/records/diagrams'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

interface Drawing {
  name: string
  over?: DrawnOver
}

function keepsBoth<T extends Drawing>(collection: string, versionOf: (drawing: T) => number): Follower<T> {
  return {
    collection,
    copyFormat: null,
    follow({ path, before, after }, tx) {
      if (!after?.over) return
      const { over, ...drawing } = after
      if (!before || versionOf(before) === over.version) return tx.set(path, drawing)
      tx.set(path, before)
      tx.set([...path.slice(0, -1), String(over.keepAs)], { ...drawing, name: `${drawing.name} (2)` })
    },
  }
}

export default job({
  followers: [
    keepsBoth<DrawioSave>('users/*/drawioSaves', ({ updatedAt }) => updatedAt),
    keepsBoth<DiagramSave>('users/*/diagramSaves', ({ createdAt }) => createdAt),
  ],
})
