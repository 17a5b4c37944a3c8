import { single } from '../../core/single'
import { bounce, stopBounce } from '../../ui/motion/bounce'
import type { BottomNavigatorType } from './BottomNavigatorType'

const icons = single(() => new Map<BottomNavigatorType, Element>())

/** The `ref` of a tab's icon. */
export const tabIconRef = (tab: BottomNavigatorType) => (icon: Element | null) => {
  if (icon) icons().set(tab, icon)
  else icons().delete(tab)
}

/** For what aims at the tab. None while the home page is covered. */
export const tabIconOf = (tab: BottomNavigatorType) => icons().get(tab)

/** Only one icon jumps at a time. */
export function playTabIconAnimation(tab: BottomNavigatorType): void {
  for (const icon of icons().values()) stopBounce(icon)
  const icon = tabIconOf(tab)
  if (icon) bounce(icon)
}
