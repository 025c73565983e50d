import type { Root } from '../root'

// The quick capture shows its own progress, and the overlay would cover its questions.
export default (root: Root) => root.isAiSyncing || (root.isAiProcessing && !root.isQuickCaptureOpen)
