/**
 * English texts for creating, saving, copying and deleting personal API tokens. Two of them need
 * values from the caller: revokeConfirmText takes the token's name and issuedAt takes a date.
 * saveTokenTip tells people that the token cannot be seen again once the window is closed, so its
 * wording has to agree with what the dialog does.
 */
export default {
  personalToken: {
    title: 'Personal tokens',
    saveTokenDialogTitle: 'Confirm saving the token',
    saveTokenTip:
      'Save the token in a safe place. After closing this window, it will not be possible to see the token again',
    whatIsIt:
      'The personal token is used for authorization in the API on your behalf. The token does not have an expiration date, unlike a regular OAuth2 access token. It is recommended to refresh tokens regularly for security purposes. Do not pass it on to third parties',
    noTokensText: 'You do not have personal tokens',
    tokenSavedApprovalBtn: 'Confirm saving the token',
    failedToFetchTokensError: 'Failed to fetch personal tokens',
    tokenNameLabel: 'Token name',
    tokenNamePlaceholder: 'For example, CRM integration',
    confirmCreateTokenBtn: 'Confirm token creation',
    unnamedToken: 'Unnamed',
    revokeConfirmTitle: 'Delete token?',
    revokeConfirmText: 'The token “{{name}}” will be permanently deleted. Integrations that use it will stop working',
    tokenCopied: 'Token copied to clipboard',
    issuedAt: 'issued at {{date}}',
  },
};
