import { fileLimits } from '@/core/limits/fileRules'

/** For a file picker. The server judges what arrives. */
export const acceptedCandidateFiles = [
  '.pdf',
  '.docx',
  '.jpg',
  '.jpeg',
  '.png',
  ...fileLimits.candidateFile.types,
].join()
