/*
 * Holds each string-table key as a constant, so a mistyped name fails to compile instead of
 * silently missing its entry. A caller hands the constant and its English text to
 * LocalizationService.Get or Format, which look the whole string up in the current locale's table
 * and use the English if no filled entry is found. A name is formed by dropping the dots and
 * underscores of the key and raising the letter after each. The constants stand in groups by the
 * second part of the key, and inside a group in ordinal order of the key, where a dot sorts before
 * an underscore.
 */
namespace Vantor.Localization;

/// <summary>The keys of the string table. The English texts stand where they are used; a name is its key in PascalCase.</summary>
public static partial class LocKey
{
    /// <summary>
    /// This key is an entry of its own, not a parent of the account_ keys below. Lookup compares
    /// whole strings, so a missing account_fix falls back to the caller's English and not to this
    /// text.
    /// </summary>
    public const string UiMainmenuAccount = "ui.mainmenu.account";
    /// <summary>
    /// Renaming a constant is a matter for the compiler, but changing its string also needs the
    /// same change in the table of each locale. Until then the lookup misses and the player sees
    /// English.
    /// </summary>
    public const string UiMainmenuAccountConnecting = "ui.mainmenu.account_connecting";
    public const string UiMainmenuAccountCreate = "ui.mainmenu.account_create";
    public const string UiMainmenuAccountDelete = "ui.mainmenu.account_delete";
    public const string UiMainmenuAccountFix = "ui.mainmenu.account_fix";
    public const string UiMainmenuAccountOffline = "ui.mainmenu.account_offline";
    /// <summary>
    /// Body and title are looked up separately, and each falls back alone. A table that fills just
    /// one of them gives a message in two languages, so translate such pairs together.
    /// </summary>
    public const string UiMainmenuAccountUnavailableBody = "ui.mainmenu.account_unavailable_body";
    public const string UiMainmenuAccountUnavailableTitle = "ui.mainmenu.account_unavailable_title";
    public const string UiMainmenuGarage = "ui.mainmenu.garage";
    /// <summary>
    /// A capital follows a separator only. The key writes footerbuttonleft as one word, so the name
    /// has Footerbuttonleft, and a capital L in the middle would break the rule that leads from key
    /// to name.
    /// </summary>
    public const string UiMainmenuLabelFooterbuttonsFooterbuttonleftLabel = "ui.mainmenu.label.footerbuttons_footerbuttonleft_label";
    public const string UiMainmenuLabelFooterbuttonsFooterbuttonrightLabel = "ui.mainmenu.label.footerbuttons_footerbuttonright_label";
    /// <summary>
    /// The whole tail, text_tmp included, belongs to the key. Shortening it for looks would part it
    /// from its table entry.
    /// </summary>
    public const string UiMainmenuLabelStorebuttonTitleTextTmp = "ui.mainmenu.label.storebutton_title_text_tmp";
    public const string UiMainmenuPlay = "ui.mainmenu.play";
    public const string UiMainmenuShop = "ui.mainmenu.shop";
    public const string UiMainmenuSocial = "ui.mainmenu.social";
    public const string UiMainmenuSuperSpin = "ui.mainmenu.super_spin";
    public const string UiMainmenuWheelSpin = "ui.mainmenu.wheel_spin";

    /// <summary>
    /// The start of the key, ui.play, has nothing to do with the entry ui.mainmenu.play above; a
    /// shared word links no entries.
    /// </summary>
    public const string UiPlayContinueMission = "ui.play.continue_mission";
    public const string UiPlayIntroDaily = "ui.play.intro_daily";
    public const string UiPlayIntroOnline = "ui.play.intro_online";
    public const string UiPlayNewGame = "ui.play.new_game";
    /// <summary>
    /// The online_ keys are alternatives for one subject, each with its own complete sentence or
    /// label. No text is put together from the common beginning, so a new case needs a new key and
    /// its own English text at the call.
    /// </summary>
    public const string UiPlayOnlineAccountProblem = "ui.play.online_account_problem";
    public const string UiPlayOnlineMaintenance = "ui.play.online_maintenance";
    public const string UiPlayOnlineNoAccount = "ui.play.online_no_account";
    public const string UiPlayOnlineOffline = "ui.play.online_offline";
    public const string UiPlaySeasonComplete = "ui.play.season_complete";

