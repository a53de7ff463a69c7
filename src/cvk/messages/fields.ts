/*
 * Builds content classes from tables that say where a field travels in the payload and which Kind
 * reads and writes it. The helpers whole and keyIn make the table entries, withFields turns a
 * table into encode and decode, and contentOf adds the type code and the constructor's arguments.
 * Fields that share a Place are gathered into one JSON object, and long values are handled in the
 * JSON text itself, because a JavaScript number can't hold them exactly.
 */
import { legibly } from '@/base/legible'
import { fromBase64, toBase64 } from '../base64'
import { numberizeLongField, stringifyLongField } from '../long'
import type { ReceivedPayload } from '../model/MessagePayload'
import type { Kind } from './kinds'
import { MessageContent } from './MessageContent'

type Part = 'searchableContent' | 'pushContent' | 'content' | 'binaryContent' | 'extra'
type MediaPart = 'mediaType' | 'remoteMediaUrl' | 'localMediaPath'

/** A part of the payload that holds a JSON object. */
interface Place {
  part: Part
  base64?: true
  /** A payload without it is sound; elsewhere it fails to decode. */
  mayMiss?: true
}

/** Where a content's field travels: in a part of the payload of its own, or under a key of a JSON object. */
interface Field<T> {
  kind: Kind<T>
  part?: Part | MediaPart
  place?: Place
  key?: string
}

export function whole<T>(part: Part | MediaPart, kind: Kind<T>): Field<T> {
  return { kind, part }
}

function keyIn(place: Place) {
  return <T>(key: string, kind: Kind<T>): Field<T> => ({ kind, place, key })
}

/**
 * A place is recognised by identity: keys made by the same helper land in one object. key and
 * maybeKey are separate places in the same part, so mixing them in a table would make the second
 * overwrite the first.
 */
export const key = keyIn({ part: 'binaryContent', base64: true })
export const maybeKey = keyIn({ part: 'binaryContent', base64: true, mayMiss: true })
export const contentKey = keyIn({ part: 'content' })
export const maybeContentKey = keyIn({ part: 'content', mayMiss: true })
export const extraKey = keyIn({ part: 'extra', mayMiss: true })

export type Fields = Record<string, Field<any>>
/**
 * Strips the readonly that the const type parameter of contentOf puts on the table, so that fields
 * can be assigned.
 */
export type Values<F extends Fields> = { -readonly [K in keyof F]: F[K] extends Field<infer T> ? T : never }
type Constructor<T> = new (...args: any[]) => T

/** Adds fields to a class of contents, which then encodes and decodes them as the table says. */
export function withFields<B extends Constructor<MessageContent>, F extends Fields>(Base: B, fields: F) {
  const entries: [string, Field<any>][] = Object.entries(fields)
  const wholes = entries.filter(([, field]) => field.part)
  const places = [...new Set(entries.flatMap(([, field]) => field.place ?? []))].map((place) => {
    const keyed = entries.filter(([, field]) => field.place === place)
    return {
      place,
      keyed,
      longKeys: keyed.filter(([, field]) => field.kind.long).map(([, field]) => field.key!),
    }
  })

  class WithFields extends (Base as Constructor<MessageContent>) {
    [field: string]: any

    constructor(...values: any[]) {
      super(...values)
      // Comes after super, so an initial value replaces whatever the base class set under that
      // name.
      for (const [name, field] of entries) this[name] = field.kind.initial
    }

    override encode() {
      const payload = super.encode()
      for (const [name, field] of wholes) {
        if (this[name] !== undefined) Object.assign(payload, { [field.part!]: field.kind.write(this[name]) })
      }
      for (const { place, keyed, longKeys } of places) {
        const object: Record<string, unknown> = {}
        for (const [name, field] of keyed) {
          if (this[name] !== undefined) object[field.key!] = field.kind.write(this[name])
        }
        // The longs are turned into bare numbers in the finished text, giving
        // {"u":9007199254740993} with all its digits.
        const json = longKeys.reduce(numberizeLongField, JSON.stringify(object))
        // Leaves the part out when no field was set; a place that may not miss is sent as {}
        // instead.
        if (place.mayMiss && json === '{}') continue
        payload[place.part] = place.base64 ? toBase64(json) : json
      }
      return payload
    }

    override decode(payload: ReceivedPayload) {
      super.decode(payload)
      for (const [name, field] of wholes) this[name] = field.kind.read(payload[field.part!])
      for (const { place, keyed, longKeys } of places) {
        const coded = payload[place.part]
        // The fields of a skipped place keep the values they already have.
        if (place.mayMiss && !coded) continue
        const json = place.base64 ? fromBase64(coded!) : coded!
        // Longs are quoted before parsing, since JSON.parse would round 9007199254740993 to end in
        // 2.
        const object = JSON.parse(longKeys.reduce(stringifyLongField, json), legibly)
        for (const [name, field] of keyed) this[name] = field.kind.read(object[field.key!])
      }
    }
  }

  return WithFields as unknown as new (...args: ConstructorParameters<B>) => InstanceType<B> & Values<F>
}

type ContentClass<F extends Fields, Order extends readonly (keyof F)[], M> = new (
  ...values: { [I in keyof Order]?: Values<F>[Order[I]] }
) => M & Values<F>

/** A class of contents from its code, its fields and the order in which its constructor takes them. */
export function contentOf<
  const F extends Fields,
  const Order extends readonly (keyof F)[],
  M extends MessageContent = MessageContent,
>(type: number, fields: F, order: Order, Base = MessageContent as Constructor<M>) {
  class Content extends (withFields(Base, fields) as Constructor<MessageContent>) {
    [field: PropertyKey]: any

    constructor(...values: any[]) {
      super(type)
      order.forEach((name, i) => {
        // Has to follow super, which sets the initial values. An argument left out or undefined
        // keeps the initial value.
        if (values[i] !== undefined) this[name] = values[i]
      })
    }
  }
  return Content as unknown as ContentClass<F, Order, M>
}
