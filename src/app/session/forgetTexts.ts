import { forgetDraft } from '@/calendar/notes/storedDraft'
import { forgetForms } from '@/platform/keptForms'
import { forgetKeptNotes } from '@/leads/keptNotes'
import { forgetFiles } from '@/platform/keptFiles'
import { forgetTalks } from '@/trainer/desk/keptTalks'

/** Deletes what was begun in this person's name and only this device knows. */
export async function forgetTexts({ uid, email }: { uid: string; email: string }): Promise<void> {
  forgetTalks(uid)
  forgetDraft(email)
  forgetForms(uid)
  await Promise.all([forgetKeptNotes(uid), forgetFiles(uid)])
}
