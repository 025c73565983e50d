import { OwuIngestor } from '@/terms/console/OwuIngestor'

export default function TermsLibrary() {
  return <OwuIngestor />
}
