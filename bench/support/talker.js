// One connection that sends the same message over and over, each with a number of its own where it says "@@". It has a
// thread to itself: building the messages beside the server would delay the server as well.
import { parentPort, workerData } from 'node:worker_threads'
import { WebSocket } from 'ws'

const { url, token, message, ahead, pauseMs } = workerData
const sentAt = new Map()
const waits = []
const refusals = new Set()
let number = 0

const socket = new WebSocket(url)
socket.on('open', () => socket.send(JSON.stringify({ t: 'hello', token })))
socket.on('close', (code) => refusals.add(`closed with ${code}`))
socket.on('message', (data, isBinary) => {
  const { t, n, code, answers = [] } = isBinary ? { n: data.readUInt32BE() } : JSON.parse(data)
  if (t === 'welcome') return parentPort.postMessage('ready')
  for (const refusal of [code, ...answers.map((answer) => answer.code)]) if (refusal) refusals.add(refusal)
  if (!sentAt.has(n)) return
  waits.push(performance.now() - sentAt.get(n))
  sentAt.delete(n)
})

function talk() {
  while (sentAt.size < ahead && socket.bufferedAmount < 4e6) {
    sentAt.set(++number, performance.now())
    socket.send(message.replaceAll('@@', String(number)))
  }
  setTimeout(talk, pauseMs)
}

parentPort.on('message', (order) => {
  if (order === 'start') return talk()
  const unanswered = [...sentAt.values()].map((time) => performance.now() - time)
  parentPort.postMessage({ waits: [...waits, ...unanswered], answered: waits.length, refusals: [...refusals] })
  socket.removeAllListeners('close')
  socket.terminate()
  parentPort.close()
})
