import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, MwTableRow, Table, TableHeadings } from '#design/table/table.tsx'
import { Meta, Note, Text } from '#design/type/text.tsx'
import type { PreviewSheet } from './preview-sheet.ts'
import { pageLabel, type SheetChoices, type SheetView, sheetView } from './sheet-view.ts'

/** One sheet of a spreadsheet, in pages and with a filter. */
export function SheetTable({ sheet }: { readonly sheet: PreviewSheet }) {
  const [choices, setChoices] = useState<SheetChoices>({ headings: true, query: '', page: 0 })
  const view = sheetView(sheet, choices)
  return (
    <MwStack gap={3}>
      <Input
        type="search"
        aria-label={`Filter rows in ${sheet.name}`}
        placeholder="Filter rows"
        value={choices.query}
        onValueChange={query => setChoices({ ...choices, query, page: 0 })}
      />
      <Field>
        <MwRow gap={2}>
          <Checkbox
            checked={choices.headings}
            onCheckedChange={headings => setChoices({ ...choices, headings: headings === true, page: 0 })}
          >
            <MwCheckboxIndicator />
          </Checkbox>
          <MwFieldLabel>First row is headings</MwFieldLabel>
        </MwRow>
      </Field>
      <Meta as="p" role="status">
        {view.status}
      </Meta>
      {view.rows.length > 0 ? (
        <Rows name={sheet.name} view={view} />
      ) : (
        <Note>{view.isFiltered ? 'No matching rows.' : 'This sheet has no data rows.'}</Note>
      )}
      {view.lastPage > 0 && (
        <MwRow gap={2}>
          <Text variant="metadata">{pageLabel(view)}</Text>
          <SmallButton disabled={view.page === 0} onClick={() => setChoices({ ...choices, page: view.page - 1 })}>
            Previous
          </SmallButton>
          <SmallButton
            disabled={view.page === view.lastPage}
            onClick={() => setChoices({ ...choices, page: view.page + 1 })}
          >
            Next
          </SmallButton>
        </MwRow>
      )}
    </MwStack>
  )
}

const Rows = ({ name, view }: { readonly name: string; readonly view: SheetView }) => (
  <Table wide truncate aria-label={`${name} rows`}>
    <TableHeadings>
      {view.columns.map((column, index) => (
        <MwTableHead key={index} title={column}>
          {column}
        </MwTableHead>
      ))}
    </TableHeadings>
    <MwTableBody>
      {view.rows.map((row, number) => (
        <MwTableRow key={number}>
          {view.columns.map((_, index) => (
            <MwTableCell key={index} title={row[index]}>
              {row[index]}
            </MwTableCell>
          ))}
        </MwTableRow>
      ))}
    </MwTableBody>
  </Table>
)
