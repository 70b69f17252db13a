import type { Message } from '#modules/message/data.ts'

/** The GIF of a message. Its pictures are asked of the provider when it is shown. */
export type MessageGif = NonNullable<Message['gif']>
