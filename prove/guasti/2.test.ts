import { provaVideate } from './provaVideate'

await provaVideate(1)
