import { ref } from 'vue'
import { ColorHelper } from './colorHelper'

/** The colour of a code to show around, which people change until they like it. */
export function useCodeColour() {
  const colour = ref(ColorHelper.getSmartColor())

  function changeColour() {
    const before = colour.value
    while (colour.value === before) colour.value = ColorHelper.getSmartColor()
  }
  return { colour, changeColour }
}
