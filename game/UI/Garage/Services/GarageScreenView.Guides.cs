/*
 * Points out the next tap while a story stage waits for car care, rims or an upgrade, or while the
 * paint tour is pending on a map visit. RefreshMissionGuide clears the old highlights, picks one
 * guide by what is awaited, and that guide picks its target by the current view. Card targets are
 * found by position, so the cards passed in must be in the same order as items. TickCarCareGuide
 * asks again for car care and rims when no highlight could be placed.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Tutorial;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// While the story waits for work in the garage, the next thing to tap is pointed out.
public sealed partial class GarageScreenView
{
    const float GuideRetrySeconds = 0.2f;

    [Authored(Optional = true)] Button backGuideButton;

    readonly List<TutorialHighlight> missionGuideHighlights = [];
    /// <summary>
    /// Seconds until the next retry. It starts at 0, so the first tick that qualifies tries at
    /// once.
    /// </summary>
    float detailingGuideRetry;

    public IReadOnlyList<TutorialHighlight> MissionGuide => missionGuideHighlights;

    static bool AwaitsCarCare => StoryMissionFlow.IsAwaiting(MissionStageType.CarCare);
    static bool AwaitsRims => StoryMissionFlow.IsAwaiting(MissionStageType.FitRims);
    static bool AwaitsUpgrade => StoryMissionFlow.IsAwaiting(MissionStageType.InstallUpgrade);
    static bool IsMapVisit => Navigator is { IsMapGarageVisit: true };
    GarageSideMenuPanel? ShownSideMenu => sideMenuPanel is { Active: true } ? sideMenuPanel : null;

    /// <summary>For a mission whose stage begins while the garage is showing.</summary>
    public void RefreshForMissionStage()
    {
        // The prologue hides BACK, so the player could not walk from the last task's page to this one's.
        bool astray = AwaitsUpgrade
            ? !ShowsPerformanceTile(Current)
            : AwaitsCarCare && Current is not (GarageView.CarList or GarageView.SideMenu or GarageView.PaintMenu);
        // For example, a car care stage that begins on the performance page goes back to the side
        // menu, while one that begins on the paint menu stays there.
        if (astray && !AuthoringLook) ResetToSideMenu();
        OpenWheelsForFitRims();

        // The talk before it is still fading, so the way there is seen.
        ApplySubView((int)Current, 0, back: true);
    }

    public void OnPaintTourCompleted()
    {
        MenuNavigator.RefreshBackState();
        DismissMissionGuide();
    }

    /// <returns>The target, unless a tap on its middle would land on something else.</returns>
    static UiRect? IfTapReachable(UiRect? target) =>
        target is { Node.IsActiveInTree: true } && HitsAt(target.ScreenRect.Center) is [var top, ..] && top.Node.IsWithin(target.Node)
            ? target
            : null;

    /// <summary>
    /// Cards may be null, as after detailing or on a retry; guides that point at a card then show
    /// nothing, except the rims guide, which falls back on the rim grid's own cards.
    /// </summary>
    void RefreshMissionGuide(IReadOnlyList<SelectionCard>? cards)
    {
        // Comes before every early return, so a guide that no longer applies is removed even when
        // none replaces it.
        DismissMissionGuide();
        if (authoredLook == AuthoredLook.Rival) return;
        // Only the first match is shown: car care goes before rims, rims before an upgrade, and
        // the paint tour comes last.
        if (AwaitsCarCare) RefreshCarCareGuide(cards);
        else if (AwaitsRims) RefreshFitRimsGuide(cards);
        else if (AwaitsUpgrade) RefreshUpgradeGuide(cards);
        else if (EarlyCareerReceipts.PaintTourPending && IsMapVisit) RefreshPaintTourGuide(cards);
    }

    void RefreshUpgradeGuide(IReadOnlyList<SelectionCard>? cards)
    {
        if (Current == GarageView.CarList) HighlightFocusedCar(cards);
        else if (Current == GarageView.SideMenu) Highlight(ShownSideMenu?.PerformanceTile);
        else if (Current == GarageView.Upgrades) HighlightCard(cards, item => item is CategoryEntry { Target: GarageView.Performance });
        else if (Current == GarageView.Performance)
        {
            // One maintenance part among the items is enough to change the caption, whichever card
            // ends up highlighted.
            string caption = items.Exists(item => item is PerfUpgradeEntry entry && PerformanceShop.IsRevisionPart(entry.Part))
                ? Text(LocKey.UiGarageGuideDoMaintenance, "DO THE MAINTENANCE")
                : Text(LocKey.UiGarageGuideInstallUpgrade, "INSTALL AN UPGRADE");
            // The first match in items wins; a slot with no next level is passed over because
            // there is nothing to install.
            HighlightCard(cards, item => item is PerfUpgradeEntry or PerfSlotEntry { Next: not null }, caption);
        }
        // Added on top of the view's own target, so two highlights can show at once on a map
        // visit.
        if (IsMapVisit) HighlightGuideBack();
    }

    void RefreshCarCareGuide(IReadOnlyList<SelectionCard>? cards)
    {
        string caption = Text(LocKey.UiGarageGuideDetailing, "TAP DETAILING TO WASH OFF THE DIRT AND FIX THE SCRATCHES AND RUST");
        // The highlights were already dismissed by RefreshMissionGuide, so leaving here keeps the
        // screen bare during the wipe.
        if (detailingRunning) return;
        if (Current == GarageView.CarList) HighlightFocusedCar(cards);
        else if (Current == GarageView.SideMenu) Highlight(IfTapReachable(ShownSideMenu?.PaintTile), caption);
        else if (paintMenuPanel is { Active: true }) Highlight(IfTapReachable(paintMenuPanel.DetailingTile), caption);
    }

    void RefreshFitRimsGuide(IReadOnlyList<SelectionCard>? cards)
    {
        // The steps run from car to wheels tile to rim card to fit tile; with a rim's detail open,
        // the fit tile takes the place of the card.
        if (Current == GarageView.CarList) HighlightFocusedCar(cards);
        else if (Current == GarageView.SideMenu) Highlight(IfTapReachable(ShownSideMenu?.WheelsTile));
        else if (Current != GarageView.WheelsMenu) return;
        else if (wheelsMenuPanel is { DetailShown: true }) Highlight(wheelsMenuPanel.FitTile);
        else HighlightCard(cards ?? rimGrid?.Cards, IsGift, Text(LocKey.UiGarageGuideFitRims, "FIT YOUR NEW RIMS"));

        // Only a free copy counts. If the story names a gift, its instanceId must match too, so
        // another copy of the same rim is not pointed out; with no gift named, any free part will
        // do.
        static bool IsGift(object item) => item is PartEntry { Placement: PartPlacement.Free } part
            && (StoryMissionFlow.FitRimsGift is not { } gift || gift.instanceId == part.Item.instanceId);
    }

    void RefreshPaintTourGuide(IReadOnlyList<SelectionCard>? cards)
    {
        if (Current == GarageView.CarList) HighlightFocusedCar(cards);
        else if (Current == GarageView.SideMenu) Highlight(ShownSideMenu?.PaintTile);
        else if (Current == GarageView.PaintMenu) Highlight(paintMenuPanel?.PaintTile);
    }

    /// <summary>
    /// For a change inside the rim grid, where no new list of cards is at hand.
    /// </summary>
    void RefreshFitRimsGuideInPlace()
    {
        if (AwaitsRims) RefreshMissionGuide(rimGrid?.Cards);
    }

    // A tile that was covered or still on its way in is looked at again until it can be tapped.
    void TickCarCareGuide(float deltaTime)
    {
        if (Current is not (GarageView.SideMenu or GarageView.PaintMenu) && !(Current == GarageView.WheelsMenu && AwaitsRims)) return;
        // A highlight that is already up ends the retries, and an open popup holds them back.
        if (detailingRunning || missionGuideHighlights.Count > 0 || PopupService.Instance is { IsOpen: true }) return;
        // The countdown runs only while one of the two stages is awaited, since the left side is
        // tested first. At 0.016 s a frame, 0.2 s is used up on the 13th tick.
        if (!(AwaitsCarCare || AwaitsRims) || (detailingGuideRetry -= deltaTime) > 0f) return;
        detailingGuideRetry = GuideRetrySeconds;
        RefreshMissionGuide(null);
    }

    void HighlightFocusedCar(IReadOnlyList<SelectionCard>? cards) => HighlightCard(cards, item => item is OwnedCarData && IsSelected(item));

    /// <summary>
    /// If nothing matches, FindIndex gives -1, ElementAtOrDefault turns that into null, and the
    /// highlight gets a null target instead of an exception.
    /// </summary>
    void HighlightCard(IReadOnlyList<SelectionCard>? cards, Predicate<object> wanted, string? caption = null) =>
        Highlight(cards?.ElementAtOrDefault(items.FindIndex(wanted))?.VisualRect, caption);

    void HighlightGuideBack()
    {
        if (!MenuBackButton.HiddenForIntro && backGuideButton is { Node.IsActiveInTree: true, Interactable: true })
            Highlight(backGuideButton.Node.Rect());
    }

    void Highlight(UiRect? target, string? caption = null)
    {
        // Only a highlight that was really shown is kept, so an empty list tells TickCarCareGuide
        // to try again.
        if (TutorialHighlighter.Show(target, caption) is { } highlight) missionGuideHighlights.Add(highlight);
    }

    void DismissMissionGuide()
    {
        // Each highlight is dismissed before the list forgets it, as this list is what later calls
        // use to take them down.
        foreach (TutorialHighlight highlight in missionGuideHighlights) highlight.Dismiss();
        missionGuideHighlights.Clear();
    }

    void OnUpgradePurchasedForGuide(CarDefinition car) => DismissMissionGuide();
}
