import { withoutMarks } from '../texts/foldText'
import { minutaMs } from '../time/days'

export interface FileLimit {
  maxBytes: number
  /** Media types, where `image/*` stands for a whole family. Without the list any type is taken. */
  types?: readonly string[]
}

const MiB = 1024 * 1024

/** 20 MB over a slow mobile line. The server hears nobody out for longer. */
export const longestUploadMs = 5 * minutaMs

const pdf = 'application/pdf'
const docx = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'
const scans = [pdf, 'image/jpeg', 'image/png']

/** The client tests these before it sends a file, the server when the file arrives. */
export const fileLimits = {
  leadDocument: { maxBytes: 5 * MiB },
  /** What the secretariat files, also on a lead; so it is the server's limit for all of `documents/`. */
  officeDocument: { maxBytes: 20 * MiB },
  policyFile: { maxBytes: 20 * MiB, types: [...scans, 'image/webp', 'application/msword', docx] },
  claimFile: { maxBytes: 20 * MiB, types: [pdf, 'image/*'] },
  medicalFile: { maxBytes: 10 * MiB, types: scans },
  termsSource: { maxBytes: 50 * MiB, types: [pdf] },
  chatFile: { maxBytes: 10 * MiB },
  voiceMessage: { maxBytes: 10 * MiB, types: ['audio/*'] },
  avatar: { maxBytes: 5 * MiB, types: ['image/*'] },
  mailPicture: { maxBytes: 2 * MiB, types: ['image/*'] },
  candidateFile: { maxBytes: 4 * MiB, types: [...scans, docx] },
} as const satisfies Record<string, FileLimit>

export function acceptsFileType({ types }: FileLimit, mediaType: string): boolean {
  const type = mediaType.split(';')[0].trim().toLowerCase()
  return !types || types.includes(type) || types.includes(`${type.split('/')[0]}/*`)
}

const longestFileName = 80

/** Plain letters only. A long name loses its beginning, so that the extension survives. */
export function bezpiecznaNazwaPliku(name: string | null | undefined): string {
  return withoutMarks(name || 'plik')
    .replace(/[^\w.-]+/g, '_')
    .slice(-longestFileName)
}

/** In lower case and without the dot; empty when there is none. */
export function rozszerzeniePliku(name: string | null | undefined): string {
  return /\.([^./\\]+)$/.exec(name ?? '')?.[1].toLowerCase() ?? ''
}

const sizeUnits = ['B', 'KB', 'MB', 'GB']

export function formatFileSize(bytes: number | null | undefined): string {
  if (!bytes || bytes < 1) return '0 B'
  const unit = Math.min(Math.floor(Math.log2(bytes) / 10), sizeUnits.length - 1)
  return `${Math.round(bytes / 1024 ** unit)} ${sizeUnits[unit]}`
}
