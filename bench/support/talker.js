// One connection that sends the same over and over, with a number of its own each time where it says "@@". It has a
// thread to itself: building the messages beside the server would delay the server as well.
import { parentPort, workerData } from 'node:worker_threads'
import { WebSocket } from 'ws'

const { url, token, first, messages, ahead, pauseMs } = workerData
const isAnswered = messages.some((message) => message.includes('"n":@@'))
const sentAt = new Map()
const waits = []
const refusals = new Set()
let number = 0

const socket = new WebSocket(url)
socket.on('open', () => socket.send(JSON.stringify({ t: 'hello', token })))
socket.on('close', (code) => refusals.add(`closed with ${code}`))
socket.on('message', (data, isBinary) => {
  const { t, n, code, answers = [] } = isBinary ? { n: data.readUInt32BE() } : JSON.parse(data)
  if (t === 'welcome') {
    for (const message of first) socket.send(message)
    return parentPort.postMessage('ready')
  }
  for (const refusal of [code, ...answers.map((answer) => answer.code)]) if (refusal) refusals.add(refusal)
  if (!sentAt.has(n)) return
  waits.push(performance.now() - sentAt.get(n))
  sentAt.delete(n)
})

function talk() {
  for (let sent = 0; sent < ahead && sentAt.size < ahead && socket.bufferedAmount < 4e6; sent++) {
    number++
    if (isAnswered) sentAt.set(number, performance.now())
    for (const message of messages) socket.send(message.replaceAll('@@', String(number)))
  }
  setTimeout(talk, pauseMs)
}

parentPort.on('message', (order) => {
  if (order === 'start') return talk()
  const unanswered = [...sentAt.values()].map((time) => performance.now() - time)
  const refused = [...refusals]
  parentPort.postMessage({ waits: [...waits, ...unanswered], answered: isAnswered ? waits.length : number, refused })
  socket.removeAllListeners('close')
  socket.terminate()
  parentPort.close()
})
