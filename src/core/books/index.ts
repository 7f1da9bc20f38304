/*
 * Creates the catalog that importers share, along with its loaded data.
 */
import { reporter } from '../services'
import { StagebookLoader, TextbookCatalog } from './catalog'

export const textbookCatalog = new TextbookCatalog(StagebookLoader, reporter)
