import { provaVideate } from './provaVideate'

await provaVideate(0)
