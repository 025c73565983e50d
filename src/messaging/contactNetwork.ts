// The contact network: relations with people of other offices, which stand in both people's profiles.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { newId } from '@/core/database/ids'
import { dataPath, invitationsCollection, messagesCollection, userPath, usersCollection } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { ContactAccessLevel, ExternalContact, Invitation, SessionUser, UserProfile } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { nowIso } from '@/core/time/today'
import { arrayUnion, db, readList, runBatch, runTransaction, serverTime, where } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { messageFault } from './messageFault'

/** Whom a search by e-mail has found. */
export type FoundContact = Record<'uid' | 'email' | 'name' | 'role' | 'orgId', string>

interface Deps {
  user: SessionUser
}

type FailureKey = 'bladZapisu' | 'bladBazy' | 'bladPolaczenia'

/**
 * The console gets the raw error under its own label, while the user gets the translated sentence
 * for the key with the reason put in as "blad".
 */
function report(logAs: string, key: FailureKey, error: unknown): void {
  console.error(logAs, error)
  setAiToast({ type: 'error', message: translate(`sek.kontaIZaproszenia.${key}`, { blad: messageFault(error) }) })
}

const hasAddress = (email: string) => (contact: ExternalContact) => toLowerTrimmed(contact.email) === email

/** Invites somebody; he becomes a contact once he has accepted. False when the invitation was not sent. */
export async function handleAddContactToMyList(
  { user }: Deps,
  found: FoundContact,
  accessLevel: ContactAccessLevel,
): Promise<boolean> {
  const senderName = nazwaLubEmail(user)
  // One normalised form serves the invitation, the message and, where the found person has no
  // name, the name as well.
  const recipientEmail = toLowerTrimmed(found.email)
  const invitation: Invitation = {
    type: 'new_contact',
    senderUid: user.uid,
    senderEmail: user.email,
    senderName,
    recipientUid: found.uid,
    recipientEmail,
    recipientName: found.name || recipientEmail,
    accessLevel,
    status: 'pending',
    createdAt: nowIso(),
  }
  try {
    // One batch holds the invitation and the message that announces it, so the recipient is not
    // told of an invitation that was not stored, nor left with one he hears nothing of.
    await runBatch(db, (batch) => {
      batch.set(dataPath(invitationsCollection, newId()), invitation)
      batch.set(dataPath(messagesCollection, newId()), {
        text: `SYSTEM: 🤝 Użytkownik ${senderName} wysłał Ci zaproszenie do sieci kontaktów. Poziom: ${accessLevel.toUpperCase()}. Wejdź w zakładkę KONTAKTY, aby zaakceptować.`,
        senderEmail: user.email,
        senderName: 'System KELVO',
        recipientEmail,
        orgId: officeIdOf(user),
        timestamp: serverTime(),
        read: false,
      })
    })
  } catch (error) {
    report('Szczegóły błędu:', 'bladZapisu', error)
    // The error ends here after its toast, so a caller learns of the failure from the returned
    // value and needs no catch of its own.
    return false
  }
  const message = translate('sek.kontaIZaproszenia.zaproszenieWyslane', { name: found.name || recipientEmail })
  setAiToast({ type: 'success', message })
  return true
}

/** Both profiles and the invitation change together or not at all. */
export async function onAcceptInvitation({ user }: Deps, invitation: Stored<Invitation>): Promise<void> {
  try {
    // Both profiles are read inside the transaction, before the first write, so the new lists are
    // built from what is stored now and not from the session's copy. The callback's result says
    // whether both profiles exist.
    const areFound = await runTransaction(db, async (tx) => {
      const [own, sender] = [
        await tx.find<UserProfile>(userPath(user.uid)),
        await tx.find<UserProfile>(userPath(invitation.senderUid)),
      ]
      // With either profile gone nothing is written at all, and the invitation keeps its status.
      if (!own || !sender) return false
      const changes =
        invitation.type === 'level_change_request'
          ? withNewLevel(user, own, sender, invitation)
          : withNewContact(user, own, sender, invitation)
      // Null means that the sender is already among the user's contacts. Both lists then stay as
      // they are, but the invitation is still marked as accepted below.
      if (changes) {
        tx.update(userPath(user.uid), { externalContacts: changes.own })
        tx.update(userPath(invitation.senderUid), { externalContacts: changes.sender })
      }
      tx.update(dataPath(invitationsCollection, invitation.id), { status: 'accepted' })
      return true
    })
    // Shown after the transaction has settled, so that success is not announced for changes that
    // were not stored.
    if (areFound) setAiToast({ type: 'success', message: acceptedMessage(invitation) })
    else setAiToast({ type: 'error', message: translate('sek.kontaIZaproszenia.brakProfili') })
  } catch (error) {
    report('Błąd akceptacji:', 'bladBazy', error)
  }
}

