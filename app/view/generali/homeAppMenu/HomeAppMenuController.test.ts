import { expect, test } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { operatore } from '@/std/operatore'
import { conBackend } from '@prove/conBackend'
import { HomeAppMenuController } from './HomeAppMenuController'

test('if the sign-in has not loaded the operator, the home does', async () => {
  await conBackend()
  ZEL.parametriGenerali.codUtente = 71
  await new HomeAppMenuController({}).contaConsegne()
  expect(operatore()).toMatchObject({ id: 501, tipo: 'I' })
})
