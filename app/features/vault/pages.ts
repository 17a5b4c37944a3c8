import { type JsonObject, jsonMapOf, readJsonInt, readJsonMap, readJsonString } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { OpenVaultViewModel } from './OpenVaultViewModel'
import { VaultDetailPage } from './VaultDetailPage'
import { VaultDetailViewModel } from './VaultDetailViewModel'
import { VaultPage } from './VaultPage'
import { VaultPlanFormPage } from './VaultPlanFormPage'
import { VaultPlanFormViewModel } from './VaultPlanFormViewModel'

const textIn = (json: JsonObject, key: string) => (key in json ? readJsonString(json, key) : null)
const numberIn = (json: JsonObject, key: string) => (key in json ? readJsonInt(json, key) : null)

export const pages: FeaturePages = {
  '/vault': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      return new OpenVaultViewModel(numberIn(given, 'id'), readJsonString(given, 'from'))
    },
    view: VaultPage,
  }),
  '/vault/detail': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      return new VaultDetailViewModel({
        id: readJsonInt(given, 'id'),
        name: textIn(given, 'name'),
        cover: textIn(given, 'cover'),
        balance: numberIn(given, 'balance'),
        user_id: numberIn(given, 'user_id'),
      })
    },
    view: VaultDetailPage,
  }),
  '/vault/plan/create': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      const plan = readJsonMap(given, 'initialPlan')
      const initialPlan = 'name' in plan && {
        name: readJsonString(plan, 'name'),
        amount: readJsonInt(plan, 'amount'),
        calendar_type: readJsonString(plan, 'calendar_type'),
        plan_times: readJsonInt(plan, 'plan_times'),
      }
      return new VaultPlanFormViewModel(readJsonInt(given, 'id'), initialPlan || null)
    },
    view: VaultPlanFormPage,
  }),
}
