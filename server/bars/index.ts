import type { Feature } from '../context'
import { floors } from './floors'
import { forums } from './forums'
import { barPrivacy } from './privacy'
import { sections } from './sections'
import { sharePages } from './sharePages'
import { topics } from './topics'

/** Interest forums: bars with their sections, topics, the floors that answer them, and replies to those. */
export const bars: Feature[] = [forums, barPrivacy, sections, topics, floors, sharePages]
