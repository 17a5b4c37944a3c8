import { beforeEach, expect, test, vi } from 'vitest'
import { HomeBannerModel } from '../../../../shared/records/home'
import { appRouter } from '../../../core/router'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { HomeBannersVM } from './HomeBannersVM'

beforeEach(() => {
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})

test('banners are for two, and show at the next start at once', async () => {
  const calls = answerCalls({
    'GET /banner/list': [
      { id: 1, name: 'a', route: '/asset' },
      { id: 2, name: 'b', route: '/report/analysis_year' },
    ],
  })
  const names = (viewModel: HomeBannersVM) => viewModel.banners.value.map(({ name }) => name)
  const first = new HomeBannersVM()
  first.initViewModel()
  await vi.waitFor(() => expect(names(first)).toEqual(['a']))
  first.disposeViewModel()
  expect(names(new HomeBannersVM())).toEqual(['a'])

  userStore().clearPartnerData()
  const alone = new HomeBannersVM()
  alone.initViewModel()
  expect([names(alone), calls.length]).toEqual([[], 1])
  alone.disposeViewModel()
})

test.each([
  [{ name: 'a', url: 'https://a.test', route: '/asset' }, [expect.stringMatching(/^\/web\?/)]],
  [{ name: 'a', route: '/asset' }, ['/asset', undefined]],
  [{ name: 'a' }, undefined],
  [{ route: '/asset' }, undefined],
])('the banner %o opens %o', async (banner, opened) => {
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  await new HomeBannersVM().openHomeBanner(HomeBannerModel.fromJson(banner))
  expect(push.mock.calls).toEqual(opened ? [opened] : [])
})
