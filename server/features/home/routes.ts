import type { Api } from '../../core/Api'

/** What home page and mine tab show besides the book, as the settings file says. */
export function homeRoutes(api: Api): void {
  const { settingsFile } = api.services
  const pictureAt = (origin: string, name: string) => `${origin}/icons/${name}`

  api.on('GET', '/feature/list', {}, async ({ origin }) => ({
    list: settingsFile.read().features.map((entry) => ({ ...entry, icon: pictureAt(origin, entry.icon) })),
  }))

  api.on('GET', '/banner/list', {}, async ({ origin }) =>
    settingsFile.read().banners.map((banner) => ({ ...banner, image: pictureAt(origin, banner.image) })),
  )
  api.on('GET', '/api/coupon', {}, async ({ origin }) =>
    settingsFile.read().coupons.map((coupon) => ({ ...coupon, image: pictureAt(origin, coupon.image) })),
  )
}
