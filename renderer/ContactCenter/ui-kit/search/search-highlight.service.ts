/*
 * Offers the functions of the search model as fields of an injectable service. They are the same
 * functions and keep no state, so results depend only on the arguments.
 */
import { Service } from '@angular/core';
import {
  getFinalSearchString,
  getTransformTextIndex,
  isTransformText,
  transformSwapText,
  transformText,
} from './search-highlight.model';

/** Highlights matches for screens that bind the markup themselves. */
@Service()
export class SearchHighlightService {
  readonly getFinalSearchString = getFinalSearchString;
  readonly transformText = transformText;
  readonly transformSwapText = transformSwapText;
  readonly getTransformTextIndex = getTransformTextIndex;
  readonly isTransformText = isTransformText;
}
