/*
 * Describes a failed call for the report: how long it took, its status and, for the paths in the
 * table, some of its parameters. The type is that of the value the caller gave, while the rest is
 * read from the normalised body. Values pass a filter that replaces free text with a placeholder.
 */
import type { RequestBody } from './sign'

// For these calls a failure report also tells what was asked for, as far as that says nothing about a person.
const RequestDiagnosticFields: Record<string, string[]> = {
  '/api/product/yw/idiom/pk/loading': ['grade_id'],
  '/api/teach/classroom/query': ['code'],
  '/api/teach/students/get': ['class_code'],
  '/api/product/yw/article/item/get': ['id'],
  '/api/product/yw/article/catalog/get': ['chapter_id'],
  '/api/product/yw/words/get': ['book_id', 'chapter_id', 'article_id'],
  '/api/product/yw/book/word/chapters/get': ['book_id'],
  '/api/product/yw/study/report/query': ['date'],
  '/api/product/yw/poem/challenge/records': ['grade_id', 'page'],
  '/api/product/yw/poem/challenge/record/dates': ['grade_id'],
  '/api/rdx/chapter/catalogs': ['book_id', 'chapter_id', 'tag_id'],
  '/api/rdx/chapter/documents': ['stage_id', 'subject_id', 'book_id', 'chapter_id', 'tag_id', 'page'],
  '/api/rdx/zone/documents': ['stage_id', 'subject_id', 'book_version_id', 'grade_id', 'term', 'column_id', 'page'],
  '/api/product/user/point/convert/usable': ['record_id'],
}

/**
 * A type of `null` or `undefined` with `sent` false shows that the caller had no value to give.
 */
interface FieldDiagnostics { type: string, sent: boolean, length?: number, value?: unknown }

export interface RequestDiagnostics {
  durationMs: number
  statusCode?: number
  fields?: Record<string, FieldDiagnostics>
}

/**
 * The time can't fall below 0, even if the device's clock is set back during the call. Without an
 * answer `statusCode` is left out.
 */
export function buildRequestDiagnostics(path: string, params: RequestBody, body: RequestBody, elapsedMs: number, statusCode?: number): RequestDiagnostics {
  // Only the table's own entries count, not names that each object inherits.
  const names = Object.hasOwn(RequestDiagnosticFields, path) ? RequestDiagnosticFields[path] : undefined
  return {
    durationMs: Math.max(0, elapsedMs),
    ...(statusCode !== undefined && { statusCode }),
    ...(names && { fields: Object.fromEntries(names.map(name => [name, describeField(name, params[name], body)])) }),
  }
}

function describeField(name: string, given: unknown, body: RequestBody): FieldDiagnostics {
  // NaN has the type `number` but was dropped from the body, so it isn't sent.
  const sent = Object.hasOwn(body, name)
  const field: FieldDiagnostics = { type: given === null ? 'null' : typeof given, sent }
  if (!sent) return field
  const value = body[name]
  // Class codes let one join a class: only their length is told.
  if (name === 'code' || name === 'class_code') return typeof value === 'string' ? { ...field, length: value.length } : field
  return { ...field, value: harmlessValue(name, value) }
}

function harmlessValue(name: string, value: unknown): unknown {
  if (typeof value === 'number' && Number.isFinite(value)) return value
  if (typeof value !== 'string') return '(non-numeric)'
  // Spaces alone end here too, since the body was trimmed.
  if (value === '') return '(empty)'
  // '-3.5' passes, '1e5' doesn't.
  const numeric = value.length <= 32 && /^-?\d+(\.\d+)?$/.test(value)
  const date = name === 'date' && /^\d{4}-\d{2}-\d{2}$/.test(value)
  return numeric || date ? value : '(non-numeric)'
}
