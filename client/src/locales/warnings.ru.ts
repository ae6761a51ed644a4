/**
 * Russian notices about what an administrator did to a participant's devices and demonstrations,
 * and a warning about an old system. The `forbidden` and `allowed` texts say whether the person
 * may turn a device on, the `adminTurnedOff` ones that it was turned off. The system warning names
 * `os` and `minVersion`, both supplied by the caller.
 */
export default {
  forbiddenBroadcastAudio: 'Администратор запретил вам включать микрофон',
  forbiddenBroadcastVideo: 'Администратор запретил вам включать камеру',
  forbiddenBroadcastScreen: 'Администратор запретил вам показывать экран',
  allowedBroadcastAudio: 'Администратор разрешил вам включать микрофон',
  allowedBroadcastVideo: 'Администратор разрешил вам включать камеру',
  allowedBroadcastScreen: 'Администратор разрешил вам показывать экран',
  adminTurnedOffCamera: 'Администратор выключил вашу камеру',
  adminTurnedOffMicrophone: 'Администратор выключил ваш микрофон',
  adminTurnedOffScreenSharing: 'Администратор выключил вашу демонстрацию экрана',
  adminTurnedOffPdfDemonstration: 'Администратор выключил вашу демонстрацию PDF',
  adminTurnedOffMiroBoard: 'Администратор выключил вашу демонстрацию доски Miro',
  adminTurnedOffEmbeddedContent: 'Администратор выключил вашу демонстрацию ссылки',
  unsupportedOS: {
    msg: 'Наш сервис может работать нестабильно, если на вашем мобильном устройстве версия {{os}} ниже {{minVersion}}',
    hint: 'Рекомендуем зайти с компьютера для более комфортной работы',
    buttonText: 'Всё равно войти',
  },
};
