// The newest hint, for the prompter: a program beside the browser that stays invisible while the screen is shared.
import { prompterHintPath } from '@/core/paths'
import type { PrompterHintDoc, SavedHint, TrainerLeadContext } from '@/core/records/trainer'
import { db, setDocument } from '@/platform/database'

const prompterAddress = 'durivuzavor://open'

async function write(uid: string, hint: PrompterHintDoc, logAs: string): Promise<void> {
  try {
    if (uid) await setDocument(db, prompterHintPath(uid), hint)
  } catch (error) {
    console.error(logAs, error)
  }
}

export function writePrompterHint(uid: string, { text, time }: SavedHint, lead: TrainerLeadContext | null) {
  const about = { leadName: lead?.name ?? '', leadPhone: lead?.phone ?? '', leadId: lead?.id ?? null }
  const hint = { text, time, ...about, cleared: false, updatedAt: Date.now() }
  return write(uid, hint, 'Błąd zapisu podpowiedzi do suflera:')
}

export function clearPrompterHint(uid: string): Promise<void> {
  return write(uid, { cleared: true, updatedAt: Date.now() }, 'Błąd czyszczenia suflera:')
}

export function openPrompterProgram(): void {
  location.href = prompterAddress
}
