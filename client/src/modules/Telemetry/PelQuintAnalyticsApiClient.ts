/** The client of the analytics and log API. */
export class PelQuintAnalyticsApiClient {}

export const pelQuintAnalyticsApiClient = new PelQuintAnalyticsApiClient();
