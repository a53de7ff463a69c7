import type { Component } from 'vue'
import ChatList from './chat/index.vue'
import SplashPage from './SplashPage.vue'

/** Nearly everybody sees these first, so they come with the app. */
const there: Record<string, Component> = { 'pages/SplashPage': SplashPage, 'pages/chat/index': ChatList }

/** The page at a route. One page shows all outside services. */
export async function loadPage(route: string): Promise<Component> {
  if (there[route]) return there[route]
  // What belongs to which page is a long list, which the first one doesn't wait for.
  const { default: pages } = await import('virtual:pages')
  return (await (pages[route]?.() ?? import('./discovery/ServicePage.vue'))).default
}
