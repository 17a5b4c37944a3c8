import { type AgreementType, agreementLink } from './agreements'

const frame = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })

const sheetHeight = 398
const ink = 0xff333333
const faint = 0xff999999
const gold = 0xffd89b3d
const button = 'assets/images/login/login_btn_bg.webp'
const agreement = (type: AgreementType) => {
  const { text, page } = agreementLink(type)
  return [text, page]
}

/**
 * The look of the carrier's page, under the names that its makers gave. Lengths are points, colours ARGB. What is
 * null keeps the maker's look.
 */
export function oneTapPage(screenWidth: number, screenHeight: number) {
  return {
    frame: frame(0, screenHeight - sheetHeight, screenWidth, sheetHeight),
    isNavHidden: false,
    navColor: 0,
    navTitle: '',
    navTitleColor: 0,
    navTitleFontSize: null,
    navTitleFontWeight: 0.4,
    navBackImage: 'assets/images/sso_close.webp',
    navBackImageframe: frame(screenWidth - 40, 0, 20, 20),
    backgroundImage: null,
    backgroundImageContentMode: null,
    alertBlurViewColor: 0xff000000,
    alertBlurViewAlpha: 0.5,
    contentViewColor: 0xffffffff,
    contentViewAlpha: 1,
    alertCornerRadiusArray: null,
    isAlertTitleHidden: false,
    alertTitle: null,
    alertTitleFontSize: null,
    alertTitleFontWeight: 0.4,
    alertCloseImage: null,
    isAlertCloseItemHidden: false,
    alertTitleBarHeight: null,
    logoImage: null,
    isLogoHidden: true,
    slogan: null,
    sloganColor: 0xfff44336,
    sloganFontSize: 15,
    sloganFontWeight: 400,
    isSloganHiden: false,
    sloganFrame: frame(0, 8, screenWidth, 21),
    numberColor: ink,
    numberFontSize: 23,
    numberFontWeight: 500,
    numberFrame: frame((screenWidth - 131) / 2, 46, 131, 35),
    loginBtnText: '登录',
    loginBtnTextColor: ink,
    loginBtnTextFontSize: 14,
    loginBtnTextFontWeight: 500,
    loginBtnBgImgs: [button, button, button],
    loginBtnFrame: frame(0, 115, screenWidth, 48),
    checkBoxImgs: ['assets/images/vip/vip_cb_checked.webp', 'assets/images/vip/vip_cb_unchecked.webp'],
    isCheckBoxChecked: false,
    isCheckBoxHidden: false,
    checkBoxWH: null,
    checkBoxVerticalCenter: false,
    privacyOne: agreement('privacy'),
    privacyTwo: agreement('user'),
    privacyThree: null,
    privacyConectTexts: [' ', ' '],
    privacyColor: ink,
    privacyOperatorColor: gold,
    privacyOneColor: gold,
    privacyTwoColor: gold,
    privacyThreeColor: gold,
    privacyPreText: null,
    privacySufText: null,
    privacyOperatorPreText: '《',
    privacyOperatorSufText: '》',
    privacyOperatorIndex: null,
    privacyFontSize: 13,
    privacyFontWeight: 400,
    privacyLineSpaceDp: 10,
    privacyOperatorUnderline: false,
    expandAuthPageCheckedScope: true,
    privacyFrame: frame((screenWidth - 303) / 2, 238, 303, 36),
    changeBtnTitle: '其他手机号登录',
    changeBtnColor: faint,
    changeBtnFontSize: 14,
    changeBtnFontWeight: 400,
    isChangeBtnHiden: false,
    changeBtnFrame: frame(0, 186, screenWidth, 48),
    privacyNavTitleFontSize: 20,
    privacyNavTitleFontWeight: 0.4,
    privacyNavTitleColor: 0xfff44336,
    privacyNavBackImage: null,
    useDialog: true,
    dialogBottom: true,
    maskClose: true,
    privacyAlertUi: consentAlert(screenWidth, screenHeight),
  }
}

/** Over the page when somebody signs in without having ticked the agreements. */
function consentAlert(screenWidth: number, screenHeight: number) {
  const height = (screenWidth * 283) / 375
  return {
    autoLogin: true,
    showMask: true,
    maskAlpha: 0.3,
    clickMaskDismiss: true,
    cornerRadiusArray: [16, 16, 0, 0],
    alertFrame: frame(0, screenHeight - height, screenWidth, height),
    alertBgColor: 0xfff9f9f9,
    titleContent: '请阅读并同意以下条款',
    titleColor: ink,
    titleTextSize: 14,
    titleTextWeight: 500,
    titleFrame: frame(0, 18, screenWidth, 54),
    contentBaseColor: faint,
    contentColor: gold,
    contentSize: 13,
    contentTextWeight: 400,
    contentFrame: frame(32, 16, screenWidth - 64, 36),
    contentPreText: ' ',
    contentSufText: '',
    btnBgImagePath: button,
    btnColor: ink,
    btnContent: '同意并继续',
    btnTextSize: 14,
    btnTextWeigth: 500,
    btnFrame: frame(36, 14, screenWidth - 72, 48),
  }
}
