/**
 * Russian texts for the same webinar states, under the same keys.
 */
export default {
  pleaseWait: 'Ожидайте, вебинар скоро начнется',
  webinarIsOver: 'Вебинар закончен',
  webinarNotReady: 'Вебинар не начался либо уже закончен',
  thankYouForParticipating: 'Спасибо за участие',
  play: 'Смотреть',
};
