import { provaVideate } from './provaVideate'

await provaVideate(3)
