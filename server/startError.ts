/** Stops the start. Its message is the one sentence that the operator reads. */
export class StartError extends Error {
  override name = 'StartError'
}

/** Ends this process with that sentence, so that whatever supervises it sees the failure. */
export function endWith(error: unknown): never {
  console.error(error instanceof StartError ? error.message : error)
  process.exit(1)
}
