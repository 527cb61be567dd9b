import { RequestFailure } from '../../core/server/requests';

/** For a record that is asked for by its id: an empty answer fails like an id that the server doesn't know. */
export function existing<Details>(record: Details | null | undefined): Details {
  if (!record) throw new RequestFailure(404, 'Not Found');
  return record;
}
