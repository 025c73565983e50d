import { useEffect, useRef } from 'react'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { ChatMessage } from '@/core/records/messages'
import { translate } from '@/core/texts/text'
import { readMessengerSettings } from '@/messaging/chat/useDeviceChat'
import { postToHost } from '@/platform/hostChannel'
import { notify } from '../reminders/browserNotifications'

const longestPreview = 40

function previewOf({ text }: ChatMessage, me: string): string {
  if (!text || !readMessengerSettings(me).showDesktopPreview) return translate('sek.App.nowaWiadomosc')
  return text.length > longestPreview ? `${text.slice(0, longestPreview)}...` : text
}

/** Announces a private message that has just come; never those that were there at the start. */
export function useMessageNotices(
  messages: readonly Stored<ChatMessage>[],
  isSettled: boolean,
  me: string,
  onOpen: (sender: string) => void,
): void {
  const known = useRef<number | null>(null)

  useEffect(() => {
    if (!isSettled) return
    const before = known.current
    known.current = messages.length
    const newest = messages.at(-1)
    if (before === null || messages.length <= before || !newest || newest.read) return
    const sender = toLowerTrimmed(newest.senderEmail)
    if (sender === me || toLowerTrimmed(newest.recipientEmail) !== me) return
    if (readMessengerSettings(me).isMuted) return

    const title = translate('sek.App.powiadomienieWiadomosc', { kto: newest.senderName || 'KELVO' })
    const body = previewOf(newest, me)
    postToHost({ type: 'NOTIFICATION', title, body })
    notify({ title, body, tag: newest.id }, () => onOpen(sender))
  }, [messages, isSettled, me, onOpen])
}
