/*
 * Calculates live figures about incoming calls from the journal on every request, without storing
 * anything. The calls are narrowed down in steps: those that ended in the last hour, then the
 * answered ones, and separately the ones within the requested period. All figures are calculated,
 * but the answer contains just the requested types.
 */
import { json } from '../http/router.ts';
import { listOf, oneOf, readQuery, text, wholeText } from '../http/shape.ts';
import { timesOf } from '../scenario/call-times.ts';
import { type Call, type Communication } from '../scenario/journal.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

type Figure = 'MisedCallsOnHour' | 'AverageWaitingTime' | 'ServiceLevel';
const figure = oneOf<Figure>('MisedCallsOnHour', 'AverageWaitingTime', 'ServiceLevel');

/**
 * Infinity makes an unanswered call miss every threshold, so it lowers the service level. It must
 * stay out of sums, which is why the average uses answered calls alone.
 */
const timeUntilAnswer = (call: Call): number => (call.answeredAt ? timesOf(call).wait : Infinity);

/**
 * A call that hasn't ended has no time and doesn't count.
 */
const isInLastMinutes = (time: Date | null, minutes: number): boolean =>
  time !== null && time.getTime() > Date.now() - minutes * 60_000;

/** If `count` is 0, the service sends the string "NaN", because JSON can't contain a real NaN. */
const ratio = (sum: number, count: number): number | 'NaN' => (count > 0 ? sum / count : 'NaN');

/**
 * The period is applied to the calls of the last hour, so a value above 60 minutes has the same
 * effect as 60.
 */
function calculateFigures(entries: Communication[], thresholdInSec: number, periodInMin: number) {
  const callsOfLastHour = entries.filter(
    (entry): entry is Call =>
      entry.kind === 'call' && entry.origin === 'incoming' && isInLastMinutes(entry.endedAt, 60),
  );
  const answeredCalls = callsOfLastHour.filter(({ answeredAt }) => answeredAt);
  const callsOfPeriod = callsOfLastHour.filter(({ endedAt }) =>
    isInLastMinutes(endedAt, periodInMin),
  );
  const totalWait = answeredCalls.reduce((sum, call) => sum + timeUntilAnswer(call), 0);
  const callsAnsweredInTime = callsOfPeriod.filter(
    (call) => timeUntilAnswer(call) <= thresholdInSec,
  );
  // Suppose four calls ended within both periods, three of them answered after 10, 20 and 60
  // seconds, and the threshold is 20. Then one call is missed, the average wait is 90 / 3 = 30,
  // and the service level is 2 * 100 / 4 = 50 percent.
  return {
    MisedCallsOnHour: callsOfLastHour.length - answeredCalls.length,
    AverageWaitingTime: ratio(totalWait, answeredCalls.length),
    ServiceLevel: ratio(callsAnsweredInTime.length * 100, callsOfPeriod.length),
  } satisfies Record<Figure, unknown>;
}

/** Serves the supervisors' statistics: missed calls, waiting time and service level. */
export function addStatisticsRoutes(service: Service): void {
  const path = `${endpoints.statisticsApiBaseUrl}/api/supervisor/statistics`;
  addRoute(service, 'GET', path, (request) => {
    const { serviceLevelThreshold, serviceLevelPeriodInMin } = readQuery(request, {
      types: text, // Can occur several times, so all its values are read below.
      serviceLevelThreshold: wholeText,
      serviceLevelPeriodInMin: wholeText,
    });
    const types = listOf(figure)(request.query.getAll('types'), 'query.types');
    const figures = calculateFigures(
      service.scenario.journal.all(),
      serviceLevelThreshold,
      serviceLevelPeriodInMin,
    );
    // A type that is requested twice appears once, because equal keys collapse.
    const Statistics = Object.fromEntries(types.map((type) => [type, figures[type]]));
    return json({ Statistics });
  });
}
