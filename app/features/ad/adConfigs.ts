import { type JsonObject, readJsonDouble, readJsonInt } from '../../../shared/json'
import { textForm } from '../../../shared/textForm'
import { getOnlineConfig } from '../../core/onlineConfig'

/** Of the rules by which ads show, as the server sets them now. What is missing is 0. */
function config<Fields extends object>(key: string, name: string, read: (json: JsonObject) => Fields) {
  return (): Fields => {
    const fields = read(getOnlineConfig<JsonObject>(key, {}))
    return Object.defineProperty(fields, 'toString', { value: () => textForm(name, fields) })
  }
}

export const loadSplashAdConfig = config('ad_splash_config', 'AdDplashConfig', (json) => ({
  newUserAdShowGapSeconds: readJsonInt(json, 'newUserAdShowGapSeconds'),
  hotLaunchAdShowGapSeconds: readJsonInt(json, 'hotLaunchAdShowGapSeconds'),
}))

export const loadInterstitialAdConfig = config('ad_interstitial_config', 'InterstitialADConfig', (json) => ({
  betweenAdShowGapSeconds: readJsonInt(json, 'between_gap_seconds'),
  /** 0 switches interstitials off. */
  dayLimitCount: readJsonInt(json, 'day_limit_count'),
  registerGapSeconds: readJsonInt(json, 'register_gap_seconds'),
}))

export const loadRewardAdConfig = config('ad_reward_config', 'RewardADConfig', (json) => ({
  /** From 0 to 1. */
  buRate: readJsonDouble(json, 'bu_rate'),
}))
