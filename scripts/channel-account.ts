// Prints the entry of CHANNEL_LOGIN_ACCOUNTS for one account: npx tsx scripts/channel-account.ts ACCOUNT PASSWORD
import { sealAccount } from '../backend/shell/login-channel.ts'

const [account, password] = process.argv.slice(2)
if (!account || !password) throw new Error('Give an account and its password')
console.log(await sealAccount(account, password))
