import { Component } from '@angular/core';

/** An empty component for routes that only redirect. */
@Component({ selector: 'app-null', template: '' })
export class NullComponent {}
