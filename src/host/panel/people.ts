import { ref } from 'vue'
import { request } from '../http'

export interface Person {
  userId: string
  displayName: string
  phone: string
  portrait: string
}

/** The people of the scene, whom one can sign in as. */
export function usePeople() {
  const people = ref<Person[]>([])
  request({ url: '/phone/people' }).then(
    ({ data }) => Array.isArray(data) && (people.value = data),
    () => {},
  )
  return people
}