    public const string UiPopupAccountProblemBody = "ui.popup.account_problem_body";
    public const string UiPopupAccountProblemTitle = "ui.popup.account_problem_title";
    public const string UiPopupAccountRequiredBody = "ui.popup.account_required_body";
    /// <summary>
    /// The ending _default is plain text to the lookup. If account_required_body has no
    /// translation, this entry is not tried in its place; choosing between the two is up to the
    /// calling code.
    /// </summary>
    public const string UiPopupAccountRequiredBodyDefault = "ui.popup.account_required_body_default";
    public const string UiPopupAccountRequiredTitle = "ui.popup.account_required_title";
    public const string UiPopupAccountTitle = "ui.popup.account_title";
    public const string UiPopupAccountUnavailable = "ui.popup.account_unavailable";
    public const string UiPopupAfterPurchase = "ui.popup.after_purchase";
    public const string UiPopupAmountMore = "ui.popup.amount_more";
    public const string UiPopupCancel = "ui.popup.cancel";
    public const string UiPopupClose = "ui.popup.close";
    public const string UiPopupClubHeading = "ui.popup.club_heading";
    public const string UiPopupClubNote = "ui.popup.club_note";
    public const string UiPopupConfirmDefault = "ui.popup.confirm_default";
    /// <summary>
    /// If a text holds placeholders, its caller must go through LocalizationService.Format, because
    /// Get returns the braces as they stand. A translation must keep the placeholder names, while
    /// their order in the sentence is free.
    /// </summary>
    public const string UiPopupConfirmWithPrice = "ui.popup.confirm_with_price";
    public const string UiPopupConnectingBody = "ui.popup.connecting_body";
    public const string UiPopupConnectingTitle = "ui.popup.connecting_title";
    public const string UiPopupContinue = "ui.popup.continue";
    public const string UiPopupCreateAccount = "ui.popup.create_account";
    public const string UiPopupCreatingAccount = "ui.popup.creating_account";
    /// <summary>
    /// Each currency has a complete key of its own, here and in the short_ pair below, so a
    /// translator can inflect each text without regard to the other.
    /// </summary>
    public const string UiPopupCurrencyGold = "ui.popup.currency_gold";
    public const string UiPopupCurrencySilver = "ui.popup.currency_silver";
    public const string UiPopupFeatureOffBody = "ui.popup.feature_off_body";
    public const string UiPopupFeatureOffTitle = "ui.popup.feature_off_title";
    public const string UiPopupGetItNow = "ui.popup.get_it_now";
    public const string UiPopupLevelLabel = "ui.popup.level_label";
    public const string UiPopupLockedHeading = "ui.popup.locked_heading";
    public const string UiPopupLockedNotice = "ui.popup.locked_notice";
    public const string UiPopupLockedSubject = "ui.popup.locked_subject";
    public const string UiPopupMaintenanceBody = "ui.popup.maintenance_body";
    public const string UiPopupMaintenanceTitle = "ui.popup.maintenance_title";
    public const string UiPopupNewAccount = "ui.popup.new_account";
    public const string UiPopupNotNow = "ui.popup.not_now";
    public const string UiPopupOfflineBody = "ui.popup.offline_body";
    public const string UiPopupOfflineTitle = "ui.popup.offline_title";
    public const string UiPopupRegisterBody = "ui.popup.register_body";
    public const string UiPopupRegisterButton = "ui.popup.register_button";
    public const string UiPopupRegisterDone = "ui.popup.register_done";
    public const string UiPopupRegisterField = "ui.popup.register_field";
    /// <summary>
    /// Sorts directly after register_field because that key is its beginning. Both are full
    /// entries, and translating one leaves the other in English.
    /// </summary>
    public const string UiPopupRegisterFieldActive = "ui.popup.register_field_active";
    public const string UiPopupRegisterHeading = "ui.popup.register_heading";
    /// <summary>
    /// The rule_ keys keep the three name rules apart, so that each can be shown and translated
    /// without the others.
    /// </summary>
    public const string UiPopupRegisterRuleCharacters = "ui.popup.register_rule_characters";
    public const string UiPopupRegisterRuleLength = "ui.popup.register_rule_length";
    public const string UiPopupRegisterRuleStart = "ui.popup.register_rule_start";
    public const string UiPopupRegisterTakenBody = "ui.popup.register_taken_body";
    public const string UiPopupRegisterTakenTitle = "ui.popup.register_taken_title";
    public const string UiPopupRegisterTitle = "ui.popup.register_title";
    public const string UiPopupShortGold = "ui.popup.short_gold";
    public const string UiPopupShortSilver = "ui.popup.short_silver";
    public const string UiPopupSkipCategory = "ui.popup.skip_category";
    public const string UiPopupSkipDetail = "ui.popup.skip_detail";
    public const string UiPopupStartNewBody = "ui.popup.start_new_body";
    public const string UiPopupStartNewButton = "ui.popup.start_new_button";
    public const string UiPopupStartNewTitle = "ui.popup.start_new_title";
    public const string UiPopupStartingAccount = "ui.popup.starting_account";
    public const string UiPopupTryAgain = "ui.popup.try_again";
    public const string UiPopupYouNeed = "ui.popup.you_need";
    public const string UiPopupYourCurrency = "ui.popup.your_currency";

