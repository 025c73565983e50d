/*
 * Ties each task to the person whose e-mail stands in `assignedTo`. `ownedBy` is spread first,
 * because the lifecycle and keys below replace its own, while its rights and its index remain.
 */
import { voiceTasksCollection } from '@/core/database/paths'
import { deletedWithClient, personal } from '../../lifecycle/lifecycle'
import { field } from '../conditions'
import { ownedBy, readByOwnerOnly, rulesFor } from '../rulesFor'

export const voiceTasks = rulesFor(`D/${voiceTasksCollection}`, {
  ...ownedBy('assignedTo', 'email'),
  lifecycle: {
    ...personal(({ email }) => field('assignedTo').is(email)),
    accountByOthers: 'account',
    inHand: 'stays',
    client: deletedWithClient,
    handOver: { agent: { email: 'assignedTo' }, open: field('status').is('todo') },
  },
  keys: ['assignedTo', 'status', 'dueDate', 'dueTime', 'leadId'],
  fields: readByOwnerOnly,
})
