// What is being written: text, the message it answers, a file, a voice note. All of it outlives the closed window.
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { fileLimits } from '@/core/fileRules'
import { storagePath } from '@/core/paths'
import { type ChatAttachment, type ChatMessage, companyChannelId, type ReplyReference } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import { translate } from '@/core/text'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/userError'
import { db } from '@/platform/database'
import { uploadFile } from '@/platform/files'
import { wyslijOgloszenie } from '@/platform/orgChat'
import { setAiToast } from '@/ui/aiToast'
import { useBusy } from '@/ui/useBusy'
import { sendChatMessage } from '../sendChatMessage'
import { typingSignal } from './typingSignal'
import { useVoiceNote } from './useVoiceNote'

const fileKeptDays = 30

type Message = Stored<ChatMessage>

export interface ChosenFile {
  file: File
  /** Of a picture. */
  preview: string
}

function referenceTo({ id, text, senderName, senderEmail }: Message): ReplyReference {
  return { id, text: text || translate('sek.Messenger.zalacznik'), senderName: senderName || senderEmail }
}

function fail(logAs: string, message: string, error: unknown): void {
  console.error(logAs, error)
  setAiToast({ type: 'error', message })
}

export type ComposerState = ReturnType<typeof useComposer>

export function useComposer(user: SessionUser, conversation: string) {
  // Each belongs to its conversation, so that nothing written to one person is sent to another.
  const [draft, setDraft] = useState({ conversation: '', text: '' })
  const [reply, setReply] = useState<{ conversation: string; message: Message } | null>(null)
  const [chosen, setChosen] = useState<ChosenFile | null>(null)
  const [isSending, run] = useBusy()
  const [typing] = useState(() => typingSignal(db, user.email))
  const voice = useVoiceNote()

  const text = draft.conversation === conversation ? draft.text : ''
  const replyTo = reply?.conversation === conversation ? reply.message : null
  const reference = replyTo && referenceTo(replyTo)

  function clearFile() {
    if (chosen?.preview) URL.revokeObjectURL(chosen.preview)
    setChosen(null)
  }

  /** What was typed on while the message was on its way stays. */
  function clearSent() {
    setDraft((now) => (now.conversation === conversation && now.text === text ? { ...now, text: '' } : now))
    setReply(null)
    typing.stop()
  }

  async function uploaded(path: string[], file: Blob, details: Partial<ChatAttachment>): Promise<ChatAttachment> {
    const { url, type, size } = await uploadFile(storagePath(...path), file)
    // By its bytes: phones record MP4, and a name says little.
    return { url, name: '', type: type.startsWith('image/') ? 'image' : type, size, replyTo: reference, ...details }
  }

  async function send() {
    let attachment: ChatAttachment | undefined
    if (chosen) {
      const { file } = chosen
      attachment = await uploaded(['chat_files', user.uid, `${Date.now()}_${file.name}`], file, {
        name: file.name,
        expiresAt: nowIso(Date.now() + fileKeptDays * msPerDay),
      })
    }
    const isSent = await sendChatMessage(user, {
      conversation,
      text,
      attachment,
      replyTo: attachment ? undefined : (reference ?? undefined),
    })
    if (!isSent) return
    clearSent()
    clearFile()
  }

  async function announce() {
    await wyslijOgloszenie(text.trim())
    clearSent()
  }

  async function sendNote() {
    if (!voice.note) return
    const path = ['chat_voice_messages', `voice_${Date.now()}_${user.uid}.webm`]
    const attachment = await uploaded(path, voice.note.audio, { name: 'Wiadomość głosowa', isVoiceMessage: true })
    if (!(await sendChatMessage(user, { conversation, text, attachment }))) return
    clearSent()
    voice.discard()
  }

  return {
    text,
    setText(next: string) {
      setDraft({ conversation, text: next })
      if (!user.isGhost) typing.typed(conversation)
    },
    /** Announcements tell nobody that they are being written. */
    setAnnouncement: (change: string | ((old: string) => string)) =>
      setDraft((now) => {
        const old = now.conversation === conversation ? now.text : ''
        return { conversation, text: typeof change === 'function' ? change(old) : change }
      }),
    replyTo,
    answer: (message: Message, inConversation: string) => setReply({ conversation: inConversation, message }),
    clearReply: () => setReply(null),
    chosen,
    choose(file: File) {
      if (file.size > fileLimits.chatFile.maxBytes) {
        setAiToast({ type: 'warning', message: translate('sek.Messenger.maksymalnyRozmiarPlikuTo10Mb') })
        return
      }
      clearFile()
      setChosen({ file, preview: file.type.startsWith('image/') ? URL.createObjectURL(file) : '' })
    },
    clearFile,
    voice,
    isSending,
    submit() {
      if (isSending) return
      if (conversation === companyChannelId) {
        if (!text.trim()) return
        void run(() =>
          announce().catch((error: unknown) =>
            fail(
              'Błąd ogłoszenia firmowego:',
              translate('czatOrganizacji.bladOgloszenia', { blad: errorMessage(error) }),
              error,
            ),
          ),
        )
      } else if (text.trim() || chosen) {
        void run(() =>
          send().catch((error: unknown) =>
            fail('Błąd wysyłki:', translate('sek.Messenger.bladWysylaniaPliku', { blad: errorMessage(error) }), error),
          ),
        )
      }
    },
    sendVoiceNote: () =>
      run(() =>
        sendNote().catch((error: unknown) =>
          fail('Błąd wysyłki:', translate('sek.Messenger.bladWysylaniaWiadomosciGlosowej'), error),
        ),
      ),
  }
}
