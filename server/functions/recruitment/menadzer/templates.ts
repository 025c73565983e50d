import { z } from 'zod'
import type { SzablonyRekrutacji } from '@/core/records/recruitment'
import { officeOfCaller } from '../../../recruitment/officeOfCaller'
import { type OwnTemplates, templateKinds, templatesOf, templatesPath } from '../../../recruitment/templates'
import { say } from '../../../say'
import type { Call } from '../../frame/serverFunction'

const template = z.object({
  auto: z.boolean().default(false),
  temat: z.string().transform((subject) => subject.trim().slice(0, 150)),
  tresc: z.string().transform((text) => text.trim().slice(0, 3000)),
})

export const templateActions = [
  z.object({ akcja: z.literal('szablony') }),
  z.object({ akcja: z.literal('szablony_zapisz'), szablony: z.record(z.string(), template) }),
] as const

type Action = z.output<(typeof templateActions)[number]>

export async function manageTemplates(
  { documents, caller }: Call<'signed-in'>,
  action: Action,
): Promise<{ szablony: SzablonyRekrutacji }> {
  const orgId = officeOfCaller(caller)
  if (action.akcja === 'szablony_zapisz') {
    const known = Object.entries(action.szablony).filter(([kind]) => Object.hasOwn(templateKinds, kind))
    const szablony: OwnTemplates = Object.fromEntries(known)
    await documents.set(templatesPath(orgId), { szablony }, { merge: true })
  }
  const szablony = await templatesOf(documents, orgId)
  for (const [kind, { nazwa }] of Object.entries(templateKinds)) szablony[kind].nazwa = say(nazwa)
  return { szablony }
}
