// The newest hint, for the prompter: a program beside the browser that stays invisible while the screen is shared.
import { prompterHintPath } from '@/core/database/paths'
import type { PrompterHintDoc, SavedHint, TrainerLeadContext } from '@/core/records/trainer'
import { translate } from '@/core/texts/text'
import { db, setDocument } from '@/platform/database'
import { otworzLinkSystemowy } from '@/platform/systemLinks'
import { setAiToast } from '@/ui/aiToast'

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

const startMs = 2000

/** No browser tells whether there is such a program. When there is, it or the browser's question takes the focus. */
export function openPrompterProgram(): void {
  otworzLinkSystemowy(prompterAddress)
  setTimeout(() => {
    if (document.hasFocus()) setAiToast({ type: 'info', message: translate('trenerAI.suflerMissing') })
  }, startMs)
}