function acceptedMessage({ type, requestedLevel, senderName }: Invitation): string {
  return type === 'level_change_request'
    ? translate('sek.kontaIZaproszenia.poziomZmieniony', { level: requestedLevel?.toUpperCase() })
    : translate('sek.kontaIZaproszenia.dodanoKontakt', { name: senderName })
}

/**
 * Gives both lists whole, with the level replaced in the entry that points at the other person. A
 * list of three with one match comes back with three entries, one of them changed. Nobody is
 * added: without a match the list keeps its contents, and a missing list becomes an empty one. A
 * request that names no level sets "chat".
 */
function withNewLevel(user: SessionUser, own: UserProfile, sender: UserProfile, invitation: Invitation) {
  const change = (list: ExternalContact[] | undefined, email: string) =>
    (list ?? []).map((contact) =>
      hasAddress(email)(contact) ? { ...contact, accessLevel: invitation.requestedLevel ?? 'chat' } : contact,
    )
  return {
    own: change(own.externalContacts, toLowerTrimmed(invitation.senderEmail)),
    sender: change(sender.externalContacts, user.email),
  }
}

function withNewContact(user: SessionUser, own: UserProfile, sender: UserProfile, invitation: Invitation) {
  const { senderUid, senderEmail, senderName, accessLevel = 'chat' } = invitation
  // Only the accepting user's list decides whether the relation exists. The sender's list may
  // still hold an entry from an earlier one, which is dealt with below.
  if (own.externalContacts?.some(hasAddress(toLowerTrimmed(senderEmail)))) return null
  // Both sides get an entry of the same shape and with the same level, so the access granted is
  // mutual.
  const entry = (uid: string, email: string, name: string): ExternalContact => {
    return { uid, email, name, accessLevel, addedAt: nowIso() }
  }
  const mine = entry(user.uid, user.email, nazwaLubEmail(user))
  // An earlier relation may have ended on one side only.
  const others = sender.externalContacts?.filter((contact) => contact.uid !== user.uid)
  // A leftover entry for this user has to be replaced, because arrayUnion compares whole elements
  // and would put the new entry beside the old one. If the sender holds [A, me], the filter leaves
  // [A], 1 is less than 2, and [A, mine] is written. If he holds only [A], or has no list, nothing
  // was dropped and arrayUnion adds the entry.
  return {
    own: arrayUnion(entry(senderUid, senderEmail, senderName)),
    sender: others && others.length < sender.externalContacts!.length ? [...others, mine] : arrayUnion(mine),
  }
}

/**
 * Only asks the question; the relation is ended by the callback, once the user has confirmed. A
 * blank address asks nothing. The address is normalised here because endRelation compares it as it
 * comes.
 */
export function onRemovePartner(deps: Deps & { requestConfirm: RequestConfirm }, partnerEmail: string): void {
  const email = toLowerTrimmed(partnerEmail)
  if (!email) return
  const question = translate('sek.kontaIZaproszenia.zakonczycWspolprace', { email })
  deps.requestConfirm(question, () => endRelation(deps, email), 'danger')
}

async function endRelation({ user }: Deps, email: string): Promise<void> {
  try {
    // The partner is looked up before the transaction, since this may take a query by e-mail;
    // inside it his profile is read afresh by uid.
    const partnerUid = await findPartner(user, email)
    const isFound = await runTransaction(db, async (tx) => {
      const own = await tx.read<UserProfile>(userPath(user.uid))
      // Without a uid, or with a profile that no longer exists, the partner is null. The user's
      // own entry is removed all the same, and the toast then says that the partner was not there.
      const partner = partnerUid ? await tx.find<UserProfile>(userPath(partnerUid)) : null
      const without = (list: ExternalContact[] | undefined, address: string) =>
        (list ?? []).filter((contact) => !hasAddress(address)(contact))
      tx.update(userPath(user.uid), { externalContacts: without(own.externalContacts, email) })
      // The partner's profile is written only if it really lists this user, so a relation that had
      // ended on his side costs no write.
      const holdsMe = partner?.externalContacts?.some(hasAddress(user.email))
      if (partner && holdsMe) {
        tx.update(userPath(partner.id), { externalContacts: without(partner.externalContacts, user.email) })
      }
      return partner !== null
    })
    const key = isFound ? 'sek.kontaIZaproszenia.wspolpracaZakonczona' : 'sek.kontaIZaproszenia.partneraNieMa'
    setAiToast({ type: isFound ? 'success' : 'info', message: translate(key) })
  } catch (error) {
    report('Błąd podczas usuwania partnera:', 'bladPolaczenia', error)
  }
}

/** By the entry, since a profile keeps its address as it was typed. */
async function findPartner(user: SessionUser, email: string): Promise<string | undefined> {
  const entry = user.externalContacts?.find(hasAddress(email))
  // A uid in the user's own entry settles it without a query. An entry without one, or no entry,
  // leads to the search by address, which gives undefined when no profile matches.
  if (entry?.uid) return entry.uid
  const [profile] = await readList<UserProfile>(db, dataPath(usersCollection), [where('email', '==', email)])
  return profile?.id
}
