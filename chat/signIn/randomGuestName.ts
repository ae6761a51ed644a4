/** "autumn_waterfall" */
export const randomGuestName = () => `${pick(adjectives)}_${pick(nouns)}`;

/**
 * Math.random() stays below 1, so the index stays within the list: of 4 words a draw of 0.99 gives
 * 3.96, which is rounded down to 3, the last one.
 */
const pick = (words: readonly string[]) => words[Math.floor(Math.random() * words.length)]!;

/**
 * Each piece but the last ends with a space; without it "patient" and "twilight" would become one
 * word. A word that stands in a list twice is drawn twice as often.
 */
const adjectives = (
  'autumn hidden bitter misty silent empty dry dark summer icy delicate quiet white cool spring winter patient ' +
  'twilight dawn crimson wispy weathered blue billowing broken cold damp falling frosty green long late lingering ' +
  'bold little morning muddy old red rough still small sparkling throbbing shy wandering withered wild black young ' +
  'holy solitary fragrant aged snowy proud floral restless divine polished ancient purple lively nameless'
).split(' ');

const nouns = (
  'waterfall river breeze moon rain wind sea morning snow lake sunset pine shadow leaf dawn glitter forest hill cloud ' +
  'meadow sun glade bird brook butterfly bush dew dust field fire flower firefly feather grass haze mountain night ' +
  'pond darkness snowflake silence sound sky shape surf thunder violet water wildflower wave water resonance sun wood ' +
  'dream cherry tree fog frost voice paper frog smoke star'
).split(' ');
