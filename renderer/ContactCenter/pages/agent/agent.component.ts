import { Component } from '@angular/core';

@Component({ selector: 'app-agent', template: `<h1>Interactions</h1>` })
export class AgentComponent {}
