import { kolorAwatara, nazwaLubEmail } from '@/core/people/people'
import { Avatar } from '@/ui/Avatar'

interface Props {
  osoba: { id: string; name?: string; email?: string }
  size?: 'sm' | 'md' | 'lg'
}

/** A person in his own colour. */
export function Awatar({ osoba, size }: Props) {
  return <Avatar name={nazwaLubEmail(osoba)} color={kolorAwatara(osoba.id)} size={size} />
}
