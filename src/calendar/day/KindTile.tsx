import { Calendar, Mail, Phone, Users, Video } from 'lucide-react'
import { classes } from '@/ui/classes'
import { softTones } from '@/ui/tones'

/** A topic is free text; the first pattern that fits decides. */
const kinds = [
  { pattern: /tel|rozmowa/i, icon: Phone, look: softTones.success },
  { pattern: /online|zdalnie/i, icon: Video, look: softTones.teal },
  { pattern: /spotkanie|osobiste/i, icon: Users, look: 'bg-meeting-bg text-meeting-fg' },
  { pattern: /mail|oferta/i, icon: Mail, look: 'bg-lost-bg text-lost-fg' },
]
const otherKind = { icon: Calendar, look: softTones.info }

export function KindTile({ topic }: { topic?: string }) {
  const { icon: Picture, look } = kinds.find(({ pattern }) => pattern.test(topic ?? '')) ?? otherKind
  return (
    <span className={classes('grid size-6.5 flex-none place-items-center rounded-md', look)}>
      <Picture size={14} />
    </span>
  )
}
