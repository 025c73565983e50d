import { NoteProcessingOverlay } from '@/voice/notes/NoteProcessingOverlay'

export default function NoteProcessing() {
  return <NoteProcessingOverlay />
}
