import type { Component } from 'vue'
import { logAt } from '@/base/log'
import type { Page } from './page'
import { readUrl } from './url'

type LoadPage = (route: string) => Promise<Component>

let bring: LoadPage
const loaded = new Map<string, Component>()

export const takeCodeFrom = (load: LoadPage) => void (bring = load)

/** Fetches a page's code, so that opening it shows it at once. */
export async function preparePage(url: string) {
  await load(readUrl(url).route)
}

export async function loadPage(page: Page) {
  page.view.failed = false
  page.view.component = loaded.get(page.route)
  if (page.view.component) return
  try {
    page.view.component = await load(page.route)
  } catch (error) {
    logAt('error', __AT__, `${page.route} 加载失败:`, error)
    page.view.failed = true
  }
}

async function load(route: string) {
  const known = loaded.get(route)
  if (known) return known
  const component = await bring(route)
  loaded.set(route, component)
  return component
}
