/*
 * Runs the play hub with its story, online and custom cards. OnShow restores the selection, draws
 * locks, status and artwork, and may then start the online introduction, which takes over the
 * online card. A confirmed card passes Admits before its action runs through the card transition.
 * Online status changes redraw the locks and the status band while the screen is visible, and Tick
 * drives the side-job clock.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

/// <summary>The play hub: the ways to the story's map, to online play and to custom races.</summary>
public sealed partial class PlayScreenView : ScreenController
{
    const int DefaultCardIndex = 0, StoryCardIndex = 0, OnlineCardIndex = 1, CustomCardIndex = 2;

    [Authored] HorizontalCarousel menuRow;
    [Authored(Optional = true)] Node onlineStatusBand, customComingSoonTag;
    [Authored(Optional = true)] Text onlineStatusLabel, customComingSoonLabel;

    readonly StoryAreaPreview storyPreview = new(typeof(PlayScreenView), stageFeaturedCar: true);
    /// <summary>
    /// Indexed by card, so the order must follow StoryCardIndex, OnlineCardIndex and
    /// CustomCardIndex. The navigator is looked up when an action runs, not when the view is built.
    /// </summary>
    readonly Action[] confirmActions =
    [
        () => MenuNavigator.Instance.OpenVuviriCityMap(),
        () => MenuNavigator.Instance.OpenOnline(),
        () => MenuNavigator.Instance.OpenCustomMode(),
    ];
    int lastIndex = -1;

    public override void Tick() => RefreshHotChip();

    /// <summary>
    /// Nothing selected yet, -1, counts as the story card.
    /// </summary>
    public override void DressStage() => storyPreview.Apply(storyFocused: lastIndex <= StoryCardIndex);

    protected override void OnBind()
    {
        OnlineStatus.Changed += OnOnlineStatusChanged;
        menuRow.SelectionChanged += OnCardSelected;
        menuRow.Confirmed += OnCardConfirmed;
        menuRow.RefreshCards();
    }

    protected override void OnUnbind()
    {
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        menuRow.SelectionChanged -= OnCardSelected;
        menuRow.Confirmed -= OnCardConfirmed;
    }

    protected override void OnShow()
    {
        menuRow.Select(Math.Max(lastIndex, DefaultCardIndex), immediate: true);
        RefreshAccountAvailability(immediate: true);
        RefreshStoryStatus();
        RefreshRouteArtwork();
        storyCardTitle?.Text = "MAP";
        DressStage();
        // Forgets the last drawn second, so the refresh below redraws the chip even if the time
        // left is the same.
        shownHotSeconds = NothingShown;
        RefreshHotChip();
        // Comes last because the introduction overrides the selection, stage focus and lock set
        // above.
        if (EarlyCareerReceipts.OnlineIntroPending) BeginIntro();
    }

    protected override void OnBeginHide() => storyPreview.Release();

    /// <summary>
    /// Hiding midway leaves the receipt unrecorded, so an introduction still pending starts over on
    /// the next show.
    /// </summary>
    protected override void OnHide() => StopIntro();

    /// <summary>
    /// The first match wins: a required update hides maintenance, and maintenance hides account or
    /// connection trouble. Online and connecting give null, meaning nothing to report.
    /// </summary>
    static string? OnlineTrouble()
    {
        if (OnlineStatus.UpdateRequired) return LocalizationService.Get(LocKey.UiUpdateBand, "UPDATE GAME");
        if (OnlineStatus.Maintenance) return LocalizationService.Get(LocKey.UiPlayOnlineMaintenance, "MAINTENANCE");
        return OnlineStatus.State switch
        {
            OnlineState.NeedsRecovery => LocalizationService.Get(LocKey.UiPlayOnlineAccountProblem, "FIX ACCOUNT"),
            OnlineState.NoAccount => LocalizationService.Get(LocKey.UiPlayOnlineNoAccount, "NO ACCOUNT"),
            OnlineState.Offline => LocalizationService.Get(LocKey.UiPlayOnlineOffline, "OFFLINE"),
            _ => null,
        };
    }

    /// <summary>When it refuses, the player has been told why.</summary>
    static bool Admits(int index)
    {
        // Asked before the feature gate, so a custom mode still to come gets its own notice and
        // not a level requirement.
        if (index == CustomCardIndex && ComingSoonNotice.CustomMode)
        {
            ComingSoonNotice.Show();
            return false;
        }
        // Story and custom races share the PlayMap gate.
        FeatureDecision decision = FeatureAccess.Resolve(index == OnlineCardIndex ? FeatureId.PlayOnline : FeatureId.PlayMap);
        // Online play has a second check after its gate, which does not ask for a live connection.
        if (decision.CanOpen)
            return index != OnlineCardIndex || OnlineAccess.TryEnter("Online play", requiresConnection: false, OnlineFeature.None);
        // A level below 1 means that no level would open the card, so the garage tour is named
        // instead; a level of 5 reads "LEVEL 5 REQUIRED".
        string reason = decision.RequiredLevel < 1 ? "FINISH THE GARAGE TOUR" : $"LEVEL {decision.RequiredLevel} REQUIRED";
        PopupService.Instance.ShowMessage("LOCKED", reason);
        return false;
    }

    SelectionCard? Card(int index) => menuRow.Cards.ElementAtOrDefault(index);

    void OnCardSelected(int index)
    {
        lastIndex = index;
        storyPreview.Apply(storyFocused: index == StoryCardIndex);
    }

    void OnCardConfirmed(int index)
    {
        // Presses are refused until the introduction has let go of taps. The cast turns a negative
        // index into a huge number, so one comparison rejects both ends of the range.
        if (introStep != IntroStep.None || (uint)index >= confirmActions.Length) return;
        if (Admits(index)) ConfirmWithCardTransition(menuRow, confirmActions[index]);
    }

    void OnOnlineStatusChanged()
    {
        // OnShow redraws the same state, so changes while hidden need no work here.
        if (Visible) RefreshAccountAvailability(immediate: false);
    }

    void RefreshAccountAvailability(bool immediate)
    {
        FeatureDecision online = FeatureAccess.Resolve(FeatureId.PlayOnline);
        // During the introduction the online card's lock belongs to the reveal; a status change
        // must not open or close it midway.
        if (introStep == IntroStep.None && Card(OnlineCardIndex) is { } card)
        {
            // Null stands for no level to show, used when the requirement is below 1.
            card.SetRequiredLevel(online.RequiredLevel >= 1 ? online.RequiredLevel : null, immediate);
            card.SetLocked(!online.CanOpen, immediate);
        }
        RefreshOnlineStatusBand(online.CanOpen);
        Card(CustomCardIndex)?.SetLocked(ComingSoonNotice.CustomMode, immediate);
        ComingSoonNotice.ShowTag(customComingSoonTag, customComingSoonLabel, ComingSoonNotice.CustomMode);
    }

    void RefreshOnlineStatusBand(bool unlocked)
    {
        // A locked online card shows no trouble, since fixing the connection or account would not
        // open it.
        string? trouble = unlocked ? OnlineTrouble() : null;
        onlineStatusBand?.Active = trouble != null;
        SetText(onlineStatusLabel, trouble);
    }

    void RefreshRouteArtwork()
    {
        Card(CustomCardIndex)?.SetArtwork(PreviewArtworkCatalog.Get(PreviewArtworkId.CustomMode));
        // Online borrows the Play picture and keeps its present one if the catalogue has none,
        // while the custom card takes whatever the catalogue returns.
        if (PreviewArtworkCatalog.Get(PreviewArtworkId.Play) is { } online) Card(OnlineCardIndex)?.SetArtwork(online);
    }
}
