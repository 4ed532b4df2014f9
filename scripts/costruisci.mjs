import { build } from 'vite'

/** Builds what trying and testing need: the client, and the server that answers in place of the real one. */
export const costruisci = (cartella) =>
  Promise.all([
    build({ logLevel: 'warn', build: { outDir: `${cartella}/client` } }),
    build({
      logLevel: 'warn',
      build: {
        outDir: `${cartella}/server`,
        ssr: true,
        rolldownOptions: { input: ['demo/server.ts', 'demo/backend.ts', 'demo/dati/confezioni.ts'] },
        copyPublicDir: false,
      },
    }),
  ])
