// Serves the app with the demo hospital and says where.
import { createServer } from 'vite'

const port = Number(process.env.PORT ?? 5173)
try {
  const server = await createServer({ logLevel: 'warn' })
  await server.listen()
  const { host } = server.config.server
  console.log(`http://${host}:${port}/   (demo accounts and text messages: /demo)`)
} catch (error) {
  if (!/already in use/.test(error.message)) throw error
  console.error(`Port ${port} is taken. Choose another one: PORT=${port + 1} npm start`)
  process.exit(1)
}
