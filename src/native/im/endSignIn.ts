import { Line } from '@/host/line'
import type { PhoneSocket } from '@/host/socket'
import type { Bye } from './protocol'

const PATIENCE = 25_000

/** Ends the sign-in of a user who has left. It goes on until the server has heard of it, whoever uses the phone. */
export function endSignIn(open: () => PhoneSocket, token: string) {
  const line: Line<Bye, unknown> = new Line(
    {
      open,
      trying() {},
      opened: () => line.send({ t: 'bye', token }),
      heard: () => line.stop(),
      lost() {},
    },
    PATIENCE,
  )
  line.start()
}
