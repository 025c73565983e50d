// Runs on the audio thread, from a file of its own: gathers the sound into blocks of 20 ms and hands them over.

declare const sampleRate: number
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}

const blockSamples = Math.round((sampleRate * 20) / 1000)

class KelvoZbieracz extends AudioWorkletProcessor {
  private block = new Float32Array(blockSamples)
  private filled = 0

  process([channels]: Float32Array[][]): boolean {
    const length = channels?.[0]?.length ?? 0
    for (let place = 0; place < length; place++) {
      let sum = 0
      for (const channel of channels) sum += channel[place]
      this.block[this.filled++] = sum / channels.length
      if (this.filled === blockSamples) this.handOver()
    }
    return true
  }

  private handOver(): void {
    this.port.postMessage(this.block, [this.block.buffer])
    this.block = new Float32Array(blockSamples)
    this.filled = 0
  }
}

registerProcessor('kelvo-zbieracz', KelvoZbieracz)
