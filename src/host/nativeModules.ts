const modules = new Map<string, unknown>()

export function registerNativeModule(name: string, module: unknown) {
  modules.set(name, module)
}

/** undefined when this phone has no such module */
export function requireNativeModule<T = any>(name: string): T | undefined {
  return modules.get(name) as T | undefined
}
