import { isRef, ref } from 'vue'
import { logAt } from './log'

interface Kind {
  type: string
  is(value: any): boolean
  /** What stands for the value in JSON; the value itself when left out. */
  write?(value: any): unknown
  read?(data: any): unknown
}

const views: { name: string; new (buffer: ArrayBuffer): ArrayBufferView }[] = [
  Int8Array,
  Uint8Array,
  Uint8ClampedArray,
  Int16Array,
  Uint16Array,
  Int32Array,
  Uint32Array,
  Float32Array,
  Float64Array,
  BigInt64Array,
  BigUint64Array,
  DataView,
]

/** The first kind that fits a value gives its record's type. */
const kinds: Kind[] = [
  { type: 'undefined', is: (v) => v === undefined, write: () => null, read: () => undefined },
  { type: 'null', is: (v) => v === null },
  { type: 'date', is: (v) => v instanceof Date, write: (v) => v.toISOString(), read: (d) => new Date(d) },
  {
    type: 'regexp',
    is: (v) => v instanceof RegExp,
    write: (v) => ({ source: v.source, flags: v.flags }),
    read: (d) => new RegExp(d.source, d.flags),
  },
  { type: 'map', is: (v) => v instanceof Map, write: (v) => [...v], read: (d) => new Map(d) },
  { type: 'set', is: (v) => v instanceof Set, write: (v) => [...v], read: (d) => new Set(d) },
  { type: 'bigint', is: (v) => typeof v === 'bigint', write: String, read: (d) => BigInt(d) },
  { type: 'symbol', is: (v) => typeof v === 'symbol', write: (v) => v.description, read: (d) => Symbol(d) },
  {
    type: 'error',
    is: (v) => v instanceof Error,
    write: (v) => ({ name: v.name, message: v.message, stack: v.stack }),
    read: (d) => Object.assign(new Error(d.message), { name: d.name, stack: d.stack }),
  },
  {
    type: 'typedarray',
    is: (v) => ArrayBuffer.isView(v),
    write: (v) => ({ constructor: v.constructor.name, buffer: [...new Uint8Array(v.buffer)] }),
    read: (d) => {
      const View = views.find((view) => view.name === d.constructor)
      if (!View) throw new Error(`unknown view ${d.constructor}`)
      return new View(Uint8Array.from(d.buffer).buffer)
    },
  },
  {
    type: 'arraybuffer',
    is: (v) => v instanceof ArrayBuffer,
    write: (v) => [...new Uint8Array(v)],
    read: (d) => Uint8Array.from(d).buffer,
  },
  { type: 'ref', is: isRef, write: (v) => v.value, read: (d) => ref(d) },
  { type: 'string', is: (v) => typeof v === 'string' },
  { type: 'number', is: (v) => typeof v === 'number' },
  { type: 'boolean', is: (v) => typeof v === 'boolean' },
  { type: 'object', is: () => true },
]

/** The text that a value is stored as, or null when it can't be written. Only its outermost kind survives. */
export function serialize(value: unknown): string | null {
  try {
    const kind = kinds.find((kind) => kind.is(value))!
    const data = kind.write ? kind.write(value) : value
    return JSON.stringify({ type: kind.type, data, timestamp: Date.now() })
  } catch (error) {
    logAt('error', __AT__, '序列化失败:', error)
    return null
  }
}

export function deserialize(text: string | null): any {
  if (!text) return null
  try {
    const { type, data } = JSON.parse(text)
    const kind = kinds.find((kind) => kind.type === type)
    return kind?.read ? kind.read(data) : data
  } catch (error) {
    logAt('error', __AT__, '反序列化失败:', error)
    return null
  }
}
