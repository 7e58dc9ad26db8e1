/*
 * Follows parts such as rims, spoilers, exhausts, tyres and gauge faces through the garage: looked
 * at, tried on, bought, fitted, or taken from another car. Most tests first set up ownership
 * directly through the inventories, then tap or key their way through the menus, and last compare
 * the preview car, the saved selection and the balance. What the preview car shows and what is
 * saved are separate, and many checks rest on that difference. Several tests also leave a page and
 * return, to see that scroll, key cursor, camera and try-on survive. Setup made after a page is
 * open needs a refresh before the page is used.
 */
using Vantor.Car.Look;
using Vantor.UI.Garage;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class GaragePartTests() : GarageTest("--save mid --open-held")
{
    /// <summary>
    /// Reads the mesh from the first wheel of the preview car, so it tells what is shown, whether
    /// or not that rim is fitted.
    /// </summary>
    Mesh ShownRim => WheelVisualApplicator.FindVisualTarget(Garage.Stage.PreviewCar.Wheels.First().Anchor).Get<MeshRenderer>().Mesh;

    [Fact]
    public void A_rim_shows_at_once_goes_with_back_and_stays_when_fitted()
    {
        var rim = RimInventory.Grant(ContentRegistry.GetWheelById("wheel_aero_fan"), ItemAcquisitionSource.Reward);
        Open("CUSTOMIZE", "WHEELS").CheckScreen();
        Mesh worn = ShownRim;
        TapCard(item => item is PartEntry part && part.Item == rim).CheckScreen();
        // The new rim must be on show without being fitted: the mesh differs from the worn one
        // while IsFitted is still false.
        Assert.Equal((false, false, false), (ShownRim == worn, rim.IsFitted, Garage.Node.FindDescendant("fitButton").FindDescendant("icon").Active));
        Player.Back();
        Assert.Equal((worn, false, GarageView.WheelsMenu), (ShownRim, rim.IsFitted, Garage.Current));

        TapCard(item => item is PartEntry part && part.Item == rim);
        // The restart makes sure that the fitted rim comes from the save and not from what the
        // running garage remembers.
        Open("FIT").Restart("--screen Garage");
        Assert.Equal("wheel_aero_fan", SelectionState.SelectedWheelForCurrentCar.Id);
    }

    [Fact]
    public void Parts_are_pictured_as_the_car_wears_them()
    {
        var rims = RimInventory.Grant(ContentRegistry.GetWheelById("wheel_aero_fan"), ItemAcquisitionSource.Reward);
        RimInventory.Fit(rims, CarInventory.ActiveCar);
        // Repainting gives the rim a picture unlike its definition's preview image; without it the
        // two sprites could not be told apart.
        RimInventory.Repaint(rims, "candy", "pc-2-5");
        Open("CUSTOMIZE");
        ShowsNotAsNew(RimInventory.PictureOf(rims), RimInventory.DefinitionOf(rims).PreviewImage);
        Open("WHEELS");
        ShowsNotAsNew(RimInventory.PictureOf(rims), RimInventory.DefinitionOf(rims).PreviewImage);

        var exhaust = SelectionState.SelectedExhaustForCurrentCar;
        // Set before the exhaust page is opened, so that its cards are built with this finish.
        SelectionState.SelectedExhaustFinishForCurrentCar = ExhaustFinish.Titanium;
        Player.Back().Wait(0.7f);
        Open("REAR", "EXHAUST");
        ShowsNotAsNew(exhaust.PictureIn(ExhaustFinish.Titanium), exhaust.PreviewImage);
        TapCard(item => item == exhaust);
        ShowsNotAsNew(exhaust.PictureIn(ExhaustFinish.Titanium), exhaust.PreviewImage);

        SpoilerDefinition ownWing = Car.StockSpoiler;
        Player.Back().Wait(0.7f).Back().Wait(0.7f);
        Open("SPOILER");
        ShowsNotAsNew(ownWing.PictureOn(Car), ownWing.PreviewImage);

        void ShowsNotAsNew(Sprite worn, Sprite asNew)
        {
            // Hidden pages are left out, since an image left on one of them could satisfy or spoil
            // the check. The worn picture must be there and the factory one must not.
            var shown = Garage.Node.FindAllInChildren<Image>(Search.ActiveOnly).Select(image => image.Sprite).ToList();
            Assert.Equal((true, false), (shown.Contains(worn), shown.Contains(asNew)));
        }
    }

    [Fact]
    public void Keys_wait_for_a_page_and_come_back_to_the_rim_that_they_fitted()
    {
        foreach (WheelDefinition rim in ContentRegistry.Wheels) RimInventory.Grant(rim, ItemAcquisitionSource.Reward);
        // Enter opens the page, and Up follows 0.2 seconds later while it is still on its way in.
        // The cursor must not settle on anything yet.
        Player.Press(Key.Down).Wait(0.3f).Press(Key.Enter).Wait(0.2f).Press(Key.Up).Wait(0.1f);
        Assert.Null(KeyCursor.Target);    // and not BACK, which a second Enter would press

        Player.Wait(0.7f);
        Open("WHEELS");
        VerticalCardGrid list = Garage.Node.FindInChildren<VerticalCardGrid>(Search.ActiveOnly);
        // The last rim that no car wears is chosen, so that fitting it has to move it up the list.
        int last = Garage.Items.ToList().FindLastIndex(item => item is PartEntry { Placement: PartPlacement.Free });
        OwnedItemData fitted = ((PartEntry)Garage.Items[last]).Item;
        // Scrolling comes first so that the card is in view when the cursor is placed on it.
        list.ScrollTo(last);
        KeyCursor.Wake(list.Cards[last].Node);
        // The first Enter opens the rim and the second fits it; the waits let each page arrive
        // before the next key.
        Player.Wait(0.5f).Press(Key.Enter).Wait(0.7f).Press(Key.Enter).Wait(0.7f).Back().Wait(0.7f);
        // Looked up again by its item, because the order has changed. A cursor that merely kept
        // its old index would now stand on another rim and fail.
        int now = Garage.Items.ToList().FindIndex(item => item is PartEntry part && part.Item == fitted);
        Assert.Equal((true, list.Cards[now].Node), (now < last, KeyCursor.Target));
    }

    [Theory]
    [InlineData("REAR", "SPOILER")]
    [InlineData("WHEELS")]
    public void A_list_stays_where_it_was_when_a_part_was_only_looked_at(params string[] way)
    {
        // Owning every rim makes the wheel list long enough for its last card to need scrolling.
        foreach (WheelDefinition rim in ContentRegistry.Wheels) RimInventory.Grant(rim, ItemAcquisitionSource.Reward);
        Open(["CUSTOMIZE", .. way]);
        object last = Garage.Items[^1];
        TapCard(item => item == last).Back().Wait(0.7f);
        VerticalCardGrid list = Garage.Node.FindInChildren<VerticalCardGrid>(Search.ActiveOnly);
        UiRect card = list.Cards[^1].RectTransform;
        // The centre of the last card must still be inside the list's visible area; a list that
        // jumped back to its top would leave it outside.
        Assert.True(list.Node.Rect().ScreenRect.Contains(card.ScreenRect.Center));
    }

    [Fact]
    public void Keys_come_back_from_cancel_to_the_part_that_was_tried_on()
    {
        Open("CUSTOMIZE", "REAR", "SPOILER");
        // With keys as the device there is a cursor target to remember, even though the steps
        // themselves are taps.
        Player.Device = InputDevice.Keys;
        Player.Tap("HIGH HOOP");
        Node tried = KeyCursor.Target;
        Player.Tap("CANCEL").Wait(0.7f);
        // Being the target is not enough: the card must also be reachable, so the cursor is not
        // left on a control that keys cannot use.
        Assert.Equal((tried, true, false), (KeyCursor.Target, KeyCursor.Reaches(tried.Get<Control>()), Player.Sees("CANCEL")));
    }

    [Fact]
    public void Keys_stay_with_the_tyre_that_they_bought_as_it_moves_up()
    {
        Open("CUSTOMIZE", "WHEELS");
        TapCard(item => item is PartEntry { Item.IsFitted: true });
        Open("TIRES");
        // The first row of keys goes down to the last tyre and opens it, the second buys it and
        // confirms. Both depend on the order of tyres and buttons, so a change in either needs new
        // keys here.
        Key[] toTheLast = [Key.Down, Key.Down, Key.Down, Key.Down, Key.Enter], toBuy = [Key.Enter, Key.Enter, Key.Down, Key.Enter];
        foreach (Key key in toTheLast.Concat(toBuy)) Player.Press(key).Wait(0.7f);
        // The target is checked by its text, not its position, because the bought tyre has moved
        // to another place in the list.
        Assert.Equal(("AZURE SPEC", false), (KeyCursor.Target.FindInChildren<Text>(Search.ActiveOnly)?.Value, Player.Sees("CANCEL")));
    }

    [Fact]
    public void Rims_that_a_car_wears_without_a_record_are_not_lost_to_the_next_ones()
    {
        // Together with the next line this leaves the car wearing a rim that has no inventory
        // item: the fitted record is discarded, then the wheel id is written straight to the car's
        // loadout.
        ItemInventory.Discard(RimInventory.FittedItem(Garage.FocusedCar)?.instanceId);
        GarageCustomizationStore.SetWheelIdForKey(CarLoadoutKey.ForInstance(Garage.FocusedCar.instanceId), "wheel_aero_fan");
        var next = RimInventory.Grant(ContentRegistry.Wheels.First(wheel => wheel.Id != "wheel_aero_fan"), ItemAcquisitionSource.Reward);
        Open("CUSTOMIZE", "WHEELS");
        TapCard(item => item is PartEntry part && part.Item == next);
        Open("FIT");
        // Fitting the next rim must first turn the unrecorded one into an owned item, so exactly
        // one of it is counted afterwards.
        Assert.Equal((next, 1), (RimInventory.FittedItem(Garage.FocusedCar), ItemInventory.CountOf(ItemKind.Rim, "wheel_aero_fan")));
    }

    [Fact]
    public void The_way_to_the_shop_stays_when_a_steering_wheel_is_owned()
    {
        SteeringWheelInventory.Grant(ContentRegistry.SteeringWheels[0], ItemAcquisitionSource.Reward);
        Open("CUSTOMIZE", "CABIN", "steeringWheelButton").CheckScreen();
        Assert.True(Player.Sees("SHOP"));
        // One tap is enough to fit a steering wheel that is owned; no FIT step follows.
        TapCard(item => item is PartEntry);
        Assert.NotNull(SteeringWheelInventory.FittedItem(Garage.FocusedCar));
    }

    [Fact]
    public void A_rim_of_another_car_is_swapped_only_after_a_yes()
    {
        var other = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        var rim = RimInventory.Grant(ContentRegistry.GetWheelById("wheel_aero_fan"), ItemAcquisitionSource.Reward);
        RimInventory.Fit(rim, other);
        // Kept so that the swap can be checked from both sides: each car must end up with the rim
        // the other had.
        var own = RimInventory.FittedItem(Garage.FocusedCar);
        Open("CUSTOMIZE", "WHEELS");
        TapCard(item => item is PartEntry part && part.Item == rim).CheckScreen();
        // CANCEL must leave the rim on the other car; only SWAP, below, may move it.
        Open("FIT", "CANCEL");
        Assert.Same(rim, RimInventory.FittedItem(other));
        Open("FIT", "SWAP");
        Assert.Equal((rim, own), (RimInventory.FittedItem(Garage.FocusedCar), RimInventory.FittedItem(other)));
    }

    [Fact]
    public void A_rim_of_another_car_that_is_not_wanted_after_all_lets_the_player_out()
    {
        var other = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        var rim = RimInventory.Grant(ContentRegistry.GetWheelById("wheel_aero_fan"), ItemAcquisitionSource.Reward);
        RimInventory.Fit(rim, other);
        Open("CUSTOMIZE");
        // Goes to the wheel list directly from the side menu, so the last Back has to lead there
        // and not to the wheels menu.
        Garage.Push(GarageView.Wheels);
        Player.Wait(0.7f).Settle();
        Mesh worn = ShownRim;
        TapCard(item => item is PartEntry part && part.Item == rim);
        Assert.NotSame(worn, ShownRim);
        // Going back with another car's rim tried on brings up a question. Its CANCEL puts the
        // worn rim back and stays on the list; a second Back must then leave without asking again.
        Player.Back();
        Open("CANCEL").CheckScreen();
        Assert.Equal((GarageView.Wheels, worn), (Garage.Current, ShownRim));
        Player.Back();
        Assert.Equal((GarageView.SideMenu, rim), (Garage.Current, RimInventory.FittedItem(other)));
    }

    [Fact]
    public void A_spoiler_that_is_tried_on_is_still_on_the_car_after_a_look_at_the_store()
    {
        // Searches the car on every call, so the comparison after the store uses the spoiler that
        // is on it then.
        Mesh Worn() => Garage.Stage.PreviewCar.Node.FindDescendant(SpoilerVisualApplicator.InstanceName).FindInChildren<MeshRenderer>().Mesh;
        Open("CUSTOMIZE", "REAR", "SPOILER");
        // Neither at hand nor locked, so a tap can only try it on and the page shows a preview.
        TapCard(item => item is SpoilerDefinition wing && !BoltOn.Of(wing).IsReady && ContentLocks.IsUnlocked(wing));
        Mesh tried = Worn();
        Player.Tap("goldValue").WaitFor<ClubStoreScreenView>().Back().Back().WaitFor<GarageScreenView>();
        Assert.Equal((true, tried), (Player.Sees("PREVIEW"), Worn()));
    }

    [Fact]
    public void A_performance_part_is_still_in_the_middle_after_a_look_at_the_store()
    {
        Open("CUSTOMIZE", "performanceButton");
        // The second item is used because the first would also be selected by a carousel that had
        // simply started over.
        TapCard(item => item == Garage.Items[1]).Tap("goldValue").WaitFor<ClubStoreScreenView>().Back().Back().WaitFor<GarageScreenView>();
        Assert.Equal(1, Garage.Node.FindInChildren<HorizontalCarousel>().SelectedIndex);
    }

    [Fact]
    public void The_booth_shows_the_car_as_before_after_a_look_at_the_store()
    {
        Open("CUSTOMIZE", "PAINT");
        Vector3 lens = Garage.Stage.AreaCamera.Node.Position;
        Player.Tap("goldValue").WaitFor<ClubStoreScreenView>().Back().Back().WaitFor<GarageScreenView>().Wait(0.7f);
        // The distance is rounded to one decimal, so a drift of 0.04 counts as none while 0.1
        // fails. The camera may still be moving slightly.
        Assert.Equal((true, 0f), (Garage.Stage.InBooth, MathF.Round(Vector3.Distance(lens, Garage.Stage.AreaCamera.Node.Position), 1)));
    }

    [Fact]
    public void A_spoiler_is_tried_for_nothing_bought_once_and_taken_by_another_car()
    {
        Open("CUSTOMIZE", "REAR", "SPOILER");
        var wing = Garage.Items.OfType<SpoilerDefinition>().First(part => !BoltOn.Of(part).IsReady && ContentLocks.IsUnlocked(part));
        var (before, saved) = (Silver, SelectionState.SelectedSpoilerForCurrentCar);
        Assert.True(TapCard(item => item == wing).CheckScreen().Sees("PREVIEW"));
        Player.Back();
        // Trying on and going back must change neither the silver nor the saved spoiler.
        Assert.Equal((GarageView.Spoiler, before, saved), (Garage.Current, Silver, SelectionState.SelectedSpoilerForCurrentCar));

        TapCard(item => item == wing);
        Open("06_Footer/pay");
        Pay();
        Assert.Equal((before - BoltOnInventory.Price(ItemKind.Spoiler), wing), (Silver, SelectionState.SelectedSpoilerForCurrentCar));

        var other = CarInventory.AddCar(Car.Id, CarAcquisitionSource.Reward);
        // Hands the bought spoiler to a second car of the same model, which leaves the focused car
        // without it. The list is already open and knows nothing of this, hence the refresh below.
        BoltOnInventory.Fit(BoltOnInventory.FittedItem(Garage.FocusedCar, ItemKind.Spoiler), other);
        Garage.RefreshView(immediateCamera: true);
        TapCard(item => item == wing);
        Open("GET IT").CheckScreen();
        Open("TAKE");
        // Taking it moves the one copy: the other car has none left, and the focused car wears it
        // again.
        Assert.Equal((null, wing), (BoltOnInventory.FittedItem(other, ItemKind.Spoiler), SelectionState.SelectedSpoilerForCurrentCar));
    }

    [Fact]
    public void A_spoiler_can_be_taken_off_any_of_many_cars()
    {
        const string Wing = "wing_lip";
        // Only models that this wing fits are used, and the player's own model is left out. Each
        // of these cars then gets its own copy of the wing, so the popup has one row per car.
        var wearers = ContentRegistry.Cars.Where(model => model != Car && BoltOnInventory.FitsCar(ItemKind.Spoiler, Wing, model))
            .Select(model => CarInventory.AddCar(model.Id, CarAcquisitionSource.Reward)).ToList();
        foreach (OwnedCarData car in wearers)
            BoltOnInventory.Fit(BoltOnInventory.Grant(ItemKind.Spoiler, Wing, ItemAcquisitionSource.Reward), car);
        Open("CUSTOMIZE", "REAR", "SPOILER");
        TapCard(item => item is SpoilerDefinition { Id: Wing });
        // The rows may not fit the popup, so it is scrolled by the name of the first car before
        // the last row is tapped.
        Open("GET IT").CheckScreen().Scroll(GarageScreenView.CarName(wearers[0]), -40f).Wait(1f);
        Player.Tap(Player.Popups.Top.Node.FindAllInChildren<PartCopiesRow>().Last().Node.FindDescendant("takeButton"));
        Assert.Null(BoltOnInventory.FittedItem(wearers.Last(), ItemKind.Spoiler));
    }

    [Fact]
    public void Of_two_cars_of_one_model_the_swap_tells_which_is_which()
    {
        var rim = RimInventory.Grant(ContentRegistry.GetWheelById("wheel_aero_fan"), ItemAcquisitionSource.Reward);
        // A second car of the same model makes the model name useless for telling the two apart,
        // so both the page and the question must say THE OTHER CAR.
        RimInventory.Fit(rim, CarInventory.AddCar(Car.Id, CarAcquisitionSource.Reward));
        Open("CUSTOMIZE", "WHEELS");
        TapCard(item => item is PartEntry part && part.Item == rim);
        Assert.True(Player.Sees("ON THE OTHER CAR"));
        Assert.True(Open("FIT").Sees("is on THE OTHER CAR"));
    }

    [Fact]
    public void A_double_click_on_a_spoiler_at_hand_fits_it()
    {
        SpoilerDefinition[] wings = [.. ContentRegistry.Spoilers.Where(wing => BoltOnInventory.FitsCar(ItemKind.Spoiler, wing.Id, Car))];
        foreach (SpoilerDefinition wing in wings) BoltOnInventory.Grant(ItemKind.Spoiler, wing.Id, ItemAcquisitionSource.Reward);
        Open("CUSTOMIZE", "REAR", "SPOILER");
        var grid = Garage.Node.FindInChildren<VerticalCardGrid>(Search.ActiveOnly);
        foreach (SpoilerDefinition wing in wings)
        {
            // Looked up anew in each round, since fitting the previous wing may have changed the
            // order.
            int index = Garage.Items.ToList().IndexOf(wing);
            grid.ScrollTo(index);
            // One frame lets the scroll take effect, so that the card's position is read where it
            // now stands.
            Player.Frame();
            Vector2 place = grid.Cards[index].VisualRect.ScreenRect.Center;
            // Both taps hit the same screen point 0.1 seconds apart, even if the first one moves
            // the card. That is what a real double click does.
            Player.TapAt(place).Wait(0.1f).TapAt(place).Wait(0.6f).Settle();
            Assert.Same(wing, SelectionState.SelectedSpoilerForCurrentCar);
        }
    }

    [Theory]
    [InlineData("REAR", "EXHAUST", "tabRow", "KAIDO")]
    [InlineData("WHEELS", "STANCE", "plate", "TIRES")]
    public void A_panel_glides_to_the_height_of_another_tab(string menu, string page, string panel, string tab)
    {
        Open("CUSTOMIZE", menu, page);
        UiRect moving = Garage.Node.FindAllInChildren<UiRect>(Search.ActiveOnly).First(rect => rect.Node.Name == panel);
        Player.TapNow(tab);
        List<float> edges = [];
        // Records the panel's lower edge over 20 frames, the first time before any frame has
        // passed since the tap.
        for (int frame = 0; frame < 20; frame++, Player.Frame()) edges.Add(moving.ScreenRect.YMin);
        Assert.True(Math.Abs(edges[^1] - edges[0]) > 10f);
        // Compares neighbouring frames: edges of 100, 130 and 150 give steps of 30 and 20, which
        // pass. A panel that jumped the whole way in one frame would exceed the limit of 40.
        Assert.True(edges.Zip(edges.Skip(1), (before, now) => Math.Abs(now - before)).Max() < 40f);
    }

    [Fact]
    public void The_list_of_exhausts_keeps_its_size_on_its_way_out()
    {
        Open("CUSTOMIZE", "REAR", "EXHAUST");
        UiRect list = Garage.Node.FindInChildren<VerticalCardGrid>(Search.ActiveOnly).Node.Rect();
        float height = list.Height;
        // Escape starts the way out, and the height is then checked on every frame until the list
        // is no longer active, so a change halfway through is caught too.
        for (Player.Press(Key.Escape); list.Node.IsActiveInTree; Player.Frame()) Assert.Equal(height, list.Height);
    }

    [Fact]
    public void A_factory_wing_comes_off_and_goes_on_again()
    {
        var winged = CarInventory.AddCar("GT4R", CarAcquisitionSource.Reward);
        TapCard(item => item == winged);
        Open("SELECT", "CUSTOMIZE", "REAR", "SPOILER", "NONE").CheckScreen();
        Assert.Null(SelectionState.SelectedSpoilerForCurrentCar);
        // Exactly one card may carry the mark, so it must have left the wing when NONE took it.
        Assert.Single(Player.Texts, "ON CAR");
        TapCard(item => item == Car.StockSpoiler);
        Assert.Same(Car.StockSpoiler, SelectionState.SelectedSpoilerForCurrentCar);
        Assert.Single(Player.Texts, "ON CAR");
    }

    [Fact]
    public void A_locked_spoiler_costs_gold_and_no_silver()
    {
        ClubEconomy.AddGold(1000, CurrencyFlow.Unknown);
        Open("CUSTOMIZE", "REAR", "SPOILER");
        var wing = Garage.Items.OfType<SpoilerDefinition>().Last();
        // Guards the setup: with an unlocked spoiler the purchase would cost silver and the test
        // would prove nothing about gold.
        Assert.False(ContentLocks.IsUnlocked(wing));
        // Worked out before paying. Silver is expected unchanged, and the gold falls by the skip
        // price derived from the spoiler's silver price.
        var after = (Silver, ClubEconomy.Gold - ContentLocks.SkipGold(BoltOnInventory.Price(ItemKind.Spoiler)), wing);
        TapCard(item => item == wing);
        Open("06_Footer/pay");
        Pay();
        Assert.Equal(after, (Silver, ClubEconomy.Gold, SelectionState.SelectedSpoilerForCurrentCar));
    }

    [Fact]
    public void A_gauge_face_is_bought_and_one_that_is_only_tried_does_not_leave_the_garage()
    {
        Open("CUSTOMIZE");
        Garage.OpenGaugeCluster();
        Player.Wait(0.7f);
        Open("ILLUMINATION", "gaugeThemeNextButton").CheckScreen().Back();
        // Back only ends the try-on here; the page itself stays open.
        Assert.Equal(GarageView.GaugeThemes, Garage.Current);
        Open("gaugeThemeNextButton");
        // One press of the next button leads to IceBlue, so its price is the one that must be
        // taken.
        int after = Silver - GaugeFaceInventory.Price(GaugeClusterTheme.IceBlue);
        Open("06_Footer/pay");
        Pay();
        Assert.Equal((after, GaugeClusterTheme.IceBlue), (Silver, GaugeClusterSettings.Theme));
        // Another theme is tried, then a different screen is shown at once without going back. The
        // bought theme must still be the one in the settings.
        Open("gaugeThemeNextButton").Navigator.Host.Show(Vantor.UI.Framework.MenuClasses.FindScreen("Sample"), default, immediate: true);
        Assert.Equal(GaugeClusterTheme.IceBlue, GaugeClusterSettings.Theme);
    }
}
