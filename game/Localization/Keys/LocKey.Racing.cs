/*
 * Gives custom races, game modes, the screens before and after a race, the racing display, run
 * analysis and the rival and track pickers their text keys. The values are constants, so the
 * compiler copies them into the code that uses them, and an assembly built separately keeps the
 * old key until it is rebuilt. Nothing here ties a key to its text: renaming a key without
 * renaming it in the translations compiles, but the lookup then asks for a key they don't have.
 */
namespace Vantor.Localization;

public static partial class LocKey
{
    public const string UiCustomClose = "ui.custom.close";
    /// <summary>
    /// Forward and reverse are declared three times, here, under ui.daily.direction and under
    /// ui.trackpick.label. Each is looked up separately, so a new wording in one place doesn't
    /// carry over to the others.
    /// </summary>
    public const string UiCustomForward = "ui.custom.forward";
    public const string UiCustomFullLoop = "ui.custom.full_loop";
    public const string UiCustomNoCars = "ui.custom.no_cars";
    public const string UiCustomNoRain = "ui.custom.no_rain";
    /// <summary>
    /// Differs from no_rivals below by more than number: the two are independent keys, and neither
    /// is derived from the other as a singular or plural form.
    /// </summary>
    public const string UiCustomNoRivalYet = "ui.custom.no_rival_yet";
    public const string UiCustomNoRivals = "ui.custom.no_rivals";
    public const string UiCustomNoSecondCar = "ui.custom.no_second_car";
    public const string UiCustomNoTracks = "ui.custom.no_tracks";
    public const string UiCustomPickMode = "ui.custom.pick_mode";
    /// <summary>
    /// The digit sticks to player, so the key has one underscore, player1_car, and not
    /// player_1_car. Spelling the key by hand from the name is where this goes wrong.
    /// </summary>
    public const string UiCustomPlayer1Car = "ui.custom.player1_car";
    public const string UiCustomPlayer2Car = "ui.custom.player2_car";
    public const string UiCustomReverse = "ui.custom.reverse";
    public const string UiCustomRival = "ui.custom.rival";
    public const string UiCustomRivalCar = "ui.custom.rival_car";
    public const string UiCustomTheirCar = "ui.custom.their_car";
    public const string UiCustomYourCar = "ui.custom.your_car";

    /// <summary>
    /// Customrace is a segment of its own beside custom, so these two keys are missed when
    /// searching for "ui.custom." with the closing dot.
    /// </summary>
    public const string UiCustomraceLabelChange = "ui.customrace.label.change";
    public const string UiCustomraceLabelMode = "ui.customrace.label.mode";

    public const string UiHudPauseRestart = "ui.hud.pause_restart";

    /// <summary>
    /// Each of the six modes has a description and a name that differ only in the last segment. A
    /// further mode in this pattern needs both keys.
    /// </summary>
    public const string UiModeBattleDescription = "ui.mode.battle.description";
    public const string UiModeBattleName = "ui.mode.battle.name";
    public const string UiModeChaseDescription = "ui.mode.chase.description";
    public const string UiModeChaseName = "ui.mode.chase.name";
    public const string UiModeDeliveryDescription = "ui.mode.delivery.description";
    public const string UiModeDeliveryName = "ui.mode.delivery.name";
    /// <summary>
    /// The mode's piece is drift_trial with an underscore, so the key has four segments: ui, mode,
    /// drift_trial and description. Splitting it at the dots still puts the mode third, just as for
    /// battle.
    /// </summary>
    public const string UiModeDriftTrialDescription = "ui.mode.drift_trial.description";
    public const string UiModeDriftTrialName = "ui.mode.drift_trial.name";
    public const string UiModeSprintDescription = "ui.mode.sprint.description";
    public const string UiModeSprintName = "ui.mode.sprint.name";
    public const string UiModeTimeTrialDescription = "ui.mode.time_trial.description";
    public const string UiModeTimeTrialName = "ui.mode.time_trial.name";

    public const string UiPostraceAdClaimed = "ui.postrace.ad_claimed";
    public const string UiPostraceAdFailed = "ui.postrace.ad_failed";
    public const string UiPostraceAdUnavailable = "ui.postrace.ad_unavailable";
    public const string UiPostraceClose = "ui.postrace.close";
    /// <summary>
    /// Pay_ad stands with the other pay_ keys, while ad_claimed, ad_failed and ad_unavailable are
    /// grouped by their ad_ start. A search for one prefix therefore doesn't give the complete set
    /// of keys about ads.
    /// </summary>
    public const string UiPostracePayAd = "ui.postrace.pay_ad";
    public const string UiPostracePayClean = "ui.postrace.pay_clean";
    public const string UiPostracePayFastDelivery = "ui.postrace.pay_fast_delivery";
    public const string UiPostracePayFinish = "ui.postrace.pay_finish";
    public const string UiPostracePayPart = "ui.postrace.pay_part";
    public const string UiPostracePayShare = "ui.postrace.pay_share";
    public const string UiPostracePayTarget = "ui.postrace.pay_target";
    public const string UiPostracePayWin = "ui.postrace.pay_win";
    public const string UiPostraceWaiting = "ui.postrace.waiting";

