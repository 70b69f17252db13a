import { numberedName } from '#modules/bot/numbered-name.ts'
import { errorCode } from '#src/records/record-errors.ts'

/** The most names that are tried. */
const MAX_NAMES = 50

/** Makes a bot under the name, or with a number after it when there is one of that name already. */
export async function underFreeName<Made>(name: string, make: (name: string) => Promise<Made>): Promise<Made> {
  for (let number = 1; ; number++) {
    try {
      return await make(number === 1 ? name : numberedName(name, number))
    } catch (error) {
      if (errorCode(error) !== 'NAME_TAKEN' || number === MAX_NAMES) throw error
    }
  }
}
