// For whoever has lost his phone:  removeSecondFactor.js <e-mail>. The server may be running.
import { existsSync } from 'node:fs'
import { createServer } from './createServer'
import { joinPostgres } from './database/postgres/joinPostgres'
import { readSettings } from './settings'
import { endWith, StartError } from './startError'

// Registered before the settings are read, so that a StartError thrown below ends in endWith.
process.on('uncaughtException', endWith)
if (existsSync('.env')) process.loadEnvFile('.env')
const settings = readSettings(process.env)
/**
 * Without an argument the last entry is the script's own path, which normally has no @ and so is
 * turned away by the next check.
 */
const email = process.argv.at(-1)!.toLowerCase()
if (!email.includes('@')) throw new StartError('Say whose: npm run remove-second-factor -- name@office.example')

const { pool, close } = await joinPostgres(settings)
const server = await createServer(settings, pool, { jobsByHand: true })
const login = await server.accounts.findByEmail(email)
if (login) await server.accounts.removeSecondFactors(login.uid)
await server.close()
await close()
// Reported only now, so that the server and the database connection are already closed when this
// throws.
if (!login) throw new StartError(`There is no account ${email}.`)
console.log(`${email} now signs in with the password alone, and was signed out everywhere.`)
process.exit()
