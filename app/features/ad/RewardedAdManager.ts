import { trackCmgoEvent } from '../../core/analytics'
import { type Completer, completer } from '../../core/completer'
import { manifestValue } from '../../core/manifest'
import { single } from '../../core/single'
import { type AdReport, type AdStatus, adSdk } from '../../host/adSdk'
import { adEventHub, adLog } from './AdEventHub'
import { AdEventReporter, MXADTypeEnum } from './AdEventReporter'
import type { AdPlacement } from './AdHelper'

/** How a request for a video stands or ends; with silence when nothing is heard of the ad company for too long. */
export type RewardedPlaying =
  'unknown' | 'failLoad' | 'failToPlay' | 'didClose' | 'didCloseAndReward' | 'rewardSuccess' | 'silence'

/** A reward while the video still plays ends nothing. */
export type RewardedOutcome = Exclude<RewardedPlaying, 'rewardSuccess'>

/** ms from one report to the next until the video plays */
const longestSilence = 15_000

interface VideoRequest extends Completer<RewardedOutcome> {
  placement: AdPlacement
  scene: AdPlacement
  isRewarded: boolean
  /** The video goes on. */
  onReward(): void
}

/** Plays one video at a time. What the ad company reports between two requests changes nothing. */
export class RewardedAdManager {
  private readonly reporter = new AdEventReporter(MXADTypeEnum.reward)
  private request: VideoRequest | null = null
  private silence: ReturnType<typeof setTimeout> | undefined

  constructor() {
    adEventHub().follow('rewarded')
    this.on('loadFinished', (request) => {
      trackCmgoEvent('AD.JLSP.FinishLoading')
      void this.showWhenReady(request)
    })
    this.on('loadFailed', (_request, { error }) => {
      adLog.info(`激励视频加载失败--:${error}`)
      this.end('failLoad')
    })
    this.on('playStarted', (_request, report) => {
      clearTimeout(this.silence)
      this.reporter.reportPlayStart(report)
    })
    this.on('playFailed', () => {
      this.end('failToPlay')
      trackCmgoEvent('AD.JLSP.Show.Fail')
    })
    this.on('rewardGranted', (request, report) => {
      trackCmgoEvent('AD.JLSP.Play.SUC')
      request.onReward()
      this.reporter.reportPlayEnd(report)
      request.isRewarded = true
    })
    this.on('closed', ({ isRewarded }, report) => {
      this.end(isRewarded ? 'didCloseAndReward' : 'didClose')
      if (!isRewarded) this.reporter.reportSkip(report)
    })
    this.on('clicked', () => trackCmgoEvent('AD.JLSP.Show.Click'))
  }

  get isBusy(): boolean {
    return this.request !== null
  }

  /** Plays a video as soon as there is one. The scenario is the reason, for the analytics. */
  requestRewardedVideo(
    placement: AdPlacement,
    scene: AdPlacement,
    scenario: string,
    onReward: () => void,
  ): Promise<RewardedOutcome> {
    const request = { ...completer<RewardedOutcome>(), placement, scene, isRewarded: false, onReward }
    this.request = request
    void this.showWhenReady(request).then(() => this.reporter.reportRequest(scenario))
    return request.promise
  }

  private on(status: AdStatus, take: (request: VideoRequest, report: AdReport) => void): void {
    adEventHub().addListener(`rewarded.${status}`, (report) => {
      if (this.request) take(this.request, report)
    })
  }

  private async showWhenReady(request: VideoRequest): Promise<void> {
    clearTimeout(this.silence)
    this.silence = setTimeout(() => this.end('silence'), longestSilence)
    try {
      const videos = await adSdk.validAds('rewarded', request.placement.id)
      adLog.info(`激励视频 缓存: ${JSON.stringify(videos)}`)
      if (await this.checkRewardedReady(request.placement)) await this.showRewardedVideo(request)
    } catch (error) {
      adLog.warning(`激励广告。${error}`, error)
      trackCmgoEvent('AD.JLSP.Show.catch')
      this.end('unknown')
    }
  }

  /** Loads a video unless there is one, or one is on its way. */
  private async checkRewardedReady({ id }: AdPlacement): Promise<boolean> {
    const { isLoading, isReady } = await adSdk.loadStatus('rewarded', id)
    adLog.info(`激励视频 ${id} isLoading: ${isLoading}, isReady: ${isReady}`)
    if (!isLoading && !isReady) {
      adLog.info(`激励视频 开始加载 ${id}`)
      await adSdk.load('rewarded', id, {
        kATAdLoadingExtraUserDataKeywordKey: manifestValue('ad/keyword'),
        kATAdLoadingExtraUserIDKey: manifestValue('ad/userId'),
      })
    }
    return isReady
  }

  private async showRewardedVideo({ placement, scene }: VideoRequest): Promise<void> {
    trackCmgoEvent('AD.JLSP.Show.SUC')
    await adSdk.show('rewarded', placement.id, scene.id)
  }

  private end(outcome: RewardedOutcome): void {
    clearTimeout(this.silence)
    this.request?.complete(outcome)
    this.request = null
  }
}

export const rewardedAdManager = single(() => new RewardedAdManager())
