import { HttpContextToken } from '@angular/common/http';

/** Set this in the context of a request to send it with the access token. */
export const REQUIRES_AUTH = new HttpContextToken(() => false);
