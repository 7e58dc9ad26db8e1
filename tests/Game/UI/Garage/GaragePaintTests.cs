/*
 * Tests the garage's paint pages for the body, single panels and rims, together with the camera
 * moves between them. A test opens pages and swatches by label or node name, tries a paint on the
 * preview and then pays or goes back; what was saved is read from SelectionState,
 * GarageCustomizationStore or RimInventory. Swatch names and saved ids go together, as Colour-4
 * with Shade-5 is stored as pc-4-5. Tests of motion step single frames, since a jump would not
 * show in the final position.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.UI.Garage;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class GaragePaintTests : GarageTest
{
    static PaintColor BodyColor => SelectionState.SelectedPaintColorForCurrentCar;

    [Fact]
    public void Paint_is_free_to_try_paid_once_and_there_after_a_restart()
    {
        GarageCustomizationStore.SetVehicleWear(Car, VehicleWearSettings.CompletelyDirty);
        var (before, silver) = (BodyColor, Silver);
        Open("CUSTOMIZE", "PAINT", "paintButton", "Chip-satin").CheckScreen();
        Assert.True(Player.Sees("PREVIEW") && !Player.Sees("BACK"));
        Player.Back();
        // The first Back ends the preview and stays on the paint page, with colour and silver as
        // they were.
        Assert.Equal((GarageView.Paint, before, silver, false), (Garage.Current, BodyColor, Silver, Player.Sees("PREVIEW")));

        Open("Chip-pearl", "Colour-4", "Shade-5", "pay");
        Pay();
        Assert.Equal(("pc-4-5", silver - PaintJobCost.Price("pearl"), true), (BodyColor.Id, Silver, CarCare.IsSpotless(Car)));
        Player.Restart();
        Assert.Equal(("pc-4-5", "pearl"), (BodyColor.Id, SelectionState.SelectedPaintPresetForCurrentCar.Id));
    }

    [Fact]
    public void Two_fingers_that_leave_the_car_at_once_do_not_swing_it_round()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton");
        Both(PointerAction.Down);
        Vector3 eye = Garage.Stage.AreaCamera.Node.Position;
        Both(PointerAction.Up);
        Assert.True(Vector3.Distance(eye, Garage.Stage.AreaCamera.Node.Position) < 0.05f);

        // Both events are sent before a frame runs, so the game meets them together. The fingers
        // stand at 30% and 60% of the width; were the lift of one taken for a drag by the other,
        // the camera would leap.
        void Both(PointerAction action)
        {
            for (int finger = 1; finger < 3; finger++)
                Input.SendPointer(new PointerInput(finger, action, Screen.Size * new Vector2(0.3f * finger, 0.65f)));
            Player.Wait(1f);
        }
    }

    [Fact]
    public void The_gift_for_the_first_paint_is_counted_up_in_a_purse_that_stands_still()
    {
        // Removes both the receipt and the grant, so that the gift counts as not yet given and is
        // paid out when the page opens.
        EarlyCareerReceipts.Data.earlyCareerReceiptIds.Remove(EarlyCareerReceipts.PaintTourCompleted);
        EarlyCareerReceipts.Data.earlyCareerGrantIds.Remove(EarlyCareerReceipts.PaintTourSilverGrant);
        int before = Silver;
        Open("CUSTOMIZE", "PAINT").TapNow("paintButton").WaitUntil(() => Silver > before, "the gift");
        UiRect coin = Scenes.Find<CurrencyWallet>().Node.FindDescendant("silverIcon").Rect();
        float place = coin.ScreenRect.XMin;
        // One frame after the payment the purse may not show the full sum yet, and a second later
        // it must. The coin's left edge is compared because a growing number could push it aside.
        Assert.False(Player.Frame().Sees($"{Silver:N0}"));
        Assert.True(Player.Wait(1f).Sees($"{Silver:N0}"));
        Assert.Equal(place, coin.ScreenRect.XMin, 0.5f);
    }

    [Fact]
    public void At_the_end_of_the_shades_right_does_not_lead_up_to_a_colour_that_peeks_out()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton", "Colour-6");
        // Starts the key cursor on Colour-6: one step right, one down to the shades, then nine to
        // the right. The last steps must stop at Shade-9 and not climb to a colour.
        KeyCursor.Wake(Garage.Node.FindDescendant("Colour-6"));
        Walk(PadButton.Right, 1);
        Walk(PadButton.Down, 1);
        Walk(PadButton.Right, 9);
        Assert.Equal("Shade-9", KeyCursor.Target?.Name);

        void Walk(PadButton way, int steps)
        {
            for (int step = 0; step < steps; step++) Player.Press(way).Wait(0.3f);
        }
    }

    [Fact]
    public void A_pin_fades_as_the_camera_leaves_its_panel()
    {
        Node sill = Open("CUSTOMIZE", "PAINT", "paintButton").View<GarageScreenView>().Node.FindDescendant("sillPin");
        Player.TapNow("hoodPin");
        List<float> alphas = [1f];
        // Records the pin after each of 40 frames and counts a pin that is switched off as 0. The
        // list begins with 1, so a drop in the very first frame is caught too.
        for (int frame = 0; frame < 40; frame++, Player.Frame()) alphas.Add(sill.Active ? sill.Get<OpacityGroup>().Alpha : 0f);
        Assert.Equal(0f, alphas[^1]);
        // The steepest fall between two frames must stay under 0.5; a pin that vanished at once
        // would give 1.
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => before - now).Max() < 0.5f);
    }

    [Fact]
    public void No_spoiler_keeps_the_trunk_and_the_roof_from_being_picked()
    {
        CarInventory.SetActive(CarInventory.Add("Lissa", CarAcquisitionSource.Reward).instanceId);
        Player.Restart("--screen Garage");
        Open("CUSTOMIZE", "PAINT", "paintButton", "trunkPin");
        Assert.True(Player.Sees("TRUNK"));
        // The roof is asked for from the spoiler's view, where the spoiler must not take the tap
        // meant for it.
        Open("spoilerPin", "roofPin");
        Assert.True(Player.Sees("ROOF"));
    }

    [Theory]
    [InlineData("Citizen", false)]    // black all over
    [InlineData("Lissa", true)]
    public void Only_a_spoiler_that_takes_paint_has_a_pin(string car, bool painted)
    {
        CarInventory.SetActive(CarInventory.Add(car, CarAcquisitionSource.Reward).instanceId);
        Player.Restart("--screen Garage");
        Open("CUSTOMIZE", "PAINT", "paintButton", "trunkPin");
        Assert.Equal(painted, Garage.Node.FindDescendant("spoilerPin").Active);
    }

    [Fact]
    public void A_panel_costs_its_share_and_follows_the_body_again_for_nothing()
    {
        // Fixes the body at gloss pc-2-5, so Colour-4 turns the roof to pc-4-5 and Colour-2 later
        // matches the body again.
        SelectionState.SelectedPaintPresetForCurrentCar = PaintPresetCatalog.GetById("gloss");
        SelectionState.SetPaintColor(Car, "pc-2-5");
        int after = Silver - PaintJobCost.ElementPrice("gloss");
        Open("CUSTOMIZE", "PAINT", "paintButton", "roofPin", "Colour-4", "pay");
        Pay();
        Assert.Equal(("pc-4-5", "pc-2-5", after), (Panels().Get(PaintElement.Roof).Id, BodyColor.Id, Silver));
        Open("Colour-2").CheckScreen();
        // Trying the body's colour is free, but the roof keeps its paid paint until pay is
        // pressed.
        Assert.True(Panels().Has(PaintElement.Roof) && Player.Sees("FREE"));
        Open("pay").Back();
        Assert.Equal((false, after, GarageView.Paint), (Panels().Has(PaintElement.Roof), Silver, Garage.Current));
        // Having no paint of its own is not enough: a panel with a factory second tone must also
        // be marked as following the body.
        Assert.True(Panels().FollowsBody(PaintElement.Roof), "a car with a second tone would show its factory roof");
    }

    [Theory]
    [InlineData("roof", PaintElement.Roof, true)]    // satin, and paid for
    [InlineData("sill", PaintElement.Sill, true)]    // the factory's second tone
    [InlineData("hood", PaintElement.Hood, false)]    // as the body
    public void Whoever_passes_the_bodys_own_paint_keeps_what_a_panel_has(string pin, PaintElement panel, bool differs)
    {
        OwnedCarData twoTone = CarInventory.AddCar("Pacifico", CarAcquisitionSource.Reward);
        TapCard(item => item == twoTone);
        TapCard(item => item == twoTone);
        SelectionState.SelectedPaintPresetForCurrentCar = PaintPresetCatalog.GetById("gloss");
        SelectionState.SetPaintColor(Car, "pc-2-5");
        // The roof gets the body's colour id in another finish, so the two differ by satin against
        // gloss alone.
        GarageCustomizationStore.SetPaintElement(Car, PaintElement.Roof, "satin", "pc-2-5");
        PaintElementSet before = Panels();

        Open("PAINT", "paintButton", pin + "Pin", "Chip-plastic", "previousFinishButton");
        // Passing the body's paint offers a panel that differs the change to it, marked FREE. A
        // panel that already matches has nothing to buy, so BACK stands there.
        Assert.Equal((differs, !differs), (Player.Sees("FREE"), Player.Sees("BACK")));
        Player.Back();
        // Nothing was paid, so passing by must leave the stored panels as they were.
        Assert.Equal((before, before.Has(panel)), (Panels(), Panels().Has(panel)));
    }

    static PaintElementSet Panels() => GarageCustomizationStore.GetPaintElements(Car);

    [Fact]
    public void The_page_opens_at_the_cars_colour_and_another_finish_leaves_the_colours_where_they_stand()
    {
        SelectionState.SetPaintColor(Car, "pc-21-5");
        Open("CUSTOMIZE", "PAINT", "paintButton");
        Node strip = Garage.Node.FindDescendant("colourScroll"), thumb = Garage.Node.FindDescendant("thumb");
        // The car wears the last colour, so the strip must stand at its end, 1, and the thumb's
        // right edge must meet the strip's to within 10 pixels.
        Assert.Equal(1f, strip.Get<ScrollView>().NormalizedPosition.X, 0.01f);
        Assert.Equal(strip.Rect().ScreenRect.XMax, thumb.Rect().ScreenRect.XMax, 10f);

        Open("Colour-17");
        Vector2 chosen = Player.Locate("Colour-17");
        Open("Chip-satin");
        Assert.Equal(chosen, Player.Locate("Colour-17"));
    }

    [Fact]
    public void Whoever_taps_on_as_the_page_leaves_tries_nothing_more()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton");
        Vector2 swatch = Player.Locate("Colour-4");
        // Taps where the swatch stood while the page is still going away; the place has to be
        // taken beforehand.
        Player.Press(Key.Escape).WaitUntil(() => Garage.Current == GarageView.PaintMenu, "the paint menu").TapAt(swatch).Wait(0.7f).Settle();
        Assert.Equal((GarageView.PaintMenu, true, false), (Garage.Current, Player.Sees("BACK"), Player.Sees("PREVIEW")));
    }

    [Fact]
    public void Whoever_asks_for_gold_while_painting_a_car_comes_back_to_its_paint()
    {
        OwnedCarData second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        TapCard(item => item == second);
        Open("PAINT", "paintButton", "Colour-12", "Wallet", "CLOSE").WaitFor<ClubStoreScreenView>().Back().WaitFor<GarageScreenView>();
        // The Akira was focused but never selected, so the way back from the store has to remember
        // the focus and the page, not the active car.
        Assert.Equal((GarageView.Paint, second, true), (Garage.Current, Garage.FocusedCar, Player.CheckScreen().Sees("BACK")));
        Player.Back();
        Assert.Equal(GarageView.PaintMenu, Garage.Current);
    }

    [Fact]
    public void The_camera_stays_off_the_floor_and_back_returns_to_the_view_before()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton").Wait(1f);
        Vector3 before = Eye();
        Open("sillPin");
        // Drags upward by a quarter of the screen's height to send the camera down; its eye must
        // still stay at least 0.45 high.
        Player.DragAt(new Vector2(Screen.Width * 0.5f, Screen.Height * 0.7f), new Vector2(0, Screen.Height * 0.25f)).Wait(1f);
        Assert.InRange(Eye().Y, 0.45f, 0.8f);
        Player.Back().Wait(1.5f);
        Assert.Equal(0f, Vector3.Distance(before, Eye()), 0.1f);

        Vector3 Eye() => Garage.Stage.AreaCamera.Node.Position;
    }

    [Fact]
    public void A_quick_flick_turns_the_car_as_far_as_a_slow_drag()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton").Wait(1f);
        Vector2 from = (Vector2)Screen.Size * new Vector2(0.3f, 0.7f), way = new(Screen.Width * 0.3f, 0f);
        // The quick drag takes two frames: the first gets the press and 40% of the way, the second
        // 80% and the lift at 100%. The last fifth arrives with the lift alone and must count as
        // well.
        float slow = TurnedBy(() => Player.DragAt(from, way)), quick = TurnedBy(() =>
        {
            Send(PointerAction.Down, 0f);
            Send(PointerAction.Move, 0.4f);
            Player.Frame();
            Send(PointerAction.Move, 0.8f);
            Send(PointerAction.Up, 1f);
            Player.Frame();
        });
        // Without this, two drags that turned nothing would pass as equal.
        Assert.True(slow > 10f);
        Assert.Equal(slow, quick, 0.1f);

        void Send(PointerAction action, float share) => Input.SendPointer(new PointerInput(0, action, from + way * share));

        float TurnedBy(Action drag)
        {
            float before = Yaw();
            drag();
            // Lets the swing run out before the heading is read again.
            Player.Wait(1f);
            return MathF.Abs(Maths.DeltaAngle(before, Yaw()));
        }

        float Yaw() => Turn.Heading(Garage.Stage.AreaCamera.Node.Forward);
    }

    [Fact]
    public void The_car_stands_still_as_its_paint_is_opened_and_left()
    {
        Open("CUSTOMIZE", "PAINT").Wait(1f);
        float before = Height();
        Player.TapNow("paintButton");
        Watch();
        Player.Press(Key.Escape);
        Watch();

        // Measured as a share of the screen's height, so the 0.02 allowed below does not depend on
        // the resolution.
        float Height() => Garage.Stage.AreaCamera.WorldToScreen(Garage.Stage.PreviewCar.Node.Position).Y / Screen.Height;

        void Watch()
        {
            for (int frame = 0; frame < 90; frame++)
            {
                Player.Frame();
                Assert.Equal(before, Height(), 0.02f);
            }
        }
    }

    [Fact]
    public void From_the_paint_the_camera_glides_to_the_rims_and_back()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton").Wait(1f);
        Player.TapNow("rimsPin");
        // The lower bound proves that the camera moved at all, the upper one that it did not jump
        // there in a single frame.
        Assert.InRange(LongestStep(), 0.05f, 0.6f);
        Player.Press(Key.Escape);
        Assert.InRange(LongestStep(), 0.05f, 0.6f);

        float LongestStep()
        {
            float longest = 0f;
            for (int frame = 0; frame < 60; frame++)
            {
                Vector3 before = Garage.Stage.AreaCamera.Node.Position;
                Player.Frame();
                longest = MathF.Max(longest, Vector3.Distance(before, Garage.Stage.AreaCamera.Node.Position));
            }
            return longest;
        }
    }

    [Fact]
    public void From_each_panel_the_pins_of_the_next_can_be_tapped()
    {
        Open("CUSTOMIZE", "PAINT", "paintButton");
        // The order counts: each pin is tapped from the view of the panel before it, the hood's
        // from the sill, for example.
        foreach (string panel in new[] { "sill", "hood", "roof", "trunk" })
        {
            Open(panel + "Pin").Wait(1f);
            Assert.True(Player.Sees(panel), panel);
        }
    }

    [Fact]
    public void A_locked_finish_with_two_colours_is_refused_aloud_without_the_gold_and_bought_with_it()
    {
        int price = ContentLocks.SkipGold(PaintJobCost.Price("colorshift")), refusals = 0;
        var (gold, silver) = (ClubEconomy.Gold, Silver);
        Assert.False(ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForPaintFinish("colorshift")));
        Open("CUSTOMIZE", "PAINT", "paintButton", "Colour-4", "Shade-5");
        // Steps back through the finishes until BASE appears, which a finish with two colours
        // shows. The number of presets bounds the search.
        for (int i = 0; i < PaintPresetCatalog.All.Count && !Player.Sees("BASE"); i++) Player.Tap("previousFinishButton");
        Open("shiftTab", "Shade-3").CheckScreen();
        // Listens during this one tap, so that cues from other taps are not counted, and lets go
        // afterwards because Played is shared.
        UIAudio.Played += Count;
        Open("pay");
        UIAudio.Played -= Count;
        Assert.Equal((1, gold, "gloss"), (refusals, ClubEconomy.Gold, SelectionState.SelectedPaintPresetForCurrentCar.Id));

        // Exactly the price is added and then spent, so the gold ends at its first value. The
        // silver must not change, and the purchase unlocks the finish as well.
        ClubEconomy.AddGold(price, CurrencyFlow.Unknown);
        Open("pay");
        PaintPreset saved = SelectionState.SelectedPaintPresetForCurrentCar;
        Assert.Equal(("colorshift", "pc-4-5", gold, silver), (saved.Id, BodyColor.Id, ClubEconomy.Gold, Silver));
        Assert.EndsWith("-3", saved.ShiftColorId);
        Assert.True(ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForPaintFinish("colorshift")));

        void Count(UICue cue) => refusals += cue == UICue.Denied ? 1 : 0;
    }

    [Fact]
    public void The_lip_of_a_two_tone_rim_is_refinished_apart_from_its_face()
    {
        OwnedItemData rims = RimInventory.Grant(ContentRegistry.Wheels.First(wheel => wheel.twoTonePaint), ItemAcquisitionSource.Reward);
        RimInventory.Repaint(rims, "gloss", "pc-2-5");
        RimInventory.Fit(rims, CarInventory.ActiveCar);
        // The rims were fitted in the inventory alone; this puts them on the preview car before
        // the page opens.
        Garage.Stage.RestoreSavedLook();
        int after = Silver - RimRefinishCost.Price("gloss");
        Open("CUSTOMIZE", "PAINT", "paintButton").Wait(1f);
        Vector3 eye = Garage.Stage.AreaCamera.Node.Position;
        Open("rimsPin", "lipPin", "Chip-gloss", "Colour-4", "Shade-5", "pay");
        Pay();
        rims = RimInventory.FittedItem(CarInventory.ActiveCar);
        // The face keeps pc-2-5 while the lip takes pc-4-5, for the price of one refinish in
        // gloss.
        Assert.Equal(("pc-2-5", "pc-4-5", after), (RimInventory.ColorOf(rims).Id, RimInventory.LipOf(rims).ColorId, Silver));
        // Two steps lead back, from the lip to the rims and on to the paint page, where the camera
        // must stand as it did before.
        Player.Back().Back().Wait(1f);
        Assert.Equal(GarageView.Paint, Garage.Current);
        Assert.Equal(0f, Vector3.Distance(eye, Garage.Stage.AreaCamera.Node.Position), 0.1f);
    }
}
