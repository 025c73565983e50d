// Whoever receives a chat file gets its address with the message, and so needs no right to ask for it.
import { fileLimits } from '@/core/limits/fileRules'
import { type FileFolder, isOneOfCaller } from '../fileFolder'

/** `chat_files/<uid>/<file>` */
export const chatFiles: FileFolder = {
  name: 'chat_files',
  depth: 2,
  limit: fileLimits.chatFile,
  mayWrite: ({ caller, segments: [uid] }) => isOneOfCaller(caller, uid),
}

export const voiceMessages: FileFolder = {
  name: 'chat_voice_messages',
  depth: 1,
  limit: fileLimits.voiceMessage,
  mayWrite: ({ caller, segments: [name] }) => isOneOfCaller(caller, /^voice_\d+_(.+)\.webm$/.exec(name)?.[1]),
}

export const avatars: FileFolder = {
  name: 'avatars',
  depth: 1,
  limit: fileLimits.avatar,
  mayWrite: ({ caller, segments: [name] }) => isOneOfCaller(caller, /^(.+)_\d+$/.exec(name)?.[1]),
  mayRead: () => true,
}

/** `mail_assets_agents/<uid>/<file>`: pictures in mails, public under `/i/`. */
export const mailPictures: FileFolder = {
  name: 'mail_assets_agents',
  depth: 2,
  limit: fileLimits.mailPicture,
  mayWrite: ({ caller, segments: [uid] }) => isOneOfCaller(caller, uid),
}