    /// <summary>
    /// The name runs the three underscore-separated words of the last part together, with one
    /// capital for each. The words themselves have no inner separators, so Radiooverlayroot and
    /// Nowplayingtitle keep theirs in lower case.
    /// </summary>
    public const string UiRadioLabelRadiooverlayrootRadionowplayingcardNowplayingtitle =
        "ui.radio.label.radiooverlayroot_radionowplayingcard_nowplayingtitle";

    public const string UiRewardsOwnedCount = "ui.rewards.owned_count";

    /// <summary>
    /// In the keys of this settings group a dot usually parts row, tab, tutorial or value from the
    /// item, and underscores join the words of the item, as in row.corner_notes.
    /// </summary>
    public const string UiSettingsRowAnalytics = "ui.settings.row.analytics";
    public const string UiSettingsRowCornerNotes = "ui.settings.row.corner_notes";
    public const string UiSettingsRowEffects = "ui.settings.row.effects";
    public const string UiSettingsRowFrameRate = "ui.settings.row.frame_rate";
    public const string UiSettingsRowMusic = "ui.settings.row.music";
    public const string UiSettingsRowQuality = "ui.settings.row.quality";
    public const string UiSettingsRowTutorial = "ui.settings.row.tutorial";
    public const string UiSettingsRowVhs = "ui.settings.row.vhs";
    /// <summary>
    /// Here an underscore follows row, where the rows above have a dot. Copying their pattern would
    /// give ui.settings.row.friend_requests, which has the same constant name but is another key
    /// and would miss this entry. The underscore also sorts it after row.vhs.
    /// </summary>
    public const string UiSettingsRowFriendRequests = "ui.settings.row_friend_requests";
    public const string UiSettingsTabAccount = "ui.settings.tab.account";
    public const string UiSettingsTabAudio = "ui.settings.tab.audio";
    public const string UiSettingsTabDisplay = "ui.settings.tab.display";
    public const string UiSettingsTabDriving = "ui.settings.tab.driving";
    public const string UiSettingsTutorialFailed = "ui.settings.tutorial.failed";
    public const string UiSettingsTutorialNeedStory = "ui.settings.tutorial.need_story";
    public const string UiSettingsTutorialTitle = "ui.settings.tutorial.title";
    /// <summary>
    /// The value keys name what a setting can show, apart from the row keys that label it, so that
    /// one word such as On can serve several rows.
    /// </summary>
    public const string UiSettingsValueDefault = "ui.settings.value.default";
    public const string UiSettingsValueFps = "ui.settings.value.fps";
    public const string UiSettingsValueFpsMax = "ui.settings.value.fps_max";
    public const string UiSettingsValueOff = "ui.settings.value.off";
    public const string UiSettingsValueOn = "ui.settings.value.on";
    public const string UiSettingsValuePercent = "ui.settings.value.percent";
    public const string UiSettingsValuePerformance = "ui.settings.value.performance";
    public const string UiSettingsValueQuality = "ui.settings.value.quality";
    public const string UiSettingsValueReplay = "ui.settings.value.replay";
    public const string UiSettingsValueSuperPerformance = "ui.settings.value.super_performance";
    public const string UiSettingsValueUnsupported = "ui.settings.value.unsupported";
    /// <summary>
    /// As with row_friend_requests, an underscore stands after value in this key and the next, and
    /// so both come after value.unsupported.
    /// </summary>
    public const string UiSettingsValueEveryone = "ui.settings.value_everyone";
    public const string UiSettingsValueNobody = "ui.settings.value_nobody";

    public const string UiSharedCardSelected = "ui.shared.card.selected";
    public const string UiSharedCardTapToCustomize = "ui.shared.card.tap_to_customize";

    public const string UiSplashLabelTaptocontinuelabel = "ui.splash.label.taptocontinuelabel";
    public const string UiSplashLabelWarmupstatus = "ui.splash.label.warmupstatus";

    public const string UiUpdateAccountValue = "ui.update.account_value";
    public const string UiUpdateBand = "ui.update.band";
    public const string UiUpdateButton = "ui.update.button";
    public const string UiUpdateNoticeOptional = "ui.update.notice_optional";
    public const string UiUpdateNoticeRequired = "ui.update.notice_required";
    public const string UiUpdateNoticeTitle = "ui.update.notice_title";
    /// <summary>
    /// The title without an ending has the counterpart title_required, whereas the notice itself
    /// has the pair notice_optional and notice_required. There is no notice_title_optional to look
    /// for.
    /// </summary>
    public const string UiUpdateNoticeTitleRequired = "ui.update.notice_title_required";

    /// <summary>
    /// Label occurs twice because it is a part of the key and also the last word of claim_label.
    /// Both must stay for the string to match.
    /// </summary>
    public const string UiWheelspinLabelClaimLabel = "ui.wheelspin.label.claim_label";
    public const string UiWheelspinLabelOddsbuttonLabel = "ui.wheelspin.label.oddsbutton_label";
}
