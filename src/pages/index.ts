import type { Component } from 'vue'
import pages from 'virtual:pages'
import { fetched } from '@/base/fetched'
import './chat/index.vue' // nearly everybody sees it first, so it comes with the app
import SplashPage from './SplashPage.vue'

/** One page shows all outside services. */
const SERVICES = /^pages\/discovery\/(Shop|AI|Video|Game|Community|Activity|News)Page$/

/** The page at a route; one that isn't there yet says so. */
export async function loadPage(route: string): Promise<Component> {
  if (route === 'pages/SplashPage') return SplashPage
  const shared = SERVICES.test(route) ? () => import('./discovery/ServicePage.vue') : undefined
  return (await fetched(pages[route] ?? shared ?? (() => import('./PlaceholderPage.vue')))).default
}
