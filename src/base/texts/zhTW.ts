import type { Texts } from '../texts'

const texts: Texts = {}
export default texts
