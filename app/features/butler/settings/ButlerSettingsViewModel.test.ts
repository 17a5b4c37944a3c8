import { beforeEach, expect, test } from 'vitest'
import { AppTypesConfig } from '../../../../shared/records/category'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { saveAppTypesConfig } from '../../category/categoryConfig'
import { butlerService } from '../ButlerService'
import { ButlerSettingsViewModel } from './ButlerSettingsViewModel'
import { randomCharacterDescription } from './randomCharacterDescription'

const butler = {
  keeper_name: '团子',
  self_nickname: '安安',
  ta_nickname: '本本',
  character_id: -200,
  character_desc: '爱吃蜂蜜',
  character_list: [
    { character_id: 1, character_name: '暖心管家', character_desc: '温柔' },
    { character_id: -200, character_name: '自定义' },
  ],
  relationship_id: 2,
  relationship_list: [{ relationship_id: 2, relationship_name: '好朋友', relationship_desc: '什么都说' }],
}

beforeEach(() => {
  userStore().saveUserInfoJson({ id: 1 })
  userStore().saveFriendInfoJson({ id: 2 })
})

async function settingsOf(shown: object) {
  const answers = { 'GET /api/keeper': shown, 'PUT /api/keeper': {} }
  const calls = answerCalls(answers)
  await butlerService().fetchButlerState()
  const viewModel = new ButlerSettingsViewModel()
  viewModel.initViewModel()
  const sent = () => calls.filter(({ method }) => method === 'PUT').map(({ body }) => body)
  return { viewModel, answers, sent }
}

test('the whole profile is sent, each name for whom it is meant', async () => {
  const { viewModel, sent } = await settingsOf(butler)
  expect(viewModel.selectedCharacter.value.character_desc).toBe('爱吃蜂蜜')
  viewModel.rename('self_nickname', '小安')
  await viewModel.saveButlerSettings()
  expect(sent()).toEqual([
    {
      keeper_name: '团子',
      nicknames: [
        { nickname: '小安', user_id: 1 },
        { nickname: '本本', user_id: 2 },
      ],
      character_id: -200,
      character_name: '自定义',
      character_desc: '爱吃蜂蜜',
      relationship_id: 2,
      relationship_name: '好朋友',
      relationship_desc: '什么都说',
    },
  ])
})

test.each(['', '   '])('nothing is sent while a name is "%s"', async (text) => {
  const { viewModel, sent } = await settingsOf(butler)
  viewModel.rename('ta_nickname', text)
  await viewModel.saveButlerSettings()
  expect([viewModel.isComplete, sent()]).toEqual([false, []])
})

test('what the partner changes meanwhile is kept, and so is what is being typed', async () => {
  const { viewModel, answers } = await settingsOf(butler)
  viewModel.rename('self_nickname', '小安')
  answers['GET /api/keeper'] = { ...butler, keeper_name: '年糕', self_nickname: '安宝' }
  await butlerService().fetchButlerState()
  expect(viewModel.names.value).toMatchObject({ keeper_name: '年糕', self_nickname: '小安' })
})

test('a personality drawn by lot has five of at least six words', () => {
  const draw = (words: string) => {
    saveAppTypesConfig(AppTypesConfig.fromJson({ keeper_character_keywords: [...words] }))
    return randomCharacterDescription()
  }
  expect(draw('一二三四五')).toBe('')
  const drawn = draw('一二三四五六').split('、')
  expect(new Set(drawn).size).toBe(5)
})
