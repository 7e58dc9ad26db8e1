/*
 * Drives the tune-up screen through a scripted player and checks what each input buys, by
 * comparing the points balance, the silver and the parts still on offer before and after. That
 * state is static, so each test boots a named save first and grants points only afterwards. The
 * waits between presses decide whether a press counts, so they belong to what is tested. Tests
 * about notes start from OpenWithNotes, which brings the screen up with its first note showing.
 */
using Vantor.Story;
using Vantor.UI.Garage;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class TuneUpTests : SceneTest
{
    [Fact]
    public void Points_buy_at_once_Silver_is_asked_for_and_the_way_on_is_taken_once()
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save mid");
        var car = TuneUpOffer.Car;
        // The first part's price in points is added to whatever the save holds, so the first
        // purchase needs no silver and the second has only the old balance to draw on.
        int cost = new WorkshopPoints.PartQuote(TuneUpOffer.Price(car, TuneUpOffer.NextParts(car)[0])).Points;
        var (silver, parts) = (StoryEconomy.Cash, TuneUpOffer.NextParts(car).Count);
        WorkshopPoints.Add(cost, CurrencyFlow.Unknown);
        // These taps begin right after the boot and come 0.3 seconds apart. None may buy, although
        // the points suffice; only the tap after a full second's rest does.
        for (int i = 0; i < 4; i++) player.Tap("buyButton").Wait(0.3f);
        Assert.Equal(parts, TuneUpOffer.NextParts(car).Count);
        player.Wait(1f).CheckScreen().Tap("buyButton");
        Assert.Equal((silver, parts - 1, false), (StoryEconomy.Cash, TuneUpOffer.NextParts(car).Count, player.Popups.IsOpen));

        // Read before the purchase, because the split depends on the balance: the points go first,
        // down to 0, and silver covers the remainder once the question is answered with Down and
        // Enter.
        int topUp = TuneUpOffer.Split(car, TuneUpOffer.NextParts(car)[0]).Silver;
        player.Wait(0.5f).Tap("buyButton").CheckScreen().Press(Key.Down).Press(Key.Enter).Wait(0.7f);
        Assert.Equal((silver - topUp, 0), (StoryEconomy.Cash, WorkshopPoints.Balance));

        int continued = 0;
        // The callback counts how often the way on is taken. A second Back must not run it again.
        TuneUpScreenView.PrepareForPostRace(() => continued++);
        player.Back().Back();
        Assert.Equal(1, continued);
    }

    [Fact]
    public void Enter_goes_on_and_spends_points_only_after_an_arrow()
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save late").Wait(1f);
        int points = WorkshopPoints.Balance;
        player.Press(Key.Up).Press(Key.Up).Press(Key.Enter).Wait(1f);
        Assert.True(WorkshopPoints.Balance < points);

        int continued = 0;
        // Booting the same save again restores the points spent above, so the balance can be
        // compared with the first reading. Without an arrow key, Enter must leave it untouched and
        // run the callback instead.
        player = ScriptedPlayer.Boot("--screen TuneUp --save late").Wait(1f);
        TuneUpScreenView.PrepareForPostRace(() => continued++);
        player.Press(Key.Enter);
        Assert.Equal((points, 1), (WorkshopPoints.Balance, continued));
    }

    [Fact]
    public void The_chosen_part_glows_unless_Enter_means_something_else()
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save mid");
        var rim = player.View<TuneUpScreenView>().Node.FindInChildren<CardLook>().Node.FindDescendant("frame").Get<Plate>();
        // Waits a second after the input so that the rim's colour has settled; its red channel
        // stands for the brightness.
        float Light(Action press)
        {
            press();
            player.Wait(1f);
            return rim.Rim.R;
        }
        // The readings build on each other from left to right: untouched, then Down moves off the
        // part, then Up returns to it and must restore exactly the first value.
        float glowing = Light(() => { }), beside = Light(() => player.Press(Key.Down)), framed = Light(() => player.Press(Key.Up));
        Assert.True(beside < glowing && framed == glowing, $"{glowing} {beside} {framed}");
    }

    [Fact]
    public void A_double_click_buys_one_part()
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save mid").Wait(1f);
        int parts = TuneUpOffer.NextParts(TuneUpOffer.Car).Count;
        WorkshopPoints.Add(1_000_000, CurrencyFlow.Unknown);
        // TapNow is used with no wait between the two, so the second tap arrives while the first
        // purchase is still being shown. Points are plentiful, so only the screen itself can hold
        // it back.
        player.TapNow("buyButton").TapNow("buyButton").Wait(0.5f);
        Assert.Equal(parts - 1, TuneUpOffer.NextParts(TuneUpOffer.Car).Count);
    }

    /// <summary>
    /// The side is where the next card starts, seen from its final place: 1 is right, -1 is left.
    /// int.MaxValue stands for the last card, which has no right neighbour, so the one on its left
    /// moves in.
    /// </summary>
    [Theory, InlineData(0, 1), InlineData(2, 1), InlineData(int.MaxValue, -1)]
    public void Into_the_place_of_a_bought_part_the_one_beside_it_glides(int bought, int side)
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save mid").Wait(1f);
        WorkshopPoints.Add(1_000_000, CurrencyFlow.Unknown);
        var row = player.View<TuneUpScreenView>().Node.FindInChildren<HorizontalCarousel>();
        int last = row.Cards.Count - 1;
        row.Select(bought, immediate: true, notify: true);
        player.Wait(1f);
        float before = Place(bought - 1);
        player.TapNow("buyButton");
        float first = Place(row.SelectedIndex);
        // The card to the left must not jump when its neighbour is bought. For card 0 there is
        // none, and Place gives 0 both times.
        if (bought < last) Assert.Equal(before, Place(bought - 1), tolerance: 1f);
        player.Wait(1f);
        // Dividing by 50 and rounding ignores small shifts: 20 pixels become 0, 60 become 1. After
        // the last card is bought, the selection falls back to the new last index, last - 1.
        Assert.Equal((Math.Min(bought, last - 1), side), (row.SelectedIndex, Math.Sign(MathF.Round((first - Place(row.SelectedIndex)) / 50f))));

        float Place(int card) => row.Cards.ElementAtOrDefault(card)?.VisualRect.ScreenRect.Center.X ?? 0f;
    }

    [Fact]
    public void Whoever_taps_on_and_on_buys_on()
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save mid").Wait(1f);
        int parts = TuneUpOffer.NextParts(TuneUpOffer.Car).Count;
        WorkshopPoints.Add(1_000_000, CurrencyFlow.Unknown);
        // Five taps at this pace buy three parts: a purchase swallows some taps, but steady
        // tapping must not keep the button shut for good.
        for (int tap = 0; tap < 5; tap++) player.TapNow("buyButton").Wait(0.3f);
        Assert.Equal(parts - 3, TuneUpOffer.NextParts(TuneUpOffer.Car).Count);
    }

    [Fact]
    public void Once_only_the_engine_is_missing_the_player_is_sent_to_the_garage()
    {
        var player = ScriptedPlayer.Boot("--screen TuneUp --save prologue-done").Wait(1f);
        WorkshopPoints.Add(1_000_000, CurrencyFlow.Unknown);
        // Runs until no part is on offer. Rewards that appear on the way are tapped away first, so
        // that the next tap reaches the button.
        while (TuneUpOffer.NextParts(TuneUpOffer.Car) is [_, ..])
        {
            player.Tap("buyButton").Wait(1f);
            while (RewardOverlays.AnyVisible) player.TapAnywhere().Wait(0.5f);
        }
        Assert.Equal(1, TuneUpOffer.CompletedStage(TuneUpOffer.Car));
        Assert.True(player.CheckScreen().Sees("CHOOSE YOUR ENGINE IN THE GARAGE"));
        Assert.False(player.Sees("NOTHING MORE TO FIT"));
    }

    [Fact]
    public void Whoever_taps_the_notes_away_in_a_hurry_buys_nothing()
    {
        (ScriptedPlayer player, int points) = OpenWithNotes();
        // The button's place is read once and tapped as a bare position, since notes lie over the
        // screen and the taps are meant for whatever is on top.
        Vector2 install = player.View<TuneUpScreenView>().Node.FindDescendant("buyButton").Rect().ScreenRect.Center;
        for (int tap = 0; tap < 6; tap++) player.TapAt(install).Wait(0.4f);
        Assert.Equal((false, points), (ContextualTutorialService.IsRunning, WorkshopPoints.Balance));
        player.Wait(1f).TapAt(install);
        Assert.True(WorkshopPoints.Balance < points);
    }

    [Fact]
    public void The_part_that_a_note_points_at_is_bought_by_a_tap_on_it()
    {
        (ScriptedPlayer player, int points) = OpenWithNotes();
        player.TapAnywhere().WaitForText("Fit it now, or later.").Wait(1f).Tap("buyButton");
        Assert.True(WorkshopPoints.Balance < points);
    }

    /// <summary>
    /// Three presses with different effects: the first turns to the second note, the next closes it
    /// and only puts the cursor on the button, and the third spends the points.
    /// </summary>
    [Fact]
    public void Whoever_answers_that_note_with_a_gamepad_stands_on_the_part_and_fits_it_with_the_next_press()
    {
        (ScriptedPlayer player, int points) = OpenWithNotes();
        player.Press(PadButton.South).WaitForText("Fit it now, or later.").Wait(1f).Press(PadButton.South).Wait(1f);
        Assert.Equal(("buyButton", points), (KeyCursor.Target?.Name, WorkshopPoints.Balance));
        player.Press(PadButton.South);
        Assert.True(WorkshopPoints.Balance < points);
    }

    [Fact]
    public void Whoever_presses_again_when_nothing_came_of_the_first_press_gets_the_part()
    {
        (ScriptedPlayer player, int points) = OpenWithNotes();
        player.Press(PadButton.South).WaitForText("Fit it now, or later.").Wait(1f).Press(PadButton.South);
        // Half a second apart, a press may still be ignored; by the last of these the part must
        // have been bought.
        player.Wait(0.5f).Press(PadButton.South).Wait(0.5f).Press(PadButton.South);
        Assert.True(WorkshopPoints.Balance < points);
    }

    static (ScriptedPlayer Player, int Points) OpenWithNotes()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        // Done on another screen, so that the notes count as unseen and the points are there
        // before the tune-up screen opens. The restart has to keep both.
        ContextualTutorialService.ResetProgress();
        WorkshopPoints.Add(1_000_000, CurrencyFlow.Unknown);
        return (player.Restart("--screen TuneUp --notes").WaitForText("A NOTE FROM ZARUZA").Wait(1f), WorkshopPoints.Balance);
    }
}
