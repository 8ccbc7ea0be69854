import { HttpContextToken } from '@angular/common/http';

/** Set this in a request's context to send the request with the access token. */
export const REQUIRES_AUTH = new HttpContextToken(() => false);
