/*
 * Runs the missions screen in two forms, chosen by the static flag that a Prepare method sets
 * before the screen is shown. OnShow lays out the board, builds one Row per card and starts the
 * show; Tick then drives the clock and the animation. In the menu form, OnReroll swaps a mission,
 * after an ad if one is needed. After a race, OnContinue first ends a running show, then clears
 * the session and leaves for the wheel, the stored continuation or the main menu. Changes in the
 * save come in through RefreshFromSave.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>Today's three missions and the week's goal. From the menus they can be rerolled; after a race they show what it added.</summary>
public sealed partial class DailyMissionsScreenView : ScreenController
{
    const float ClockInterval = 1f;

    static readonly Vector3 SmallCar = new(0.64f, 0.64f, 1f);

    static Action? postRaceContinuation;

    [Authored] DailyRacePanel dailyRacePanel;
    [Authored] RawImage keyArt;
    [Authored] string panelArtPicture;    // behind the daily race
    [Authored] Node car, carShadow;
    [Authored] Image carPhoto;
    [Authored] float keyArtFocus = 0.5f;
    [Authored] Text captionLabel, rerollNoteLabel;
    [Authored] ArcadeText timeLeftLabel;
    [Authored] MissionCard[] missionCards = [];
    [Authored] WeekCard weekCard;
    [Authored] Button continueButton;
    [Authored] string caption = "RESETS IN", postRaceCaption = "RESETS IN";

    readonly List<CarPreviewHandle> photos = [];

    Row[] rows = [];
    long appliedDayIndex = -1;
    float clockTimer;
    bool backOffered = true, continuing, adRerollInProgress;

    static DailyMissionsScreenView() => GameLoop.Resetting += PrepareForPanelEntry;

    public static bool IsPostRaceRollUp { get; private set; }

    public static void PrepareForPanelEntry() => (IsPostRaceRollUp, postRaceContinuation) = (false, null);

    /// <summary>
    /// Has to come before the screen is shown, as OnShow reads the flag. OnHide clears the flag
    /// again, so it holds for one showing, while the continuation stays until OnContinue takes it
    /// or another Prepare call replaces it.
    /// </summary>
    public static void PrepareForPostRace(Action continuation) => (IsPostRaceRollUp, postRaceContinuation) = (true, continuation);

    public override bool OffersBack(BackButton plaque) => backOffered;

    public override bool OnBackRequested() => IsPostRaceRollUp;

    public override void Tick()
    {
        clockTimer -= Time.UnscaledFrame;
        if (clockTimer <= 0f) RefreshClock();

        // A new level is celebrated over this screen, and would hide the roll.
        if (!RewardOverlays.AnyVisible) TickMoment(Time.UnscaledFrame);
        if (IsPostRaceRollUp && ContinueKeyPressed) OnContinue();
    }

    protected override void OnBind()
    {
        // Must run before PlaceBoard moves a card, or moved positions would be kept as the
        // authored ones.
        RememberBoard();
        BindButton(continueButton, OnContinue);
        // The loop makes a fresh index on each turn, so every handler keeps the index of its own
        // card.
        foreach ((int index, MissionCard card) in missionCards.Index()) BindButton(card.RerollButton, () => OnReroll(index));
    }

    /// <summary>
    /// The order matters: PlaceBoard sets the places where the slide ends, BuildRows makes the rows
    /// to roll, and RefreshExtras loads the week's totals, which BeginMoment then rewinds.
    /// </summary>
    protected override void OnShow()
    {
        bool rollUp = IsPostRaceRollUp;
        (continuing, backOffered) = (false, !rollUp);
        MenuNavigator.RefreshBackState();
        continueButton.Node.Active = rollUp;
        dailyRacePanel.Node.Active = !rollUp;
        captionLabel.Value = rollUp ? postRaceCaption : caption;
        ShowKeyArt(rollUp);
        PlaceBoard(rollUp);
        BuildRows(animate: rollUp);
        RefreshExtras();
        BeginMoment(rollUp);
        RefreshClock();
        DailyMissions.Changed += RefreshFromSave;
        if (rollUp) DailyMissions.ConsumePendingNotices();
    }

    protected override void OnHide()
    {
        DailyMissions.Changed -= RefreshFromSave;
        (rolling, spinState, IsPostRaceRollUp) = (false, false, false);
        CarPreviewCards.ReleaseAll(photos);
        // spinState is already false here, so this stops the pulse and cannot start it on a hidden
        // screen.
        EndMoment();
    }

    /// <summary>The player's car: after a race on the road that it has just driven, and else small, under the daily race.</summary>
    void ShowKeyArt(bool rollUp)
    {
        KeyArtBackdrop.Show(keyArt, null);
        CarPreviewCards.ReleaseAll(photos);
        // Stays off until the photo has landed, so that no shadow lies under an empty place.
        carShadow.Active = false;
        car.LocalScale = rollUp ? Vector3.One : SmallCar;
        // A lent car stays selected until its run is left.
        CarPreviewRequest photo = StoryRaceContext.Active is { LoanerCar: not null } && CarPreviewCards.OwnCar is { } own
            ? own
            : CarPreviewRequest.ForLocalSetup(SelectionState.SelectedCar);
        CarPreviewCards.BindImage(carPhoto, photo, photos, landed: () => carShadow.Active = true);
        if (rollUp && SelectionState.SelectedTrack is { } track) track.FindKeyArt(StoryRaceContext.ConditionsFor(track), Show);
        else Assets.LoadAside<Sprite>(panelArtPicture, Show);

        void Show(Sprite? art) => KeyArtBackdrop.Show(keyArt, art, keyArtFocus);
    }

    /// <summary>
    /// Holds the key back while an overlay or a popup is up or the navigator takes no input. A
    /// missing popup service counts as no open popup.
    /// </summary>
    static bool ContinueKeyPressed => Input.WasTapKeyPressed
        && !RewardOverlays.AnyVisible && MenuNavigator.Instance.AcceptsUserNavigation && PopupService.Instance is not { IsOpen: true };

    void RefreshFromSave()
    {
        // A rebuild now would lose the From values and throw the bars to their end. A new day is
        // not missed: appliedDayIndex changes in BuildRows, so RefreshClock finds the mismatch
        // again a second later.
        if (rolling) return;
        BuildRows(animate: false);
        RefreshExtras();
    }

    void RefreshClock()
    {
        clockTimer = ClockInterval;
        if (StoryClock.DayIndex != appliedDayIndex) RefreshFromSave();
        captionLabel.Node.Active = timeLeftLabel.Node.Active = !DailyMissions.StayUntilDone;
        timeLeftLabel.Text = DailyMissionFormat.TimeLeft(DailyMissions.TimeUntilReset);
    }

    void BuildRows(bool animate)
    {
        List<DailyMissionProgressData> missions = DailyMissions.State.missions;
        appliedDayIndex = StoryClock.DayIndex;
        // A card without a mission gets null, which Row takes as progress 0 and not completed.
        rows = [.. missionCards.Select((card, i) => new Row(card, missions.ElementAtOrDefault(i), animate))];
        foreach (Row row in rows)
        {
            // Begin hides the stamp and Paint may show it again, so they have to run in this
            // order.
            row.Card.Begin(row.Definition);
            row.Paint(row.Rolls ? 0f : 1f);
        }
    }

    void RefreshExtras()
    {
        bool offered = !IsPostRaceRollUp && DailyMissions.RerollsOffered, needsAd = DailyMissions.NextRerollNeedsAd;
        if (offered && needsAd) EconomyTelemetry.AdOffered(AdPlacement.MissionReroll);

        for (int i = 0; i < missionCards.Length; i++) missionCards[i].OfferReroll(offered && DailyMissions.CanReroll(i));
        rerollNoteLabel.Value = !offered ? "" : DailyMissions.RerollsLeft switch
        {
            < 1 => needsAd ? "ONE MORE FREE REROLL TODAY" : "NO REROLLS LEFT TODAY",
            1 => "1 FREE REROLL LEFT TODAY",
            var left => $"{left} FREE REROLLS LEFT TODAY",
        };
        weekCard.Refresh();
    }

    void OnReroll(int index)
    {
        // adRerollInProgress blocks further taps while an ad is on. Reroll clears it after the ad,
        // and the failure callback clears it otherwise.
        if (rolling || IsPostRaceRollUp || adRerollInProgress) return;
        if (!DailyMissions.NextRerollNeedsAd)
        {
            Reroll(index, adWatched: false);
            return;
        }

        adRerollInProgress = true;
        AdRewards.Watch(AdPlacement.MissionReroll, () => Reroll(index, adWatched: true), _ =>
        {
            adRerollInProgress = false;
            AdNotice.ShowUnavailable();
        });
    }

    /// <summary>
    /// The result also answers AdRewards.Watch, telling it whether the watched ad led to a swap.
    /// </summary>
    bool Reroll(int index, bool adWatched)
    {
        adRerollInProgress = false;
        bool rerolled = DailyMissions.TryReroll(index, adWatched);
        Pointers.EndDoubleClick();
        if (!rerolled) UIAudio.Play(UICue.Denied);
        RefreshExtras();
        return rerolled;
    }

    void OnContinue()
    {
        // A press that cuts the show short is used up by TrySkip, so leaving takes another one.
        if (continuing || TrySkip()) return;
        // Blocks a second press, and keeps EndMoment from starting the pulse again.
        continuing = true;
        SetPulse(false);

        (Action? continuation, postRaceContinuation) = (postRaceContinuation, null);
        // Read before Clear, because it looks at the spins earned in the session.
        bool spinWaits = SpinWaits;
        DailyMissionSession.Clear();
        if (spinWaits) MenuNavigator.Instance.ShowDailyMissionWheelClaim(continuation);
        else (continuation ?? MenuNavigator.Instance.BackToMainMenu)();
    }

    /// <summary>A mission on its card, and where it stood before the race.</summary>
    sealed class Row
    {
        const float LooksDone = 0.97f;

        /// <summary>
        /// From comes from the session if the caller animates and the session holds a gain for this
        /// mission. Else it equals To, Rolls is false and the bar is painted at its end. So 2 to 5
        /// rolls, and 5 to 5 does not.
        /// </summary>
        public Row(MissionCard card, DailyMissionProgressData? mission, bool animate)
        {
            (Card, Definition) = (card, DailyMissionGenerator.Find(mission?.definitionId));
            (To, Completed) = (mission?.progress ?? 0f, mission?.completed ?? false);
            DailyMissionSession.Entry entry = DailyMissionSession.Entries.FirstOrDefault(each => each.Definition == Definition);
            From = animate && entry.Gained ? entry.From : To;
            Gain = DailyMissionFormat.Gain(From, To, Definition);
        }

        public MissionCard Card { get; }
        public DailyMissionDefinition? Definition { get; }
        public float From { get; }
        public float To { get; }
        public bool Completed { get; }
        public string Gain { get; }
        public bool Announced { get; set; }
        public bool Rolls => From < To;

        // The count is there as soon as the bar looks as if it were.
        public void Paint(float rolled)
        {
            float share = Easing.OutCubic(rolled);
            // OutCubic passes 0.97 at about 0.69 of the roll, 0.59 s of 0.85, and from there the
            // final value shows. Completion waits for the full roll, so that the stamp appears
            // together with its sound.
            Card.ShowProgress(Definition, share > LooksDone ? To : Maths.Lerp(From, To, share), Completed && rolled >= 1f);
        }
    }
}
