/** Lets tasks that share a key run one after the other, in the order they came. */
export class Turns {
  private readonly last = new Map<string, Promise<void>>()

  async take<R>(keys: readonly string[], task: () => Promise<R>): Promise<R> {
    const ahead = keys.flatMap((key) => this.last.get(key) ?? [])
    let finish = () => {}
    const own = new Promise<void>((resolve) => (finish = resolve))
    for (const key of keys) this.last.set(key, own)
    try {
      if (ahead.length > 0) await Promise.all(ahead)
      return await task()
    } finally {
      finish()
      for (const key of keys) if (this.last.get(key) === own) this.last.delete(key)
    }
  }
}
