/*
 * Gives a person sole access to two collections beneath his own uid: finished conversations with
 * their tips, and the hints of a live one. Both spread `ownersOnly`, which decides by the uid in
 * the path, so the records need no field for their owner. `setWhole` applies one test to creating
 * and changing, and `fields` then limits what may be stored.
 */
import type { PrompterHintDoc, SavedHint, SesjaTrenera, TrainerMode } from '@/core/records/trainer'
import { longerTexts } from '@/core/limits/textLimits'
import { deletedWithClient, everythingUnderUid } from '../../lifecycle/lifecycle'
import { flag, listOf, longText, longTexts, number, oneOf, optional, record, texts, textUpTo } from '../fieldTypes'
import { type Rules, rulesFor, setWhole } from '../rulesFor'

/** Nobody else reads what was said: not the manager, not the super administrator, not the support. */
const ownersOnly = {
  lifecycle: {
    ...everythingUnderUid,
    inHand: 'namesNobody',
    client: deletedWithClient,
    handOver: 'stay',
    inBackup: false,
    inClientExport: false,
  },
  private: true,
  supportGets: 'nothing',
  // The second segment of `users/<uid>/...` is the owner. The answer is a plain boolean, so he
  // gets the whole collection or nothing.
  read: (me, [, uid]) => uid === me.uid,
  ...setWhole((me, _record, { path }) => path[1] === me.uid),
  // For `users/agent/trenerSessions/talk`, `path[1]` is `agent`.
  remove: (me, _record, { path }) => path[1] === me.uid,
} satisfies Partial<Rules<unknown>>

export const trainerSessions = rulesFor<SesjaTrenera>('users/*/trenerSessions', {
  ...ownersOnly,
  keys: ['createdAt', 'leadId'],
  fields: {
    ...texts('name', 'createdAt'),
    transcript: textUpTo(longerTexts.transcript),
    ...longTexts('summary'),
    mode: oneOf<TrainerMode>('record', 'live', 'meeting'),
    tips: listOf(record<SavedHint>({ ...texts('time'), ...longTexts('text') })),
    ...optional(texts('company', 'leadId')),
  },
})

export const prompterHints = rulesFor<PrompterHintDoc>('users/*/suflerLive', {
  ...ownersOnly,
  keys: ['leadId'],
  fields: {
    cleared: flag,
    updatedAt: number,
    ...optional({ text: longText, ...texts('time', 'leadName', 'leadPhone', 'leadId') }),
  },
})