    public const string UiPreraceBeatTarget = "ui.prerace.beat_target";
    public const string UiPreraceCarFallback = "ui.prerace.car_fallback";
    public const string UiPreraceCustomMode = "ui.prerace.custom_mode";
    /// <summary>
    /// The nine desc_ keys are separate from the ui.mode descriptions, and the two sets don't match
    /// one to one. Chase is in both, but career, daily and endless are only here, and battle and
    /// sprint only there.
    /// </summary>
    public const string UiPreraceDescCareer = "ui.prerace.desc_career";
    public const string UiPreraceDescChase = "ui.prerace.desc_chase";
    public const string UiPreraceDescDaily = "ui.prerace.desc_daily";
    public const string UiPreraceDescDrift = "ui.prerace.desc_drift";
    public const string UiPreraceDescEndless = "ui.prerace.desc_endless";
    public const string UiPreraceDescTimed = "ui.prerace.desc_timed";
    public const string UiPreraceDescTutorialDelivery = "ui.prerace.desc_tutorial_delivery";
    public const string UiPreraceDescTutorialRun = "ui.prerace.desc_tutorial_run";
    public const string UiPreraceDescVersus = "ui.prerace.desc_versus";
    public const string UiPreraceDriftNoGhost = "ui.prerace.drift_no_ghost";
    public const string UiPreraceGhostReady = "ui.prerace.ghost_ready";
    public const string UiPreraceLabelBottombarStartbuttonLabel = "ui.prerace.label.bottombar_startbutton_label";
    public const string UiPreraceModeDrift = "ui.prerace.mode_drift";
    public const string UiPreraceModeTimed = "ui.prerace.mode_timed";
    /// <summary>
    /// Also the beginning of no_ghost_selected and the end of drift_no_ghost and time_no_ghost, so
    /// a plain text replace would damage those three keys.
    /// </summary>
    public const string UiPreraceNoGhost = "ui.prerace.no_ghost";
    public const string UiPreraceNoGhostSelected = "ui.prerace.no_ghost_selected";
    public const string UiPreracePlayerFallback = "ui.prerace.player_fallback";
    public const string UiPreraceRecordsMode = "ui.prerace.records_mode";
    public const string UiPreraceRivalFallback = "ui.prerace.rival_fallback";
    public const string UiPreraceTimeLimit = "ui.prerace.time_limit";
    public const string UiPreraceTimeNoGhost = "ui.prerace.time_no_ghost";
    public const string UiPreraceToBeat = "ui.prerace.to_beat";
    public const string UiPreraceVersusCars = "ui.prerace.versus_cars";
    /// <summary>
    /// Shortened to vs here and in vs_unknown, but written out in versus_cars and desc_versus. The
    /// constant names follow the same split, Vs against Versus.
    /// </summary>
    public const string UiPreraceVsRival = "ui.prerace.vs_rival";
    public const string UiPreraceVsUnknown = "ui.prerace.vs_unknown";

    public const string UiRacinghudLabelRacefeedbackCarhealthCaption = "ui.racinghud.label.racefeedback_carhealth_caption";
    public const string UiRacinghudLabelRacefeedbackSafetopScoredattemptValue =
        "ui.racinghud.label.racefeedback_safetop_scoredattempt_value";
    public const string UiRacinghudLabelRacinghudscreenChasehudChaserivalRivaltitletext =
        "ui.racinghud.label.racinghudscreen_chasehud_chaserival_rivaltitletext";
    /// <summary>
    /// Timelimit is one word here but two pieces in ui.prerace.time_limit, hence Timelimit in this
    /// name and TimeLimit in the other.
    /// </summary>
    public const string UiRacinghudLabelRacinghudscreenTimelimitTimelimitcaptionText =
        "ui.racinghud.label.racinghudscreen_timelimit_timelimitcaption_text";

    public const string UiRivalpickLabelEmpty = "ui.rivalpick.label.empty";

    /// <summary>
    /// The three tab keys share everything up to lenstabs_ and differ in besttab, ratingtab or
    /// speedtab.
    /// </summary>
    public const string UiRunanalysisLabelHeaderLenstabsBesttabLabel = "ui.runanalysis.label.header_lenstabs_besttab_label";
    public const string UiRunanalysisLabelHeaderLenstabsRatingtabLabel = "ui.runanalysis.label.header_lenstabs_ratingtab_label";
    public const string UiRunanalysisLabelHeaderLenstabsSpeedtabLabel = "ui.runanalysis.label.header_lenstabs_speedtab_label";

    public const string UiTrackpickLabelDirection = "ui.trackpick.label.direction";
    public const string UiTrackpickLabelForward = "ui.trackpick.label.forward";
    public const string UiTrackpickLabelReverse = "ui.trackpick.label.reverse";
    public const string UiTrackpickLabelSelected = "ui.trackpick.label.selected";
    public const string UiTrackpickLabelStage = "ui.trackpick.label.stage";
    public const string UiTrackpickLabelTime = "ui.trackpick.label.time";
    public const string UiTrackpickLabelWeather = "ui.trackpick.label.weather";
}
