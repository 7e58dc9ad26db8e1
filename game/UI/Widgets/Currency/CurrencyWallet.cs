using Vantor.App;
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Rewards;
using Vantor.UI.Stores;

namespace Vantor.UI.Widgets;

/// <summary>Shows the player's Silver, Gold and workshop points, less what is held back for coins that are still in the air.</summary>
public sealed partial class CurrencyWallet : Component
{
    const float PunchSeconds = 0.24f, PunchScale = 0.22f, WideningUnitsPerSecond = 200f;

    [Authored] Text cashValue, goldValue, workshopValue;
    [Authored] Node workshopChip, goldMoreSign;
    [Authored] UiRect positionRoot;
    [Authored] Graphic silverIcon, goldIcon;
    [Authored] Button goldMoreButton;

    Vector2 authoredRootPosition;
    ChipCount[] counts = [];

    /// <summary>
    /// Tells how Gold is earned, before the offers that take it. While a run's results or what follows them stand on the screen the store
    /// stays shut, since the run would never be left as it should.
    /// </summary>
    public static void OpenGoldPacks()
    {
        if (MenuNavigator.Instance is not { } navigator || RewardOverlays.AnyVisible) return;
        KeyCursor.LeaveBehind();    // it stands on every page, and is no place to come back to
        bool stays = MenuNavigator.IsLeavingRun(navigator.CurrentScreen, MenuNavigator.ClubStore);
        if (stays || !navigator.OpenClubStore(StoreSection.Gold, Tell)) Tell();

        static void Tell() => StoreNotices.HowToEarnGold("GOLD");
    }

    public void ClaimFlyoutTarget() => instance = this;

    public void Refresh()
    {
        RefreshHeld();
        workshopChip.Active = WorkshopPoints.Balance > 0;
    }

    public void RefreshHeld()
    {
        foreach (ChipCount count in counts) count.Write();
    }

    protected override void OnCreate()
    {
        counts =
        [
            new(goldHold, () => ClubEconomy.Gold, goldValue), new(silverHold, () => StoryEconomy.Cash, cashValue),
            new(new CurrencyHold(), () => WorkshopPoints.Balance, workshopValue),
        ];
        authoredRootPosition = positionRoot.Position;
        UIAudio.AddClickSound(goldMoreButton);
        goldMoreButton.Clicked += OpenGoldPacks;
    }

    protected override void OnEnable()
    {
        Shown.Add(this);
        ClaimFlyoutTarget();
        StoryEconomy.Changed += Refresh;
        ClubEconomy.Changed += Refresh;
        WorkshopPoints.Changed += Refresh;
        HoldChanged += RefreshHeld;
        Refresh();

        // A new driver is not let into the store yet, so nothing invites him there. It opens while he looks on, and the sign comes later.
        goldMoreSign.Active = FeatureAccess.Resolve(FeatureId.ClubStore).CanOpen;
        foreach (ChipCount count in counts) count.FitRoom(float.PositiveInfinity);
    }

    protected override void OnDisable()
    {
        Shown.Remove(this);
        if (instance == this) Shown.LastOrDefault()?.ClaimFlyoutTarget();
        StoryEconomy.Changed -= Refresh;
        ClubEconomy.Changed -= Refresh;
        WorkshopPoints.Changed -= Refresh;
        HoldChanged -= RefreshHeld;
        foreach (ChipCount count in counts) count.Rest();
    }

    protected override void OnFrame()
    {
        foreach (ChipCount count in counts) count.Tick();
    }

    /// <summary>One balance: it counts up while its hold does, and then swells once.</summary>
    sealed class ChipCount(CurrencyHold hold, Func<int> live, Text label)
    {
        readonly LayoutSize room = label.Node.GetOrAdd<LayoutSize>();
        int shown = -1, balance = -1;
        bool counting;
        float punchLeft, width;

        public void Write()
        {
            if (balance != live()) width = label.Measure(LocaleFormatting.Integer(balance = live())).X;
            if (!label.Node.IsActiveInTree) FitRoom(float.PositiveInfinity);    // the first workshop points come with their chip
            int value = hold.Shown(balance, Time.UnscaledNow);
            if (counting && !hold.Counting) punchLeft = PunchSeconds;
            counting = hold.Counting;
            if (value != shown) label?.Value = LocaleFormatting.Integer(value);
            shown = value;
        }

        public void Tick()
        {
            if (counting) Write();
            FitRoom(WideningUnitsPerSecond * MenuMotion.Step);
            if (punchLeft <= 0f) return;
            punchLeft = counting ? 0f : Math.Max(0f, punchLeft - Time.UnscaledFrame);
            label?.Node.LocalScale = new Vector3(1f + PunchScale * MathF.Sin(Maths.Pi * punchLeft / PunchSeconds));
        }

        /// <summary>The chip glides to the width of the balance, and has room for what is held back before that is counted up.</summary>
        public void FitRoom(float step) => room.Preferred = room.Preferred.WithX(Maths.MoveTowards(room.Preferred.X, width, step));

        public void Rest()
        {
            (counting, punchLeft) = (false, 0f);
            label?.Node.LocalScale = Vector3.One;
        }
    }
}
