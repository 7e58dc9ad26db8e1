/*
 * Checks the purchase popup and the notices for locked content: what they charge, what they
 * refuse, and how keys, gamepad and taps lead through them. Most tests add money, show an offer
 * whose callback records the purchase in a local variable, press keys, and compare that variable
 * or the balance with the screen. The last test covers how a rim's name is split into brand and
 * model.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class PurchasePopupTests : MenuTest
{
    /// <summary>
    /// One thing changes in each case: the price falls to 90 while the purchase stays possible, or
    /// it stays at 100 while the purchase does not. Even a lower price is refused, as it is not the
    /// one shown.
    /// </summary>
    [Theory]
    [InlineData(90, true)]
    [InlineData(100, false)]
    public void A_purchase_that_has_changed_is_refused(int priceNow, bool stillPossible)
    {
        bool bought = false;
        // Covers the price, so that a lack of silver cannot be what stops the purchase.
        StoryEconomy.AddCash(100, CurrencyFlow.Unknown);
        PurchasePopup.Show(new PurchaseOffer(
            "Paint", "Red", 100, () => bought = true, PurchaseCurrency.Silver,
            currentPrice: () => priceNow, revalidate: () => stillPossible));
        Assert.True(Player.Settle().Press(Key.Enter).Press(Key.Down).Press(Key.Enter).Wait(0.3f).CheckScreen().Sees("Purchase changed."));
        Assert.False(bought);
    }

    [Fact]
    public void An_arrow_to_the_left_leads_to_the_way_out_and_buys_nothing()
    {
        bool bought = false;
        StoryEconomy.AddCash(100, CurrencyFlow.Unknown);
        PurchasePopup.Show(new PurchaseOffer("Paint", "Red", 100, () => bought = true, PurchaseCurrency.Silver));
        Player.Settle().Press(Key.Left).Wait(0.2f).Press(Key.Enter).Settle();
        Assert.Equal((false, false), (bought, Player.Popups.IsOpen));
    }

    [Fact]
    public void No_more_gold_covers_a_shortfall_than_the_player_was_shown()
    {
        // Stays null until the callback runs, which tells a purchase that was refused from one
        // approved with no gold.
        int? approved = null;
        ClubEconomy.AddGold(5000, CurrencyFlow.Unknown);
        StoryEconomy.AddCash(5000, CurrencyFlow.Unknown);
        Show();
        // Silver goes while the popup is open, so the shortfall grows from the 1000 shown to 6000,
        // and Enter must not approve gold for that.
        StoryEconomy.TrySpend(5000, CurrencyFlow.Paint);
        Player.Press(Key.Down).Press(Key.Enter).Back();
        Assert.Null(approved);
        Show();
        Player.CheckScreen().Press(Key.Down).Press(Key.Enter);
        Assert.Equal(EconomyFormulas.GoldFor(1000), approved);

        // The price is worked out from the silver at the time of the call, so each showing starts
        // with a shortfall of exactly 1000.
        void Show()
        {
            PurchasePopup.Show(new PurchaseOffer(
                "Paint", "Red", StoryEconomy.Cash + 1000, null, PurchaseCurrency.Silver, coverFlow: CurrencyFlow.Paint,
                confirmedWithCover: (_, gold) => approved = gold));
            Player.Settle();
        }
    }

    [Fact]
    public void On_its_way_out_a_paid_receipt_does_not_ask_for_more()
    {
        StoryEconomy.AddCash(100, CurrencyFlow.Unknown);
        // The price is all the silver there is. After paying, the balance is 0, and a receipt that
        // compared the price with it again would ask for more.
        int price = StoryEconomy.Cash;
        PurchasePopup.Show(new PurchaseOffer(
            "Paint", "Red", price, null, PurchaseCurrency.Silver, couponEligibility: CouponEligibility.For(CouponCategory.Paint),
            confirmedWithCoupons: _ => StoryEconomy.TrySpend(price, CurrencyFlow.Paint)));
        // No Settle after the last key, so the popup is still on screen when its texts are read.
        Player.Settle().Press(Key.Down).Press(Key.Enter);
        Assert.Equal((0, true, false), (StoryEconomy.Cash, Player.Sees("AFTER PURCHASE"), Player.Sees("YOU NEED")));
    }

    [Fact]
    public void What_workshop_points_pay_is_off_the_price_that_the_receipt_takes_from_the_silver()
    {
        StoryEconomy.AddCash(1000, CurrencyFlow.Unknown);
        WorkshopPoints.Add(20, CurrencyFlow.Unknown);
        PurchasePopup.Show(new PurchaseOffer("", "Filter", 500, null, PurchaseCurrency.Silver, confirmedWithWorkshopPoints: (_, _) => { }));
        // The line must show the old price with the arrow and also the 300 left to pay in silver,
        // once the points have taken off 200.
        Assert.True(Player.Settle().CheckScreen().Sees("500 → ") && Player.Sees("300"));
    }

    [Fact]
    public void The_popup_glides_to_its_new_height_as_workshop_points_are_kept_back()
    {
        WorkshopPoints.Add(50, CurrencyFlow.Unknown);
        PurchasePopup.Show(new PurchaseOffer("", "Filter", 500, null, PurchaseCurrency.Silver, confirmedWithWorkshopPoints: (_, _) => { }));
        UiRect panel = Player.Settle().Popups.Top.Panel;
        List<float> heights = [panel.Height];
        // The finger goes down in the middle of the slider and stays there, which keeps back part
        // of the points and makes the popup taller.
        Player.Touch(PointerAction.Down, Player.Locate("slider"));
        for (int frame = 0; frame < 30; frame++)
        {
            Player.Frame();
            heights.Add(panel.Height);
        }
        Player.Touch(PointerAction.Up, Player.Locate("slider")).CheckScreen();
        Assert.True(heights[^1] > heights[0] + 200f);
        // Compares each frame's height with the next: the popup has to grow by more than 200 in
        // all, but by less than 100 in any one frame, so a jump fails.
        Assert.True(heights.Zip(heights.Skip(1), (before, now) => now - before).Max() < 100f);
    }

    [Fact]
    public void The_way_back_leads_out_of_the_help_before_it_leaves_the_purchase()
    {
        PopupHandle purchase = PurchasePopup.Show(new PurchaseOffer("Paint", "Red", 100, null, PurchaseCurrency.Silver, detail: "It is red."))!;
        // East closes only the help, so the second tap can open it again.
        Player.Settle().Tap("infoTip").Press(PadButton.East).Tap("infoTip");
        Assert.True(Player.Sees("It is red."));
        // The tuple is evaluated from left to right, so Back has run before IsOpen is read.
        Assert.Equal((false, true), (Player.Back().Sees("It is red."), purchase.IsOpen));
        Player.Back();
        Assert.False(purchase.IsOpen);
    }

    [Fact]
    public void The_help_opens_below_a_name_of_two_lines()
    {
        PurchasePopup.Show(new PurchaseOffer("Aero", "Yoraku\nAero Fan", 100, null, PurchaseCurrency.Silver, detail: "A flat cover.", icon: TuningKits.Icon));
        Node popup = Player.Settle().Tap("infoTip").Popups.Top.Panel.Node;
        // Screen Y grows upwards, so the help's top edge may not reach above the lower edge of the
        // name.
        Assert.True(popup.FindDescendant("infoTip").FindDescendant("panel").Rect().ScreenRect.YMax
            <= popup.FindDescendant("itemNameLabel").Rect().ScreenRect.Y);
    }

    [Fact]
    public void The_help_cuts_nothing_in_two()
    {
        // Gives the coupon selector something to offer, as the loop below looks it up by name.
        CouponWallet.Grant(CouponCategory.Rim, 2, "test");
        PurchasePopup.Show(new PurchaseOffer(
            "Buy Part", "Aero Fan", 100, null, PurchaseCurrency.Silver, detail: "A flat cover.\nIt hides the brakes.", highlight: "You own 1",
            couponEligibility: CouponEligibility.For(CouponCategory.Rim), confirmedWithCoupons: _ => { }));
        Node popup = Player.Settle().Tap("infoTip").Popups.Top.Panel.Node;
        Rect help = popup.FindDescendant("panel").Rect().ScreenRect;
        foreach (string name in new[] { "highlightChip", "couponSelector", "receipt" })
        {
            Rect below = popup.FindDescendant(name).Rect().ScreenRect;
            // Each part must lie wholly below the help's lower edge or not reach beneath it. With
            // that edge at 300, a part from 250 to 290 passes and so does one from 310 to 340, but
            // one from 280 to 340 is cut and fails.
            Assert.True(below.YMin >= help.YMin - 1f || below.YMax <= help.YMin, name);
        }
    }

    [Fact]
    public void A_skip_whose_item_cannot_be_handed_over_keeps_the_gold()
    {
        ClubEconomy.AddGold(500, CurrencyFlow.Unknown);
        int gold = ClubEconomy.Gold, asked = 0;
        // The callback counts its calls and returns false, since 1 < 0 does not hold; that tells
        // the notice that the item was not handed over.
        LockedContentNotice.OfferSkip(30, "The wing", "WING", 2000, () => ++asked < 0);
        Player.Settle().CheckScreen().Press(Key.Down).Press(Key.Enter).Settle();
        Assert.Equal((gold, 1), (ClubEconomy.Gold, asked));
    }

    [Fact]
    public void Quick_taps_on_something_locked_get_one_notice()
    {
        // The four calls come at about 0, 1, 2 and 3.7 seconds. Only two notices may open, so the
        // quick repeats are swallowed and the one after the longer pause is not.
        foreach (float pause in (float[])[1f, 1f, 1.7f, 0f])
        {
            LockedContentNotice.Show(30, " ");
            Player.Wait(pause);
        }
        Assert.Equal(2, Player.Popups.OpenCount);
    }

    /// <summary>
    /// A brand alone leaves an empty model. Verrenix begins with the letters of a brand but is
    /// another word, so the name stays whole and gets no logo.
    /// </summary>
    [Theory]
    [InlineData("verren Leaf Ten", true, "Leaf Ten")]
    [InlineData("Yoraku", true, "")]
    [InlineData("Verrenix Ten", false, "Verrenix Ten")]
    public void A_brand_is_the_whole_first_word(string name, bool branded, string model)
    {
        RimBrands.Split(name, out var logo, out string label);
        Assert.Equal((branded, model), (logo != null, label));
    }
}
