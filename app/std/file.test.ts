import { beforeEach, expect, test, vi } from 'vitest'

const rete = vi.fn<(url: string) => Promise<Response>>()
let file: typeof import('./file')
let globals: typeof import('@/data/globals').globals

beforeEach(async () => {
  vi.stubGlobal('fetch', rete.mockReset())
  vi.resetModules()
  file = await import('./file')
  globals = (await import('@/data/globals')).globals
  globals.PathWebService = 'https://casa.example'
  globals.AppIsNative = false
})

test('a file type is known by its extension', () => {
  expect(['PDF', 'mp4', 'constructor'].map(file.getMimeType)).toEqual([
    'application/pdf',
    'application/octet-stream',
    'application/octet-stream',
  ])
})

test('no path leads away from our server', () => {
  for (const path of ['/zel/a.pdf', '@altrove.example/a', '//altrove.example/a', ':80/a', '.altrove.example/a'])
    expect(new URL(file.indirizzoFile(path)).origin).toBe('https://casa.example')
  expect(file.indirizzoFile('/zel/a b.pdf')).toBe('https://casa.example/zel/a b.pdf')
})

/** The window that opens with the tap. */
const finestra = () => ({ opener: {}, close: vi.fn(), location: { replace: vi.fn() } })

test('an attachment opens in the window that came with the tap', async () => {
  const vuota = finestra()
  const apre = vi.spyOn(window, 'open').mockReturnValue(vuota as unknown as Window)
  rete.mockResolvedValue(Response.json({ success: true, data: { filePath: '/zel/a.pdf' } }))
  const aperto = file.openAttachment(5)
  expect(apre).toHaveBeenCalledOnce()
  await aperto
  expect(vuota.location.replace).toHaveBeenCalledExactlyOnceWith('https://casa.example/zel/a.pdf')
  expect(vuota.opener).toBeNull()
  expect(vuota.close).not.toHaveBeenCalled()
})

test.each([
  ['2025_01.0', 'a.html', 'text/plain;charset=utf-8'],
  ['2023_12.0', 'a.XHTML', 'application/octet-stream'],
  ['2023_12.0', 'a.xml', 'text/plain;charset=utf-8'],
])('on a server of version %s an attached %s opens as %s, not as a page of ours', async (valore, nome, tipo) => {
  const vuota = finestra()
  vi.spyOn(window, 'open').mockReturnValue(vuota as unknown as Window)
  const fatta = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:1')
  rete.mockImplementation(async (url) => {
    if (url.endsWith('/link')) return Response.json({ success: true, data: { filePath: `/zel/${nome}` } })
    if (url.endsWith('/version')) return Response.json({ success: true, data: [{ codice: 'VersionNumber', valore }] })
    return new Response('<script>', { headers: { 'Content-Type': 'text/html' } })
  })
  await file.openAttachment(5)
  expect((fatta.mock.lastCall![0] as Blob).type).toBe(tipo)
  expect(vuota.location.replace).toHaveBeenCalledExactlyOnceWith('blob:1')
})

test('a phone is handed the address alone', async () => {
  globals.AppIsNative = true
  const apre = vi.spyOn(window, 'open').mockReturnValue(null)
  rete.mockResolvedValue(Response.json({ success: true, data: { filePath: '/zel/a.pdf' } }))
  await file.openAttachment(5)
  expect(apre.mock.calls).toEqual([['https://casa.example/zel/a.pdf', '_blank', 'noopener']])
})

test.each([
  ['refused', { success: false, message: 'no' }],
  ['without a file', { success: true, data: null }],
])('a link %s leaves no empty window behind', async (_, risposta) => {
  const vuota = finestra()
  vi.spyOn(window, 'open').mockReturnValue(vuota as unknown as Window)
  rete.mockResolvedValue(Response.json(risposta))
  await file.openAttachment(5)
  expect(vuota.close).toHaveBeenCalledOnce()
  expect(vuota.location.replace).not.toHaveBeenCalled()
})

test.each([
  ['2023_12.0', 'a.png', null],
  ['2024_19.0', 'a.png', 'image/png'],
  ['2025_01.0', 'a.html', 'text/plain;charset=utf-8'],
  [undefined, 'a.PDF', 'application/pdf'],
])('a server of version %s shows %s as %s', async (valore, nome, tipo) => {
  const fatta = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:1')
  const indirizzo = `https://casa.example/zel/foto/${nome}`
  rete.mockImplementation(async (url) =>
    url.endsWith('/zel/gen/auth/version')
      ? Response.json({ success: true, data: valore && [{ codice: 'VersionNumber', valore }] })
      : new Response('byte'),
  )
  expect(await file.sorgenteFile(indirizzo)).toBe(tipo ? 'blob:1' : indirizzo)
  expect((fatta.mock.lastCall?.[0] as Blob | undefined)?.type ?? null).toBe(tipo)
  if (!tipo) return
  const { pathname, searchParams } = new URL(rete.mock.lastCall![0])
  expect([pathname, ...searchParams.values()]).toEqual(['/zel/gen/ws/general/getFile', `/zel/foto/${nome}`, nome.split('.')[1]])
})

test('a refusal in place of a file is no picture', async () => {
  rete.mockImplementation(async () => Response.json({ success: false, message: 'File non trovato' }))
  await expect(file.getFile('/zel/foto/a.png')).rejects.toThrow('File non trovato')
})
