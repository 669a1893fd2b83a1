import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('plays an album, reports each further song to the site, and stops when the member leaves', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtmusic_album' })
  // The player's audio element isn't part of the page, so this stores it in a variable.
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      Object.assign(window, { sound: this })
      return play.call(this)
    }
  })
  const listen = () =>
    page.evaluate(() => {
      const { paused, currentTime, src } = (window as unknown as { sound: HTMLAudioElement }).sound
      return { plays: !paused && currentTime > 0, song: new URL(src || 'about:blank').pathname }
    })
  const tap = (name: string) => page.getByRole('button', { name }).tap()

  await go('#/app/vtmusic_album/1', () => page.getByRole('link', { name: 'Songs for the first kilometre' }).tap())
  await expect.poll(listen).toEqual({ plays: true, song: '/song/1.wav' })
  expect(site.asked('vtmusic/updateplaycount')).toEqual([])

  await tap('Wet feet')
  await expect.poll(listen).toEqual({ plays: true, song: '/song/8.wav' })
  expect(await page.locator('[aria-current=true]').innerText()).toContain('Wet feet')
  await tap('Next')
  await page.getByText('This song can not be played.').waitFor()
  await page.getByRole('button', { name: 'Play', exact: true }).waitFor()

  await tap('Next')
  await expect.poll(listen).toEqual({ plays: true, song: '/song/1.wav' })
  const position = page.getByRole('slider', { name: 'Position' })
  // Scrolling the page doesn't move the song, even if the finger starts on the slider.
  const { x, y, width } = (await position.boundingBox())!
  const tools = await page.context().newCDPSession(page)
  for (const up of [0, 30, 60, 90])
    await tools.send('Input.dispatchTouchEvent', {
      type: up ? 'touchMove' : 'touchStart',
      touchPoints: [{ x: x + width / 2, y: y + 20 - up }],
    })
  await tools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  expect(Number(await position.inputValue())).toBeLessThan(9)
  await position.fill(String(Number(await position.getAttribute('max')) - 0.2))
  await expect.poll(listen).toEqual({ plays: true, song: '/song/6.wav' })
  expect(site.asked('vtmusic/updateplaycount')).toEqual([8, 13, 1, 6].map(iSongId => ({ iSongId })))

  await go('#/app/vtmusic_album', () => tap('Back'))
  expect(await listen()).toEqual({ plays: false, song: 'blank' })

  // This album loads only after the member has left its screen, so it must not start to play.
  site.next('vtmusic/albumdetail', 'slow')
  const answer = page.waitForResponse(/albumdetail/)
  await go('#/app/vtmusic_album/3')
  await go('#/app/friends')
  await answer
  await go('#/app/vtmusic_album/3', () => tap('Back'))
  await page.getByRole('button', { name: 'Play', exact: true }).waitFor()
  expect(await listen()).toEqual({ plays: false, song: 'blank' })
})

it('starts a song at its beginning, although a finger is moving the slider when the last one ends', async () => {
  const { page } = await openApp({ at: '#/app/vtmusic_album/1' })
  const slider = page.getByRole('slider', { name: 'Position' })
  await expect.poll(() => slider.isEnabled()).toBe(true)
  await slider.fill(String(Number(await slider.getAttribute('max')) - 1))
  const { x, y, width } = (await slider.boundingBox())!
  const tools = await page.context().newCDPSession(page)
  const sendTouch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    tools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map(place => ({ x: x + width * place, y: y + 20 })),
    })
  await sendTouch('touchStart', 0.9)
  await sendTouch('touchMove', 0.5)
  await page.locator('li:nth-child(2) [aria-current=true]').waitFor()
  await sendTouch('touchMove', 0.6)
  await sendTouch('touchEnd')
  await expect.poll(() => slider.isEnabled()).toBe(true)
  expect(Number(await slider.inputValue())).toBeLessThan(5)
})

it('adds a song to an existing playlist and to a new one', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtmusic_song' })
  const tap = (name: string) => page.getByRole('button', { name }).tap()
  const song = page.getByRole('listitem').filter({ hasText: 'Rain on a tin roof' })
  await song.getByRole('button', { name: 'Actions' }).tap()
  await go('#/app/vtmusic_addplaylist/5/vtmusic_song', () => tap('Add to playlist'))

  const box = page.getByRole('checkbox', { name: 'My Saturday run' })
  site.next('vtmusic/addtoplaylist', 'refuse')
  await box.tap()
  await page.getByText('The site refused this.').waitFor()
  expect(await box.isChecked()).toBe(false)
  await box.tap()
  await page.getByText('Added to your playlist.').waitFor()
  expect(await box.isChecked()).toBe(true)
  const sent = { iItemId: '5', sType: 'vtmusic_song', iPlaylistId: 1, sChecked: true }
  expect(site.asked('vtmusic/addtoplaylist')).toEqual([sent, sent])

  await tap('Add')
  await page.getByPlaceholder('Playlist name').fill('Soup & bread')
  site.next('vtmusic/getplaylist', 'lose')
  await tap('Save')
  await page.getByRole('checkbox', { name: 'Soup & bread', checked: true }).waitFor()
  expect(await page.getByRole('checkbox').count()).toBe(3)

  await tap('Add')
  await page.getByPlaceholder('Playlist name').fill('Tea')
  // This response doesn't say yet that the new playlist contains the song.
  const change = (rows: any) => [
    { ...rows.at(-1), isInPlaylist: undefined },
    { iPlaylistId: 99, sTitle: 'Later' },
  ]
  site.next('vtmusic/getplaylist', { change })
  await tap('Save')
  await page.getByRole('checkbox', { name: 'Later' }).waitFor()
  expect(await page.getByRole('checkbox', { name: 'Tea' }).isChecked()).toBe(true)
})

it('saves a genre and an artist of an album that were typed but not selected from the list', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtmusic_album/2/edit' })
  site.next('vtmusic/fetch_genre', 'slow')
  await page.getByLabel('Genres').fill('jazz')
  await page.getByLabel('Artists').fill('lamplight')
  await go('#/app/vtmusic_album/2', () => page.getByRole('button', { name: 'Save' }).tap())
  const [{ encoded }] = site.asked('vtmusic/album_edit') as [{ encoded: string }]
  const { sGenres, sArtists } = JSON.parse(encoded)
  expect(sGenres).toContainEqual({ iGenreId: 2, sTitle: 'Jazz' })
  expect(sArtists).toContainEqual({ iArtistId: 35, sTitle: 'Lamplight', isAdmin: true })
})
