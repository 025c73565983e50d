// Sends requests from a thread of its own, where making them keeps nobody waiting.
import { parentPort, workerData } from 'node:worker_threads'

const { url, body, times, token } = workerData
const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) }
const post = async () => (await fetch(url, { method: 'POST', headers, body })).status
parentPort.postMessage(await Promise.all(Array.from({ length: times }, post)))
