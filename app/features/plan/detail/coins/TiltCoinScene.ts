import { type Body, Circle, Edge, type Vec2Value, World } from 'planck'
import { ObservableList } from '../../../../core/ObservableList'
import { startOrientationSensor, type TiltAngles } from '../../../../host/orientationSensor'
import { isMotionReduced } from '../../../../ui/motion/isMotionReduced'
import { loadPictureBody } from './loadPictureBody'
import { sceneSize } from './sceneSize'

/** What a coin is made from. Lengths are points, places count from the middle of the scene. */
interface CoinInfo {
  url: string
  radius: number
  start: Vec2Value
}

interface CoinBody extends CoinInfo {
  /** None while the coin is still on its way. */
  body?: Body
  timer?: ReturnType<typeof setTimeout>
}

/** A coin that goes, as it lay in the scene. */
export interface CoinMergeEffect {
  url: string
  /** From the upper left corner. */
  centre: Vec2Value
  diameter: number
  /** radians */
  rotation: number
}

type CoinOwner = 'self' | 'partner'

const half = { x: sceneSize.width / 2, y: sceneSize.height / 2 }
/** The lower corners are cut off by so much. */
const corner = 80
const middle = { x: 0, y: 0 }
const pointsPerMetre = 60
/** s; a slow phone shows slow coins. */
const longestStep = 1 / 30
const hurriedSteps = 20

/** ms from the moment in which ten coins begin to merge */
const bigCoinComes = 1500
const mergeEnds = 2000

/** degrees; a phone that lies flat rolls nothing. */
const deadZone = 5
/** m/s²; a hand is never still, and coins that lie may rest. */
const leastChange = 0.05

/** Every saved period is a coin, ten coins are a bigger one, and all of them roll with the phone. */
export class TiltCoinScene {
  readonly mergeEffects = new ObservableList<CoinMergeEffect>()
  /** By size: a coin stands for ten of the size below. */
  readonly coinTiers: Record<CoinOwner, CoinBody[][]> = { self: [], partner: [] }
  private readonly world = new World({ x: 0, y: 10 })
  private readonly sensor = new AbortController()
  private readonly pictures = new Map<string, HTMLImageElement>()
  private draw = () => {}

  constructor() {
    this.addWalls()
    startOrientationSensor((angles) => this.applyTiltGravity(angles), this.sensor.signal)
  }

  end(): void {
    this.sensor.abort()
    for (const { timer } of this.coins) clearTimeout(timer)
    this.mergeEffects.close()
  }

  /** Draws the coins until the returned function is called. While nothing moves it rests. */
  show(canvas: HTMLCanvasElement): () => void {
    const context = canvas.getContext('2d')
    let frame = 0
    let last = 0
    const next = (time: number) => {
      const isMoving = this.move(last === 0 ? 0 : (time - last) / 1000)
      if (context) this.paint(context)
      canvas.ariaLabel = `${coinsText('我', this.coinTiers.self)}；${coinsText('对方', this.coinTiers.partner)}`
      last = isMoving ? time : 0
      frame = isMoving ? requestAnimationFrame(next) : 0
    }
    this.draw = () => {
      frame ||= requestAnimationFrame(next)
    }
    this.draw()
    return () => {
      cancelAnimationFrame(frame)
      this.draw = () => {}
    }
  }

  /** Has a coin for each saved period, whatever was there and is on its way. */
  syncCoinTiers(owner: CoinOwner, saved: number, url: string): void {
    const tiers = this.coinTiers[owner]
    const before = coinTierTotal(tiers)
    if (before === saved) return
    const digits = Array.from(String(saved), Number).reverse()
    while (tiers.length < digits.length) tiers.push([])
    let hasMerged = false
    let broken: Vec2Value | null = null
    for (const [tier, coins] of tiers.entries()) {
      const wanted = digits[tier] ?? 0
      const radius = 15 + 10 * tier
      const isMerging = saved > before && coins.length > wanted
      if (isMerging) this.merge(coins)
      while (coins.length > wanted) this.remove(coins)
      if (saved < before && coins.length < wanted)
        broken = this.remove(tiers.slice(tier + 1).find((higher) => higher.length > 0)) ?? broken ?? middle
      while (coins.length < wanted) {
        const start = broken ? besides(broken, radius, coins.length) : hasMerged ? middle : somewhere()
        coins.push(this.spawnCoin({ url, radius, start }, hasMerged ? bigCoinComes : 0))
      }
      hasMerged ||= isMerging
    }
    this.draw()
  }

  /** m/s², to the right and down */
  get gravity(): Vec2Value {
    return this.world.getGravity()
  }

  applyTiltGravity([, pitch, roll]: TiltAngles): void {
    const { x, y } = this.gravity
    const pullOf = (angle: number, former: number) =>
      Math.abs(angle) > deadZone ? (angle * 9.8) / 90 : former
    const pull = { x: pullOf(roll, x), y: pullOf(-pitch, y) }
    if (Math.hypot(pull.x - x, pull.y - y) < leastChange) return
    this.world.setGravity(pull)
    for (const { body } of this.coins) body?.setAwake(true)
    this.draw()
  }

  private get coins(): CoinBody[] {
    return Object.values(this.coinTiers).flat(2)
  }

