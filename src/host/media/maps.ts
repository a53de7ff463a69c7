import { Config } from '@/base/config'
import { request } from '../http'

export interface Spot {
  longitude: number
  latitude: number
}

export interface Place extends Spot {
  name: string
  address: string
}

/** The address of a map's picture with a marker in its middle. Whoever serves the maps adds the key to them. */
export function mapPicture({ longitude, latitude }: Spot, { zoom = 14, size = '400*200' } = {}) {
  const spot = `${longitude},${latitude}`
  const query = { location: spot, zoom: `${zoom}`, size, scale: '2', markers: `mid,,A:${spot}` }
  return `${Config.MAP_SERVER}/v3/staticmap?${new URLSearchParams(query)}`
}

/** Named places, the nearest to a spot first; without one those of the whole country that the keywords fit. */
export async function findPlaces(
  around: Spot | undefined,
  keywords: string,
  signal: AbortSignal,
): Promise<Place[]> {
  const location = around && `${around.longitude},${around.latitude}`
  const { status, data } = await request({
    url: `${Config.MAP_SERVER}/v3/place/${around ? 'around' : 'text'}`,
    query: { location, keywords },
    signal,
  })
  if (status !== 200 || !Array.isArray(data?.pois)) throw new Error(`No places came back: ${status}`)
  return data.pois.map(readPlace)
}

function readPlace({ name, address, location }: { name: string; address: string; location: string }): Place {
  const [longitude, latitude] = location.split(',').map(Number)
  return { name, address, longitude: longitude!, latitude: latitude! }
}
