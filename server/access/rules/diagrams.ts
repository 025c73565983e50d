import type { Path } from '@/core/database/documents'
import type { DiagramSave, DrawioSave, DrawnOver } from '@/core/records/diagrams'
import { longerTexts } from '@/core/limits/textLimits'
import { everythingUnderUid } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { number, optional, record, text, textUpTo } from '../fieldTypes'
import { type Attempt, rulesFor, setWhole } from '../rulesFor'

const isOwn = (me: Actor, path: Path) => path[1] === me.uid

/** For a collection that lies under its owner's uid, as `users/<uid>/notes` does. */
const underOwner = {
  lifecycle: { ...everythingUnderUid, inHand: 'namesNobody', inBackup: false },
  private: true,
  read: (me: Actor, collection: Path) => isOwn(me, collection),
  ...setWhole((me: Actor, _record: unknown, write: Attempt) => isOwn(me, write.path)),
  remove: (me: Actor, _record: unknown, write: Attempt) => isOwn(me, write.path),
} as const

const drawnOver = record<DrawnOver>({ version: number, keepAs: text })

export const diagramSaves = rulesFor<DiagramSave>('users/*/diagramSaves', {
  ...underOwner,
  keys: ['createdAt'],
  fields: {
    name: text,
    elements: textUpTo(longerTexts.board),
    createdAt: number,
    elementCount: number,
    ...optional({ over: drawnOver }),
  },
})

export const drawioSaves = rulesFor<DrawioSave>('users/*/drawioSaves', {
  ...underOwner,
  keys: ['updatedAt'],
  fields: {
    name: text,
    xml: textUpTo(longerTexts.scheme),
    updatedAt: number,
    ...optional({ createdAt: number, over: drawnOver }),
  },
})
