import { ZespolView, type ZespolProps } from './ZespolView'

export function WejsciePaneluMenadzera(props: ZespolProps) {
  return <ZespolView {...props} />
}
