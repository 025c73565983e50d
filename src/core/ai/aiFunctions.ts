// An office can switch off all AI, or single functions of it. What is not switched off is on.

export const aiFunctionKeys = ['asystent', 'notatki', 'dyktafon', 'wizytowka', 'dokumenty', 'detektyw'] as const

export type AiFunctionKey = (typeof aiFunctionKeys)[number]

/** The switches as they stand on the office's record. */
export interface OrgAiFlags {
  aiEnabled?: boolean
  aiFunctions?: Partial<Record<AiFunctionKey, boolean>>
}

export function isAiFunctionOn(office: OrgAiFlags | null | undefined, key: AiFunctionKey): boolean {
  return office?.aiEnabled !== false && office?.aiFunctions?.[key] !== false
}
