import type { Component } from 'vue'
import ChatList from './chat/index.vue'
import SplashPage from './SplashPage.vue'

/** Nearly everybody sees these first, so they come with the app, and a chat next, so it waits for no list of pages. */
const first: Record<string, () => Component | Promise<Component>> = {
  'pages/SplashPage': () => SplashPage,
  'pages/chat/index': () => ChatList,
  'pages/conversation/ConversationPage': async () =>
    (await import('./conversation/ConversationPage.vue')).default,
}

/** The page at a route. One page shows all outside services. */
export async function loadPage(route: string): Promise<Component> {
  if (first[route]) return first[route]()
  // What belongs to which page is a long list, which the first one doesn't wait for.
  const { default: pages } = await import('virtual:pages')
  return (await (pages[route]?.() ?? import('./discovery/ServicePage.vue'))).default
}
