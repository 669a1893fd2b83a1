import { expect, it } from 'vitest'
import { TeamDocument } from './document'

it.each([
  [{ sExtention: 'mp4' }, 'picture'],
  [{ sEmbed: '<p>x</p>', sExtention: 'mp4' }, 'film'],
  [{ sEmbed: '<p>x</p>', sExtention: 'mp3' }, 'sound'],
  [{ sEmbed: '<p>x</p>', sExtention: 'MP4' }, 'frame'],
  [{ sEmbed: '<p>x</p>' }, 'frame'],
])('%o is a %s', (document, kind) => expect(TeamDocument.from(document).getKind()).toBe(kind))

it.each([
  ['What is it <em>for</em>? / 2026', '/file/a.b/5.PDF?v=2.1', 'What is it for 2026.PDF'],
  ['Plan.pdf', 'https://x.org/5.pdf', 'Plan.pdf'],
  ['../../etc/passwd', 'https://x.org/a', 'etc passwd'],
  ['Für &quot;alle&quot; 🎉', 'https://x.org/a.mp4', 'Für alle 🎉.mp4'],
  [' . ', 'https://x.org/a.mp3', 'document.mp3'],
  [null, undefined, 'document'],
  ['x'.repeat(300), 'https://x.org/a.jpg', 'x'.repeat(60) + '.jpg'],
])('saves %s from %s as %s', (title, file, name) => expect(TeamDocument.from({ title, file }).getFileName()).toBe(name))
