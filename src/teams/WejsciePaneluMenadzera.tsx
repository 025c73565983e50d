import type { ZespolProps } from './panel/panelProps'
import { ZespolView } from './ZespolView'

export function WejsciePaneluMenadzera(props: ZespolProps) {
  return <ZespolView {...props} />
}
