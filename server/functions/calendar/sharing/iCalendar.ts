// Writes events as RFC 5545 asks. Times go out in UTC, which needs no table of the zone's clock changes.
import { warsawMoment } from '@/core/time/warsawMoment'
import { takeTurns } from '../../../database/takeTurns'
import type { OutsideEvent } from '../../../providers/contract'
import { appointmentZone, wallMs } from './zonedTime'

const longestLineBytes = 75

export async function iCalendar(events: readonly OutsideEvent[], now: Date): Promise<string> {
  function termLines({ start, end }: OutsideEvent): string[] {
    if (!start.includes('T')) return [`DTSTART;VALUE=DATE:${compact(start)}`, `DTEND;VALUE=DATE:${compact(end)}`]
    const [from, until] = [start, end].map((time) => warsawMoment(wallMs(time)))
    // A start in the hour that summer time skips can come to lie after the end.
    return [`DTSTART:${utc(from)}`, `DTEND:${utc(until > from ? until : from + wallMs(end) - wallMs(start))}`]
  }

  const textOf = (lines: readonly string[]) => lines.map((line) => `${folded(line)}\r\n`).join('')
  const turn = takeTurns()
  const pieces = [
    textOf([
      'BEGIN:VCALENDAR',
      'VERSION:2.0',
      'PRODID:-//KELVO//Kalendarz//PL',
      'CALSCALE:GREGORIAN',
      'X-WR-CALNAME:KELVO',
      `X-WR-TIMEZONE:${appointmentZone}`,
      'REFRESH-INTERVAL;VALUE=DURATION:PT1H',
      'X-PUBLISHED-TTL:PT1H',
    ]),
  ]
  for (const event of events) {
    pieces.push(
      textOf([
        'BEGIN:VEVENT',
        `UID:${event.id}`,
        `DTSTAMP:${utc(now.getTime())}`,
        ...termLines(event),
        ...textLine('SUMMARY', event.title),
        ...textLine('DESCRIPTION', event.description),
        ...textLine('LOCATION', event.location),
        'END:VEVENT',
      ]),
    )
    await turn()
  }
  return [...pieces, textOf(['END:VCALENDAR'])].join('')
}

const compact = (time: string) => time.replace(/[-:]|\.\d+/g, '')
const utc = (moment: number) => compact(new Date(moment).toISOString())

function textLine(name: string, text: string | undefined): string[] {
  if (!text) return []
  const escaped = text.replace(/[\\;,]/g, '\\$&').replace(/\r\n?|\n/g, '\\n')
  return [`${name}:${escaped.replace(/\p{Cc}/gu, ' ')}`]
}

/** Breaks between characters, never inside one. */
function folded(line: string): string {
  if (Buffer.byteLength(line) <= longestLineBytes) return line
  const bytes = Buffer.from(line)
  const pieces: string[] = []
  for (let start = 0, end; start < bytes.length; start = end) {
    // Each piece but the first begins with a blank.
    end = start + longestLineBytes - (start > 0 ? 1 : 0)
    while (isInCharacter(bytes[end])) end--
    pieces.push(bytes.toString('utf8', start, end))
  }
  return pieces.join('\r\n ')
}

/** Beyond the end there is no byte. */
const isInCharacter = (byte = 0) => (byte & 0xc0) === 0x80
