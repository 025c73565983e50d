/*
 * Keeps an office's logo and the switch that shows it in the menu. The image lies in two
 * documents, one for recruitment and one for the menu, and both are written or deleted in one
 * batch so that they cannot drift apart.
 */
import { z } from 'zod'
import { officeLogosCollection, recruitmentLogosCollection } from '@/core/database/paths'
import { typeOfBytes } from '../../../files/typeOfBytes'
import { officeOfCaller } from '../../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../../recruitment/refusal'
import type { Call } from '../../frame/serverFunction'

/** The screen sends less; everybody's menu loads it. */
const mostBytes = 512 * 1024

export const logoActions = [
  z.object({ akcja: z.literal('logo'), dane: z.string().optional(), usun: z.boolean().optional() }),
  z.object({ akcja: z.literal('logoWMenu'), wlaczone: z.boolean() }),
] as const

export async function manageLogo(
  { documents, caller }: Call<'signed-in'>,
  action: z.output<(typeof logoActions)[number]>,
): Promise<void> {
  // The office comes from the caller and not from the body, so nobody can name another one.
  const orgId = officeOfCaller(caller)
  const logoPath = [recruitmentLogosCollection, orgId]
  const menuPath = [officeLogosCollection, orgId]

  if (action.akcja === 'logoWMenu') {
    await documents.transaction(async (tx) => {
      // Read in the same transaction as the write, so the menu cannot be switched on for a logo
      // removed in between.
      const logo = (await tx.find<{ logo?: string }>(logoPath))?.logo
      if (action.wlaczone && !logo) throw recruitmentRefusal('brak_logo')
      tx.set(menuPath, { logo: logo ?? '', wMenu: action.wlaczone }, { merge: true })
    })
  } else if (action.usun) {
    await documents.batch((batch) => {
      batch.delete(logoPath)
      batch.delete(menuPath)
    })
  } else {
    const bytes = Buffer.from(action.dane ?? '', 'base64')
    const type = typeOfBytes(bytes)
    // The type is judged by the decoded bytes, whatever the sender claims. Exactly 524288 bytes
    // still pass.
    if ((type !== 'image/png' && type !== 'image/jpeg') || bytes.length > mostBytes)
      throw recruitmentRefusal('logo_typ')
    const logo = `data:${type};base64,${bytes.toString('base64')}`
    await documents.batch((batch) => {
      batch.set(logoPath, { logo })
      // Merging keeps `wMenu`, so a new image does not change whether the menu shows it.
      batch.set(menuPath, { logo }, { merge: true })
    })
  }
}
