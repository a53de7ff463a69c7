import type { Component } from 'vue'
import pages from 'virtual:pages'
import { fetched } from '@/base/fetched'
import './chat/index.vue' // nearly everybody sees it first, so it comes with the app
import SplashPage from './SplashPage.vue'

/** The page at a route; one that isn't there yet says so. */
export async function loadPage(route: string): Promise<Component> {
  if (route === 'pages/SplashPage') return SplashPage
  return (await fetched(pages[route] ?? (() => import('./PlaceholderPage.vue')))).default
}
