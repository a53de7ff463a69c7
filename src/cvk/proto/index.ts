/*
 * Joins the connection state and the operations into one object and starts the module.
 * Object.assign writes into bridge itself, so proto and bridge are the same object, and a field
 * set through one is seen through the other. init has to run before the app relies on the status
 * or on events.
 */
import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { nativeEvents } from '@/host/events'
import { requireNativeModule } from '@/host/nativeModules'
import type { PersistFlag } from '../messages'
import { type AnyContentClass, messageConfig } from '../messages/registry'
import { ConnectionStatusConnected } from '../model/ConnectionStatus'
import { bridge, native } from './bridge'
import { onNotification } from './notifications'
import { operations } from './operations'

/** The one way to the IM module: how the app stands to it, and what it can be asked. */
export const proto = Object.assign(bridge, operations, {
  /** Called once, before anything else. */
  init() {
    native('initProto')
    reportCrashes()
    nativeEvents.on('cvk-event', onNotification)
    // The module may have a status already. Without this one the app would stay at Connecting, and
    // raise would drop events, until the next change.
    bridge.connectionStatus = operations.getConnectionStatus()
    bridge.isLogined = bridge.connectionStatus === ConnectionStatusConnected
    // Covers the kinds of message that are registered by now; those that come later tell the
    // module themselves in registerMessageContent.
    for (const { type, flag } of messageConfig.MessageContents) native('registerMessageFlag', [type, flag])
  },
  registerMessageContent(name: string, flag: PersistFlag, type: number, contentClazz?: AnyContentClass) {
    // Both sides have to know the type: the registry here to read such messages, the module to
    // learn its flag.
    messageConfig.registerMessageContent(name, flag, type, contentClazz)
    native('registerMessageFlag', [type, flag])
  },
})

function reportCrashes() {
  // Crash reports are an extra. A phone without that module skips them, and a failure is only
  // logged, so the rest of init still runs.
  try {
    requireNativeModule('crash-report')?.init(Config.buglyId, (answer: unknown) =>
      logAt('log', __AT__, 'crash report', answer),
    )
  } catch (error) {
    logAt('error', __AT__, '崩溃上报初始化失败:', error)
  }
}
