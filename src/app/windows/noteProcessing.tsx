import { NoteProcessingOverlay } from '@/voice/NoteProcessingOverlay'

export default function NoteProcessing() {
  return <NoteProcessingOverlay />
}
