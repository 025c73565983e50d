import { readStored, writeStored } from '@/platform/deviceStore'

const lastBriefingKey = 'lastBriefingDate'

export function wasBriefedToday(now = new Date()): boolean {
  return readStored(lastBriefingKey) === now.toDateString()
}

export function noteBriefingSeen(now = new Date()): void {
  writeStored(lastBriefingKey, now.toDateString())
}
