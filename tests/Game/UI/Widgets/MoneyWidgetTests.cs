/*
 * Checks the money displays and some neighbouring kit widgets by building them from their
 * templates, changing the saves or wallets behind them and stepping GameLoop by hand until an
 * animation has run. Silver has two figures: the cash in StorySave, and what the wallet shows,
 * which is lower by whatever HoldSilver keeps back until a release. The tests of motion sample a
 * position or width once per frame, so a jump in the middle fails even when the end is right.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class MoneyWidgetTests : WidgetTest
{
    /// <summary>
    /// The wallet shows 1000 - 100 = 900 while 100 is held. Releasing 40 as the coins land counts
    /// it up to 940, and the last 60 bring it to 1,000.
    /// </summary>
    [Fact]
    public void HeldSilverIsCountedUpWhenItsCoinsLandOnTheWalletsRestingPlace()
    {
        var (wallet, flyout) = (Kit<CurrencyWallet>("Wallet"), Kit<CurrencyFlyout>("CurrencyFlyout"));
        var icon = Middle(wallet.Node.FindDescendant("silverIcon"));
        StorySave.Data.cash = 1000;
        CurrencyWallet.HoldSilver(100);
        int completions = 0;
        Assert.Equal("900", TextOf(wallet, "cashValue"));

        // The second Play replaces the first while that is still running. Had the first one's
        // completion run as well, the count would be 11 and not 1.
        flyout.Play(WheelSpinPrizeKind.Silver, Vector2.One, () => completions += 10);
        flyout.Play(WheelSpinPrizeKind.Silver, Vector2.One, () => completions++, () => CurrencyWallet.ReleaseSilver(40));
        // At 0.78 s nothing has landed yet; at 0.98 s the count is under way, which is why the
        // range leaves out both 900 and 940.
        GameLoop.AdvanceFor(0.78f);
        Assert.Equal("900", TextOf(wallet, "cashValue"));
        GameLoop.AdvanceFor(0.2f);
        Assert.InRange(int.Parse(TextOf(wallet, "cashValue")), 901, 939);
        GameLoop.AdvanceFor(1f);
        Assert.Equal(("940", 1, false), (TextOf(wallet, "cashValue"), completions, flyout.Playing));
        Assert.Single(Heard, UICue.SilverBank);

        // The icon was measured before the wallet is shifted by 300. The target must not follow
        // the shift, or coins would fly to a place that a sliding wallet is about to leave.
        CurrencyWallet.TryGetFlyoutTarget(WheelSpinPrizeKind.Silver, out var resting);
        wallet.Node.Rect().Position += new Vector2(0, 300);
        CurrencyWallet.TryGetFlyoutTarget(WheelSpinPrizeKind.Silver, out var slidAway);
        AssertNear(resting, slidAway);
        Assert.Equal(icon.Y, slidAway.Y, 0.01f);
        // No frame is advanced before the next check, so this release has to show the full sum
        // without counting.
        CurrencyWallet.ReleaseSilverNow();
        Assert.Equal("1,000", TextOf(wallet, "cashValue"));
    }

    [Fact]
    public void AMillionairesWalletStaysInItsPlace()
    {
        var wallet = Kit<CurrencyWallet>("Wallet");
        StorySave.Data.cash = 98_765_432;
        ClubEconomy.AddGold(1_234_567, CurrencyFlow.Unknown);
        GameLoop.AdvanceFor(1f);
        // The long numbers push the unscaled width past 430 and the node's scale has to bring it
        // back to 412, so the scale here is below 412 / 430, about 0.96.
        Assert.True(wallet.Node.Rect().Size.X > 430f);
        Assert.Equal(412f, wallet.Node.Rect().Size.X * wallet.Node.LocalScale.X, 0.5f);
    }

    [Fact]
    public void ThePurseWidensAsANumberGainsADigitAndDoesNotHop()
    {
        var wallet = Kit<CurrencyWallet>("Wallet");
        GameLoop.Advance();
        List<float> places = [];
        StoryEconomy.AddCash(100_000, CurrencyFlow.Race);
        // Advance runs after the loop's body, so places[0] is the icon before the first frame of
        // the change. It must move left by over 20 in all, but by less than 5 in one frame.
        for (int frame = 0; frame < 60; frame++, GameLoop.Advance()) places.Add(Middle(wallet.Node.FindDescendant("silverIcon")).X);
        Assert.True(places[0] - places[^1] > 20f);
        Assert.True(places.Zip(places.Skip(1), (before, now) => before - now).Max() < 5f);
    }

    [Fact]
    public void TheWorkshopPointsNarrowAsTheyLoseADigitAndDoNotHop()
    {
        WorkshopPoints.Add(1100, CurrencyFlow.Unknown);
        var coin = Kit<CurrencyWallet>("Wallet").Node.FindDescendant("workshopChip").Child(0);
        GameLoop.Advance();
        List<float> places = [Middle(coin).X];
        // 1100 - 720 leaves 380, one digit fewer. The coin then moves right, so the differences
        // are taken the other way round than for the purse.
        SaveCoordinator.Transact(SaveReason.Debug, () => WorkshopPoints.TrySpendInMutation(720, CurrencyFlow.Unknown));
        for (int frame = 0; frame < 60; frame++, GameLoop.Advance()) places.Add(Middle(coin).X);
        Assert.True(places[^1] - places[0] > 10f);
        Assert.True(places.Zip(places.Skip(1), (before, now) => now - before).Max() < 5f);
    }

    [Fact]
    public void ThePurseHasRoomForAFirstPayoutBeforeItIsCountedUp()
    {
        StorySave.Data.cash = 0;
        var wallet = Kit<CurrencyWallet>("Wallet");
        var number = wallet.Node.FindDescendant("cashValue").Get<Text>();
        // The hold comes before the payout, so the 3200 is not shown until the release. The loop
        // then compares the label's room with its text on the frames of the count itself, allowing
        // half a unit.
        CurrencyWallet.HoldSilver(3200);
        StoryEconomy.AddCash(3200, CurrencyFlow.Race);
        GameLoop.AdvanceFor(1f);
        CurrencyWallet.ReleaseSilver(3200);
        for (int frame = 0; frame < 60; frame++, GameLoop.Advance()) Assert.True(number.Rect.Width >= number.PreferredWidth - 0.5f);
        Assert.Equal("3,200", number.Value);
    }

    [Fact]
    public void NoCoinsFlyWithoutAWallet() =>
        Assert.False(Kit<CurrencyFlyout>("CurrencyFlyout").Play(WheelSpinPrizeKind.Gold, Vector2.One));

    [Theory]
    [InlineData(WheelSpinPrizeKind.Silver, 999, "silver")]
    [InlineData(WheelSpinPrizeKind.Silver, 5000, "silver_pile")]
    [InlineData(WheelSpinPrizeKind.Gold, 25, "gold_stack")]
    [InlineData(WheelSpinPrizeKind.Gold, 500, "gold_stacks")]
    public void EveryHeapOfCoinsHasItsPicture(WheelSpinPrizeKind kind, int amount, string sprite)
    {
        Assert.Equal(sprite, CurrencyIcons.SpriteFor(kind, amount));
        // The right sprite name alone would not show that a picture can be found for it.
        Assert.True(CurrencyArtwork.TryResolve(kind, amount, out _, out _));
    }

    [Fact]
    public void ACountEasesOutAndEndsExactly()
    {
        var count = new CountUpValue();
        count.Play(0, 100, 1f);
        // Tuple parts are evaluated left to right, so Current is read after Tick. Halfway, 88 fits
        // a cubic ease-out: 1 - 0.5³ = 0.875, or 87.5 rounded. A negative step changes nothing, a
        // step past the end stops at 100, and a finished count ticks false.
        Assert.Equal((true, 88L), (count.Tick(0.5f), count.Current));
        Assert.Equal((false, 88L), (count.Tick(-1f), count.Current));
        Assert.Equal((true, 100L, false), (count.Tick(9f), count.Current, count.Tick(1f)));
    }

    [Fact]
    public void APayButtonChangesItsSlabAndATagItsSigns()
    {
        var (button, tag) = (Kit<PayButton>("PayButton"), Kit<PriceTag>("PriceTag"));
        button.Set("9", affordable: false);
        tag.ShowRequiredLevel(12);
        Assert.Equal((SlabKind.Short, "LVL 12"), (button.Node.Get<Slab>().Kind, TextOf(tag, "valueLabel")));

        button.Set("9", affordable: true);
        tag.Show(1200000, affordable: true);
        Assert.Equal((SlabKind.Pay, "1,200,000"), (button.Node.Get<Slab>().Kind, TextOf(tag, "valueLabel")));
        Assert.Equal((true, false), (tag.Node.Find("coinIcon").Active, tag.Node.Find("lockIcon").Active));
    }

    [Fact]
    public void CouponsAreUsedUpToThoseOwnedAndTheLastIsTakenBackByAnotherTap()
    {
        CouponWallet.Grant(CouponCategory.Rim, 3, "test");
        var selector = Kit<CouponSelector>("CouponSelector");
        var offer = RimOffer(PurchaseCurrency.Silver);
        var prices = new List<int>();
        selector.Bind(offer, () => prices.Add(offer.FinalPrice));

        // Three coupons at 25% each bring 1000 down to 250. The fourth slot is beyond the three
        // owned, so it reports no price; tapping the third again takes that coupon back and gives
        // 500.
        foreach (string slot in (string[])["third", "fourth", "third"])
            Tap(selector.Node.FindDescendant(slot));
        Assert.Equal([250, 500], prices);
        Assert.EndsWith("WILL USE 2 COUPONS · 50% OFF", TextOf(selector, "caption"));

        // The same offer priced in gold takes no coupons, so the selector hides itself and the
        // null callback is not needed.
        selector.Bind(RimOffer(PurchaseCurrency.Gold), null);
        Assert.False(selector.Node.Active);
    }

    [Fact]
    public void TheBoosterChipCountsBoostersUntilOneRunsAndThenSendsCometsRoundItsOutline()
    {
        var chip = Kit<BoosterStatusButton>("BoosterChip").Node;
        BoosterWallet.Grant(BoosterType.Silver, 5, "test");
        GameLoop.Advance();
        Assert.Equal("5", chip.Find("countBadge").FindInChildren<Text>(Search.ActiveOnly).Value);

        BoosterService.TryActivateSilver();
        GameLoop.Advance();
        Assert.False(chip.Find("countBadge").Active);
        var head = chip.Find("orbitRoot").Child(0).Rect();
        // The comet's head must keep an even 320 units a second along its path. The straight
        // distance between two frames is a little short on a curve, hence the tolerance.
        for (int frame = 0; frame < 130; frame++)
        {
            var before = head.Position;
            GameLoop.Advance();
            Assert.Equal(320f * Time.Step, Vector2.Distance(before, head.Position), 0.1f);
        }
    }

    [Fact]
    public void TheMissionsPanelShowsEmptyBarsUntilThereAreMissions()
    {
        var panel = Kit<DailyMissionsPanel>("DailyMissions");
        // The bars are looked up before there are missions and read again afterwards, so
        // RefreshMissions has to refill these same bars.
        var bars = panel.Node.FindAllInChildren<MissionBar>();
        Assert.Equal("NO MISSION", TextOf(bars[0], "nameLabel"));

        PreparedSaves.Apply(PreparedSaves.Mid);
        panel.RefreshMissions();
        Assert.Equal(DailyMissions.DefinitionAt(2).Description.ToUpperInvariant(), TextOf(bars[2], "nameLabel"));
    }

    static PurchaseOffer RimOffer(PurchaseCurrency currency) => new(
        "", "", 1000, null, currency, couponEligibility: CouponEligibility.For(CouponCategory.Rim), confirmedWithCoupons: _ => { });
}
