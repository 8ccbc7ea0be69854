import { Component } from '@angular/core';

/** For routes that must name a component and have nothing to show. */
@Component({ selector: 'app-null', template: '' })
export class NullComponent {}
