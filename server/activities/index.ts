import type { Feature } from '../context'
import { activities } from './activities'
import { activityMessages } from './messages'
import { activityPages } from './page'
import { signUps } from './signUps'

/** Things to do together: what is planned, who comes along, and what they ask. */
export const activityFeatures: Feature[] = [activities, signUps, activityMessages, activityPages]
