import type { Component } from 'vue'
import pages from 'virtual:pages'
import './chat/index.vue' // nearly everybody sees it first, so it comes with the app
import SplashPage from './SplashPage.vue'

/** The page at a route; one that isn't there yet says so. */
export async function loadPage(route: string): Promise<Component> {
  if (route === 'pages/SplashPage') return SplashPage
  return (await fetched(pages[route] ?? (() => import('./PlaceholderPage.vue')))).default
}

/** A browser never asks again for a module that once didn't come, unless it has another address. */
async function fetched<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  } catch (error) {
    const [file] = /https?:\S+\.js/.exec(String(error)) ?? []
    if (!file) throw error
    return import(/* @vite-ignore */ `${file}?again=${Date.now()}`)
  }
}
