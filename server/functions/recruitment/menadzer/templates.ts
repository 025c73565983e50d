/*
 * Answers with the message templates of the caller's office, after saving those he sends if the
 * action asks for it. A save that goes through falls into the same read as a plain request, so its
 * answer shows what is stored by then. When the merge reports `zastapi`, nothing is written and
 * only that report goes back.
 */
import { z } from 'zod'
import { onlyFields } from '@/core/database/storedValues'
import type { Replaced } from '@/core/merging/mergeForm'
import type { SzablonyRekrutacji } from '@/core/records/recruitment'
import { officeOfCaller } from '../../../recruitment/officeOfCaller'
import { type OwnTemplates, templateKinds, templatesOf, templatesPath } from '../../../recruitment/templates'
import { say } from '../../../say'
import type { Call } from '../../frame/serverFunction'
import { mergeTyped, openedWith } from '../../frame/sharedForm'

const template = z.object({
  auto: z.boolean().default(false),
  temat: z.string().transform((subject) => subject.trim().slice(0, 150)),
  tresc: z.string().transform((text) => text.trim().slice(0, 3000)),
})

const templates = z.record(z.string(), template)

export const templateActions = [
  z.object({ akcja: z.literal('szablony') }),
  z.object({ akcja: z.literal('szablony_zapisz'), szablony: templates, ...openedWith(templates) }),
] as const

type Action = z.output<(typeof templateActions)[number]>

export async function manageTemplates(
  { documents, caller }: Call<'signed-in'>,
  action: Action,
): Promise<{ szablony: SzablonyRekrutacji } | { zastapi: Replaced[] }> {
  const orgId = officeOfCaller(caller)
  if (action.akcja === 'szablony_zapisz') {
    // The schema takes any string as a key, so kinds missing from `templateKinds` are dropped
    // here. `hasOwn` also turns away inherited names such as `toString`.
    const known = Object.entries(action.szablony).filter(([kind]) => Object.hasOwn(templateKinds, kind))
    const typed: OwnTemplates = Object.fromEntries(known)
    const replaced = await documents.transaction(async (tx) => {
      const stored: OwnTemplates = templates.parse(await templatesOf(tx, orgId))
      const { merged, zastapi } = mergeTyped(typed, action, stored)
      // Only the kinds that were sent are written, and `merge` leaves the others alone: saving
      // `rozmowa` does not touch `odmowa`.
      if (!zastapi) tx.set(templatesPath(orgId), { szablony: onlyFields(merged, Object.keys(typed)) }, { merge: true })
      return zastapi
    })
    if (replaced) return { zastapi: replaced }
  }
  const szablony = await templatesOf(documents, orgId)
  for (const [kind, { nazwa }] of Object.entries(templateKinds)) szablony[kind].nazwa = say(nazwa)
  return { szablony }
}
