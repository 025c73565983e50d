import { promisify } from 'node:util'
import { deflate, deflateSync } from 'node:zlib'
import { numberField, type FromServer } from '@/core/database/wire'

const longestPlainBytes = 16_000
const fastest = { level: 1 }
/** What has to keep its place is packed while everybody waits, and so, when it is very long, not at all. */
const longestPackedInTurn = 500_000
const unpacked = { level: 0 }

/** A message without its `q` or `n`: encoded and compressed once, however many get it. */
export class Frame {
  private readonly plain: Buffer
  private packed?: Buffer

  /** `fields`: JSON without the braces. */
  constructor(
    private readonly type: FromServer['t'],
    fields: string | Buffer,
  ) {
    this.plain =
      typeof fields === 'string'
        ? Buffer.from(`{"t":"${type}",${fields}}`)
        : Buffer.concat([Buffer.from(`{"t":"${type}",`), fields, Buffer.from('}')])
  }

  get length(): number {
    return this.plain.length
  }

  get isBinary(): boolean {
    return this.length > longestPlainBytes
  }

  /** Compresses off the main thread, for messages that need not keep their place among others. */
  async packAhead(): Promise<this> {
    if (this.isBinary) this.packed = await promisify(deflate)(this.plain, fastest)
    return this
  }

  numbered(number: number): Buffer {
    if (!this.isBinary) {
      return Buffer.concat([Buffer.from(`{"${numberField(this.type)}":${number},`), this.plain.subarray(1)])
    }
    const head = Buffer.alloc(4)
    head.writeUInt32BE(number)
    return Buffer.concat([
      head,
      (this.packed ??= deflateSync(this.plain, this.length > longestPackedInTurn ? unpacked : fastest)),
    ])
  }
}
