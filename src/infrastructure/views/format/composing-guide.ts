/** Tells an agent how to compose a view. Its rules are those that views are checked by and run with. */
export const composingGuide = `# Layout

Compose parts of the catalog, rooted at the component "root". Only what can be reached through the children of root's layout is drawn; a component that is merely listed is not.

The workspace already shows the view's title, how fresh its data are, and the refresh control. Don't repeat titles, live status texts or names of bindings in headings, captions and footers, but keep what says scope, truncation and errors. One collection is best a direct Table or Stack; use a Card for a meaningful group.

A Graph selects ids of the project's resources, from the list of graph resources that you are given. Leave out nodeIds to show the whole authorized graph. Its onSelect sends graph_select and its onOpen graph_open, both without context: the project supplies nodeId. They only navigate. Never list them in actions, and never expect a selected resource to change what a source reads or what a form reviews.

# Readings

Bind live data under /sources/<id>/data and /sources/<id>/checkedAt. Readings come from a refresh: never write results into the view. A source names the nodeId of a saved resource, never the provider's own id. Give each source a label that people understand.

A source that needs a selection or a query first has load "on-demand". Its input may be empty until a read action supplies it. Opening or refreshing the view passes it over until then; afterwards a refresh repeats the last successful selection.

Only live samples with tableAvailable true have /sources/<id>/table/headers and /sources/<id>/table/rows. Bind a Table's columns and rows to these two paths of one source. File listings have no table.

To show chosen fields in a chosen order, declare a projection on the source and bind the rows to /sources/<id>/projections/<projectionId>. Give each column a label and the key of a projected field. Lists, LogView lines and Chart data read projections too.

- Activity: project /events, with the time from /timestamp as datetime, the level from /level and the text from /message.
- Releases: project /history.
- Files: project /objects, with key from /key and size from /size, into the columns Name (key) and Size (size).
- Usage: metrics are totals of the app for a billing month, or amounts stored now. Show each with its unit, scope and reason. They don't measure one resource, and are no trend, error rate, latency or health check. Never chart different units together: use separate Stats or a labelled table.

Take field names from the live sample, and read the real columns of a database before you choose table, sortColumn and sortDirection for its inspect input.

Formats of projected fields: datetime takes Unix milliseconds or a date text, datetime-seconds only what the operation documents as Unix seconds, list only an array of plain values. Values stay ISO texts; also set format datetime on a Table's date column, and people read a local time. An invalid date is an error, never "no expiry". Set optional only for a field that the returned schema marks as optional. Nested objects and arrays need projections of their own. Errors appear under /sources/<id>/projectionErrors/<projectionId>: show them.

A groupCount counts the loaded page only, such as rows by their category. Label this scope, keep pagination and truncation visible, and never copy counts into the view.

Presence flags say what the current reading holds. Bind a component's visible to /sources/<id>/presence/<flag>, and a finding disappears with its cause. Use information Callouts for general advice. In an automatic workspace, a success, warning or destructive finding needs such a live condition.

# Pages of results

/sources/<id>/input holds what the last successful read was given. It outlives pending and failed reads, and holds no unsent edits. A Next page button takes filters and limit from there, and the cursor from the same reading; bind its enabled to the returned has-more boolean, or to a presence flag on the continuation token where there is no such boolean. Apply and First page buttons take the form's values and leave the cursor out. Choosing another table sends an offset of 0. Keep cursors out of form fields. No continuation doesn't prove that a listing is complete.

# Forms

Inputs, and the picked of a Choice, bind to /form/<name> only. Every field that is bound needs an initial value in form, or a mapping in formSource. Never put credentials there. Fields are plain values: build a nested input in the action's context, and never put JSON into a text field.

Use a NumberInput for numbers, with min, max and step of the operation's schema, and a number or null as the initial value: an empty optional number is null, not 0. Set required where null is refused, and leave the key out of the context unless there is a valid number.

Private text is sensitive, multiline where it is long, and starts blank. What a query asks or gives is never saved in a view.

To look up one item, use an on-demand source, a separate blank Input, and formSource.lookup with the path of the item's own id. An edited lookup clears its reading and its review. A fresh read fills the read-only fields for identity and fingerprint. Refreshing the same item changes the form only after "Reload form".

To edit a file, read it with the capability files.readText in an on-demand source, and save with files.saveText in an action on that source. A Table's rowAction opens a file with the row's key in its context. Map the edited text, key and expectedEtag in formSource, the last two readOnly, under the capability's exact input names. Mapped fields have no saved default, and read-only fields no control.

# Actions

A Button, or a Table's rowAction, names an action of the view, and its context carries the input. Relative bindings in a rowAction read the row ("0" is the first cell of an array); absolute ones read the view's data. An action gets only what its context names.

- An action with nothing but its source reads it again. A context that isn't empty is the complete input of that read: no provider ids, no other operation, no unknown fields. An empty one repeats the last successful selection, as "Refresh view" does. Reopening the view goes back to the saved input.
- An action with "action" or "capability" runs that operation; a person reviews it first when it changes something. Before you compose, read what the resource offers: its actions, and its capabilities with their versions, effects and schemas. Never make up a version, and never run a command that was only discovered.
- A source with operation "capability" reads a read capability; "execute" reads a read-only action. A change is always an action, never a source.
- A reviewed capability that returns data names an "action-result" source on the same resource in resultSourceId. That source has an empty input and projections, and is never read by itself. A search stays such an action, and is not tried again by itself.
- An action with export "json" downloads the reading that is loaded. Label its Button "Export current reading", say beside it that other pages and the contents of files aren't included, and leave its context empty.

A view holds layout, bindings and initial inputs. It never holds copied results or credentials.`
