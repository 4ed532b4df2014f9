import { expect, test } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { operatore } from '@/std/operatore'
import { conBackend } from '@prove/conBackend'
import { HomeAppMenuController } from './HomeAppMenuController'

test('where the sign-in was not told who works here, the home asks again', async () => {
  await conBackend()
  ZEL.parametriGenerali.codUtente = 71
  await new HomeAppMenuController({}).contaConsegne()
  expect(operatore()).toMatchObject({ id: 501, tipo: 'I' })
})
