/*
 * Saves an edited offer to the office's record, or to the user's own when he has no real office.
 * `saveForm` gets both versions of the draft and the way to read the stored one.
 */
import type { FormDraft } from '@/core/merging/mergeForm'
import { organizationPath, userPath } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { OfertaKlienta } from '@/core/records/organization'
import { db } from '@/platform/database'
import { saveForm } from '@/ui/saveForm'
import { offerToEdit } from './officeOffer'

/** An office offers as one; somebody without an office offers by himself. */
export function saveOffer(
  user: { uid: string; orgId: string },
  { opened, edited }: FormDraft<OfertaKlienta>,
): Promise<boolean> {
  const path = isRealOfficeId(user.orgId) ? organizationPath(user.orgId) : userPath(user.uid)
  const draft = { opened: { ofertaKlienta: opened }, edited: { ofertaKlienta: edited } }
  return saveForm<{ ofertaKlienta: OfertaKlienta }, { ofertaKlienta?: OfertaKlienta }>(db, path, draft, {
    // The stored offer is shaped by `offerToEdit` just as the opened one was, so a missing list
    // and an empty one look the same.
    read: (owner) => ({ ofertaKlienta: offerToEdit(owner?.ofertaKlienta) }),
    write: (changes) => changes,
  })
}