  private addWalls(): void {
    const { x, y } = half
    const points = [
      [-x, -y],
      [x, -y],
      [x, y - corner],
      [x - corner, y],
      [corner - x, y],
      [-x, y - corner],
    ].map(([x = 0, y = 0]) => inMetres({ x, y }))
    for (const [index, from] of points.entries()) {
      const until = points[(index + 1) % points.length] ?? from
      this.world.createBody().createFixture(new Edge(from, until), { friction: 0.5, density: 1 })
    }
  }

  private spawnCoin(info: CoinInfo, delay: number): CoinBody {
    const coin: CoinBody = { ...info }
    const add = () => {
      coin.body = this.world.createBody({
        type: 'dynamic',
        position: inMetres(info.start),
        angularDamping: 0.8,
        linearDamping: 0.2,
      })
      const shape = new Circle(info.radius / pointsPerMetre)
      coin.body.createFixture(shape, { friction: 0.5, density: 100, restitution: 0.1 })
      this.draw()
    }
    if (delay > 0) coin.timer = setTimeout(add, delay)
    else add()
    return coin
  }

  /** The last of them. Gives where it was. */
  private remove(coins: CoinBody[] | undefined): Vec2Value | null {
    const coin = coins?.pop()
    if (!coin) return null
    clearTimeout(coin.timer)
    const place = placeOf(coin)
    if (coin.body) this.world.destroyBody(coin.body)
    return place
  }

  /** They leave their pictures behind, which fly together. */
  private merge(coins: CoinBody[]): void {
    const effects = coins
      .filter(({ body }) => body)
      .map((coin) => {
        const { x, y } = placeOf(coin)
        return {
          url: coin.url,
          centre: { x: half.x + x, y: half.y + y },
          diameter: 2 * coin.radius,
          rotation: coin.body?.getAngle() ?? 0,
        }
      })
    while (coins.length > 0) this.remove(coins)
    this.mergeEffects.replaceObservableList([...this.mergeEffects, ...effects])
    setTimeout(() => {
      const others = this.mergeEffects.items.filter((effect) => !effects.includes(effect))
      this.mergeEffects.replaceObservableList(others)
    }, mergeEnds)
  }

  /** False once everything lies still. Who wants no motion sees it nearly at once. */
  private move(elapsed: number): boolean {
    const step = Math.min(elapsed, longestStep)
    const steps = isMotionReduced() ? hurriedSteps : 1
    for (let count = 0; step > 0 && count < steps; count += 1) this.world.step(step)
    return this.coins.some(({ body }) => body?.isAwake())
  }

  private paint(context: CanvasRenderingContext2D): void {
    const { canvas } = context
    const scale = canvas.width / sceneSize.width
    context.setTransform(1, 0, 0, 1, 0, 0)
    context.clearRect(0, 0, canvas.width, canvas.height)
    context.setTransform(scale, 0, 0, scale, half.x * scale, half.y * scale)
    paintWalls(context)
    for (const coin of this.coins) {
      if (!coin.body) continue
      const { x, y } = placeOf(coin)
      const { url, radius } = coin
      context.setTransform(scale, 0, 0, scale, (half.x + x) * scale, (half.y + y) * scale)
      context.rotate(coin.body.getAngle())
      const picture = this.pictureOf(url)
      if (picture.naturalWidth > 0) context.drawImage(picture, -radius, -radius, 2 * radius, 2 * radius)
    }
  }

  private pictureOf(url: string): HTMLImageElement {
    const picture = this.pictures.get(url) ?? loadPictureBody(url, () => this.draw())
    this.pictures.set(url, picture)
    return picture
  }
}

/** The straight ones. Those that cut the corners don't show. */
function paintWalls(context: CanvasRenderingContext2D): void {
  const { x, y } = half
  context.strokeStyle = 'white'
  context.beginPath()
  context.moveTo(-x, y - corner)
  context.lineTo(-x, -y)
  context.lineTo(x, -y)
  context.lineTo(x, y - corner)
  context.moveTo(corner - x, y)
  context.lineTo(x - corner, y)
  context.stroke()
}

/** How many periods the coins stand for. */
export const coinTierTotal = (tiers: readonly (readonly unknown[])[]) =>
  tiers.reduce((sum, coins, tier) => sum + coins.length * 10 ** tier, 0)

function coinsText(owner: string, tiers: readonly (readonly unknown[])[]): string {
  const coins = tiers.flatMap(({ length }, tier) => (length > 0 ? `${length}枚${10 ** tier}期硬币` : []))
  return `${owner}：${coins.reverse().join('，') || '还没有硬币'}`
}

const inMetres = ({ x, y }: Vec2Value) => ({ x: x / pointsPerMetre, y: y / pointsPerMetre })

function placeOf({ body, start }: CoinBody): Vec2Value {
  const { x, y } = body?.getPosition() ?? inMetres(start)
  return { x: x * pointsPerMetre, y: y * pointsPerMetre }
}

/** Above the others. */
const somewhere = () => ({ x: Math.floor(Math.random() * 199) - 99, y: 0 })

/** In a circle where a bigger coin has broken. */
function besides({ x, y }: Vec2Value, radius: number, index: number): Vec2Value {
  const angle = (index * Math.PI) / 5
  return { x: x + (radius / 2) * Math.cos(angle), y: y + (radius / 2) * (Math.sin(angle) + 1) }
}
