export const RELAY_FAILED =
  'The client could not prove a matching data exchange through selected relay pairs. Local connections closed; provider cleanup may be unconfirmed. Short-lived credentials expire within 60 seconds of issuance.'

export const RELAY_CANCELLED =
  'Relay check cancelled. Local connections closed; provider cleanup may be unconfirmed. Credentials expire within 60 seconds of issuance.'
