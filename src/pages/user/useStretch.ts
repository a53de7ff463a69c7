import { reactive, ref } from 'vue'

/** From how far down a finger has pulled, how the header gives way: quickly at first, then less and less. */
const eased = (way: number) => 1 - (1 - Math.min(way / 200, 1)) ** 3

const [LOW, HIGH] = [400, 500]
const collapsed = { translateY: 0, cardTranslateY: 0, backgroundHeight: LOW, backgroundScale: 1 }
const expanded = { translateY: -200, cardTranslateY: -100, backgroundHeight: HIGH, backgroundScale: 1.2 }

/** A header that a pull down stretches, and that then stays open or springs back. */
export function useStretch() {
  const isExpanded = ref(false)
  const isAnimating = ref(false)
  const hasReachedMaxPosition = ref(false)
  const look = reactive({ ...collapsed })
  let startY = 0
  let currentY = 0

  function start({ touches }: TouchEvent) {
    startY = currentY = touches[0]!.clientY
    isAnimating.value = false
  }

  function move({ touches }: TouchEvent) {
    currentY = touches[0]!.clientY
    if (currentY <= startY) return
    const part = eased(currentY - startY)
    if (isExpanded.value) {
      const left = 1 - part
      look.translateY = -200 * left
      look.cardTranslateY = -100 * left
      look.backgroundHeight = HIGH - 100 * left
      look.backgroundScale = 1.2 - 0.2 * left
      return
    }
    if (part >= 0.95) hasReachedMaxPosition.value = true
    look.translateY = 200 * part
    look.cardTranslateY = hasReachedMaxPosition.value ? 100 : 100 * part
    look.backgroundHeight = LOW + 100 * part
    look.backgroundScale = 1 + 0.2 * part
  }

  function end() {
    const way = currentY - startY
    isExpanded.value = isExpanded.value ? way <= 50 : way > 100
    isAnimating.value = true
    Object.assign(look, isExpanded.value ? expanded : collapsed)
    if (!isExpanded.value) hasReachedMaxPosition.value = false
  }

  return { isExpanded, isAnimating, hasReachedMaxPosition, look, start, move, end }
}
