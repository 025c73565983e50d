import { organizationPath, userPath } from '@/core/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { OfertaKlienta } from '@/core/records/organization'
import { db, updateDocument } from '@/platform/database'

/** An office offers as one; somebody without an office offers by himself. */
export function saveOffer(user: { uid: string; orgId: string }, ofertaKlienta: OfertaKlienta): Promise<void> {
  const path = isRealOfficeId(user.orgId) ? organizationPath(user.orgId) : userPath(user.uid)
  return updateDocument(db, path, { ofertaKlienta })
}
