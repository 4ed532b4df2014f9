import { expect, test } from 'vitest'
import { indirizzoVideo, videoInterno } from './video'

const EMBED = import.meta.env.VITE_VIDEO_EMBED

test.each([
  ['https://www.youtube.com/watch?v=dQw4&list=PL1', `${EMBED}dQw4`],
  ['https://m.youtube.com/watch?app=desktop&v=x_9&y=1', `${EMBED}x_9`],
  ['https://youtu.be/dQw4?si=a', `${EMBED}dQw4`],
  ['youtu.be/dQw4', `${EMBED}dQw4`],
  ['https://www.youtube.com/watch?v=dQw4&feature=embed', `${EMBED}dQw4`],
  ['https://player.example.org/embed/7', 'https://player.example.org/embed/7'],
  ['https://youtu.be/', null],
  ['javascript:alert(1)//embed', null],
  ['data:text/html,embed', null],
  [`${location.origin}/zel/embed.html`, null],
  ['un video', null],
])('the URL to play %s: %s', (link, indirizzo) => expect(indirizzoVideo(link)).toBe(indirizzo))

const { origin, host } = new URL(EMBED)
test.each([
  [`${EMBED}dQw4`, true],
  [`${host}/embed/dQw4`, true],
  ['https://player.example.org/embed/7', false],
  [`https://player.example.org/?${EMBED}7`, false],
  [`${origin}.example.org/embed/7`, false],
  [`${origin}@example.org/embed/7`, false],
  [`${EMBED}../redirect?q=https://example.org`, false],
  [`${location.origin}/embed/7`, false],
])('%s may play inside our own page: %s', (indirizzo, qui) => expect(videoInterno(indirizzo)).toBe(qui ? `${EMBED}dQw4` : null))
