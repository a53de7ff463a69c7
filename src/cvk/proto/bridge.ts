import { Emitter, type Values } from '@/base/emitter'
import { requireNativeModule } from '@/host/nativeModules'
import { callNative, type Callbacks, type NativeImClient } from '@/native/im/coding'
import type { OperationName } from '@/native/im/operations'
import { longToString } from '../long'
import { MessageContent } from '../messages/MessageContent'
import { ConnectionStatusConnected, ConnectionStatusConnecting } from '../model/ConnectionStatus'
import { type ClientEvents, EventType } from '../model/EventType'

/** How the app stands to the IM module. */
export const bridge = {
  /** the last status that was published */
  connectionStatus: ConnectionStatusConnecting as number,
  /** empty while nobody is signed in */
  userId: '',
  /** whether there has been a connection since the app started */
  isLogined: false,
  /** The next Connected waits until what was missed over a long absence has been asked for. */
  needPreloadDefaultData: false,
}

export function native(name: OperationName, values: unknown[] = [], callbacks?: Callbacks) {
  const client = requireNativeModule<NativeImClient>('im-client')
  if (!client) throw new Error('This phone has no IM module')
  return callNative(client, name, values.map(plain), callbacks)
}

function plain(value: any) {
  if (value instanceof MessageContent) return value.encode()
  return typeof value?.low === 'number' ? longToString(value) : value
}

/** The events of `EventType`, for the app. */
export const eventEmitter = new Emitter<ClientEvents>()

const always: string[] = [EventType.ConnectionStatusChanged, EventType.UserOnlineEvent]

/** Tells what the server sent. Before Connected it is dropped: the app then reads everything anew. */
export function raise<Name extends keyof ClientEvents>(event: Name, ...values: Values<ClientEvents, Name>) {
  if (always.includes(event) || bridge.connectionStatus === ConnectionStatusConnected) {
    eventEmitter.emit(event, ...values)
  }
}

/** Tells what the signed-in user did on this phone, which shows at once, also without a connection. */
export function raiseOwn<Name extends keyof ClientEvents>(
  event: Name,
  ...values: Values<ClientEvents, Name>
) {
  if (bridge.userId) eventEmitter.emit(event, ...values)
}
