/*
 * Drives the store page as a whole: it binds the buttons, shows and hides the sections, and keeps
 * clocks and offers current. OnShow finds the hall area, lets ShowToday build the day's content,
 * and only then restores or chooses the scroll position. While shown, Tick fits the car window and
 * once a second either updates the countdowns or, when the story day has changed, runs ShowToday
 * again. Wallet changes come in through Refresh, which redraws without rebuilding. OnHide stores
 * the scroll position and undoes what OnShow set on the area and the wallets.
 */
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>The club store: the day's bargain car, the Gold offers, the daily bonus and a glimpse of the rim shop, on one page.</summary>
public sealed partial class ClubStoreScreenView : ScreenController
{
    const float SectionScrollPadding = 24f;

    [Authored] ScrollView scroll;
    [Authored] UiRect goldSectionAnchor;
    [Authored] Text garageHeader;
    [Authored] Button shopButton, rimsButton, rimShelfButton, steeringButton, hangersButton;
    [Authored] ClubStoreRimShelf rimShelf;

    float nextClockRefresh;

    /// <summary>
    /// Written by OnHide and read by the next OnShow, unless a section was requested.
    /// </summary>
    Vector2 place = Vector2.UnitY;

    /// <summary>
    /// A static value outlives the screen, so a request left over from before a reset has to be
    /// dropped here.
    /// </summary>
    static ClubStoreScreenView() => GameLoop.Resetting += () => RequestedSection = null;

    /// <summary>Where the next showing opens; null for the place that the player left.</summary>
    public static StoreSection? RequestedSection { get; set; }

    static MenuNavigator? Navigator => MenuNavigator.Instance.OrNull();

    /// <summary>
    /// OnBind and OnUnbind both walk this list, so a button added here is bound and unbound alike.
    /// </summary>
    IEnumerable<(Button Button, Action Action)> Bindings =>
    [
        (dailyBonusButton, ClaimDailyBonus), (dailyCarButton, BuyDailyCar), (dailyCarPreviewButton, OpenMarketplace),
        (shopButton, OpenShop), (rimsButton, OpenRims), (rimShelfButton, OpenRims),
        (steeringButton, OpenSteering), (hangersButton, OpenHangers),
    ];

    /// <summary>
    /// Device-local time, so 21:15:30 gives 02:44:30. Exactly at midnight a full day is left, which
    /// TotalHours shows as 24 where Hours would give 00.
    /// </summary>
    public static string MidnightCountdown()
    {
        DateTime now = BoosterClock.Device.GetLocalNow().DateTime;
        TimeSpan left = now.Date.AddDays(1) - now;
        return $"{(int)left.TotalHours:00}:{left.Minutes:00}:{left.Seconds:00}";
    }

    /// <summary>
    /// Layout is rebuilt first because the positions are measured right away. A missing or hidden
    /// target falls back to the top of the content.
    /// </summary>
    public void ScrollTo(StoreSection section)
    {
        Layouts.RebuildNow(scroll.Content.Node);
        UiRect? target = section switch { StoreSection.Gold => goldSectionAnchor, StoreSection.DailyBonus => dailyBonusRow, _ => null };
        float top = target is { Node.IsActiveInTree: true }
            ? target.BoundsIn(scroll.Viewport).YMax + SectionScrollPadding
            : scroll.Content.BoundsIn(scroll.Viewport).YMax;
        // The distance from the target's padded top to the viewport's top: with the viewport's at
        // 400 and the target's at 150, the content moves by 250.
        scroll.ScrollBy(new Vector2(0f, scroll.Viewport.Local.YMax - top));
    }

    public override void Tick()
    {
        // Ahead of the once-a-second gate, so the hole also follows layout changes that raise no
        // Scrolled event.
        FitCarWindow(default);
        if (Time.UnscaledNow < nextClockRefresh) return;
        // Unscaled time keeps the countdown running when game time is slowed or stopped.
        nextClockRefresh = Time.UnscaledNow + 1f;
        if (StoryClock.DayIndex == catalogDay) RefreshClock();
        else ShowToday();
    }

    protected override void OnBind()
    {
        foreach (var (button, action) in Bindings) BindButton(button, action);
        scroll.Scrolled += FitCarWindow;
    }

    protected override void OnUnbind()
    {
        ClearDealCards();
        foreach (var (button, action) in Bindings) UnbindButton(button, action);
        scroll.Scrolled -= FitCarWindow;
    }

    protected override void OnShow()
    {
        SetShown(steeringButton, !ComingSoonNotice.HoldsStore(StoreIntent.SteeringWheels));
        SetShown(hangersButton, !ComingSoonNotice.HoldsStore(StoreIntent.Hangers));
        StoreWallets.Watch(Refresh);
        rimShelf.Present();
        FollowStoreArea();
        ShowToday();
        // Comes after ShowToday, since the cards decide how tall the content is. The request is
        // then cleared, so it serves one showing only.
        if (RequestedSection is { } section) ScrollTo(section);
        else scroll.NormalizedPosition = place;
        RequestedSection = null;
        FitCarWindow(default);
    }

    protected override void OnHide()
    {
        place = scroll.NormalizedPosition;
        purchaseCelebration.Cancel();
        StoreWallets.Unwatch(Refresh);
        storeArea.OrNull()?.ClearUiSlot();
        // The camera's limit is lifted while storeArea still points at the area; the next showing
        // looks it up again.
        storeArea.OrNull()?.AreaCamera.SeenPart = null;
        storeArea = null;
    }

    static void OpenShop() => Navigator?.OpenCarShop();

    static void OpenMarketplace() => Navigator?.OpenCarShop(ShopTab.Marketplace);

    static void OpenRims() => Navigator?.OpenRetailStore(StoreIntent.Rims);

    static void OpenSteering() => Navigator?.OpenRetailStore(StoreIntent.SteeringWheels);

    static void OpenHangers() => Navigator?.OpenRetailStore(StoreIntent.Hangers);

    void ShowToday()
    {
        BuildDealCards();
        // Has to come before staging and Refresh, as both read the daily listing that the rotation
        // settles.
        StoryMarket.EnsureUsedRotation();
        StageDailyCar();
        Refresh();
    }

    void Refresh()
    {
        foreach (ClubStoreDealCard card in dealCards) card.Refresh();
        RefreshDailyCar();
        RefreshClock();
        RefreshDailyBonus();
    }

    void RefreshClock()
    {
        string countdown = MidnightCountdown();
        SetText(garageHeader, $"TODAY'S GARAGE  <size=75%>{countdown}</size>");
        SetText(dailyCarClock, "ENDS IN " + countdown);
        // Only the claimed label carries a countdown; before the claim the button keeps the reward
        // text from RefreshDailyBonus.
        if (AdRewards.UsedUpToday(AdPlacement.DailyBonus)) SetText(dailyBonusLabel, ClaimedLabel(countdown));
    }
}
