/** Features that developers and testers switch on for their own browser. */
export class FeatureStore {}
