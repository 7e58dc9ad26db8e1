/*
 * Plays through the garage's car list and workshop: choosing, selling, buying back, revealing,
 * cleaning and upgrading cars. The tests act through the inherited Player, TapCard, Open and Pay,
 * and compare the silver with sums worked out from the game's own price functions beforehand. The
 * focused car is the one looked at and the active car the one selected; several tests turn on that
 * difference. Others make sure that one press does not count twice, so the waits between their
 * taps are part of what is tested.
 */
using Vantor.Car.Preview;
using Vantor.Story.Dialogue;
using Vantor.UI.FrontEnd;
using Vantor.UI.Garage;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class GarageCarTests : GarageTest
{
    /// <summary>
    /// A shader global does not belong to one screen, so darkness that is not reset would outlast
    /// the garage.
    /// </summary>
    static bool IsDark => Shader.Globals.GetVector("_PlaceDark") != Vector4.Zero;

    [Fact]
    public void A_car_is_selected_sold_and_bought_back()
    {
        OwnedCarData first = CarInventory.ActiveCar, second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        // The tap puts the Akira on the stage, while the active car stays the first one until
        // SELECT is pressed.
        Assert.Equal(("Akira", first), (Garage.Stage.PreviewCar.AppliedDefinition.Id, CarInventory.ActiveCar));
        Open("SELECT").CheckScreen();
        Assert.Same(second, CarInventory.ActiveCar);

        // Purse and quote are read ahead of the sale, which takes the car out of the inventory.
        int before = Silver, worth = CarSale.QuoteFor(second).CarShare;
        Open("CUSTOMIZE", "SELL").CheckScreen().Press(Key.Down).Press(Key.Enter).Wait(0.5f);
        Player.Back().WaitForText("CANCEL").Settle().Press(Key.Down).Press(Key.Enter).Wait(0.5f);    // from the question to the offer and again
        Vector2 ok = Open("SELL IT").Locate("OK");
        Player.TapAt(ok).Wait(0.2f).TapAt(ok).Wait(0.7f).Settle().CheckScreen();    // behind the button stands the next car
        Assert.Equal((before + worth, GarageView.CarList, first), (Silver, Garage.Current, Garage.FocusedCar));

        int price = CarSale.BuybackPrice(CarSale.SoldCars.Single());
        // The first tap brings the sold car's card to the front, the second acts on it and leads
        // to the payment.
        TapCard(item => item is SoldCarEntry);
        TapCard(item => item is SoldCarEntry);
        Pay();
        // The car is recognised by its instanceId, so buying it back must return the very entry
        // that was sold and not a new one of the same model.
        Assert.Equal((before + worth - price, second.instanceId), (Silver, Garage.FocusedCar.instanceId));
    }

    [Fact]
    public void The_name_on_the_next_card_is_not_cut_off_with_it()
    {
        CarInventory.AddCar("TRI-7", CarAcquisitionSource.Reward);
        Player.Wait(1.5f);
        // Looks through what is seen in front and not through the whole tree. Single fails if the
        // name is hidden and also if it shows twice.
        Text name = Sight.Frontmost().Select(seen => seen.Graphic).OfType<Text>().Single(text => Sight.WordsOf(text) == "TRI-7 ARROWHEAD");
        Rect ink = name.Mesh.Bounds.Transformed(name.Rect.ToScreen);
        // The ink is in screen pixels; its right edge may not pass the width of the screen.
        Assert.InRange(ink.XMax, ink.XMin, Screen.Width);
    }

    [Fact]
    public void A_car_is_selected_without_a_mouse()
    {
        OwnedCarData second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        Player.Wait(0.5f).Press(Key.Down).Wait(0.2f);
        Player.Press(Key.Enter).Wait(0.1f).Press(Key.Enter).Settle();    // the card reads SELECT, and a double press means no more
        Assert.Equal((second, GarageView.CarList), (CarInventory.ActiveCar, Garage.Current));
        Player.Wait(0.4f).Press(Key.Enter).Settle();    // now it reads CUSTOMIZE
        Assert.Equal(GarageView.SideMenu, Garage.Current);
    }

    [Fact]
    public void Whoever_looks_round_the_shop_comes_back_to_the_car_that_they_looked_at()
    {
        OwnedCarData second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        Open("shopButton").WaitFor<Vantor.UI.Stores.CarShopScreenView>().Back().WaitFor<GarageScreenView>();
        // The focus returns to the Akira although it was never selected, so it cannot have been
        // derived from the active car.
        Assert.Equal((second, false), (Garage.FocusedCar, CarInventory.ActiveCar == second));
    }

    [Fact]
    public void A_tap_of_the_touchpad_that_ends_a_talk_does_not_tap_the_car_as_well()
    {
        // One point serves both purposes: taps here lead the talk on, and the car stands behind
        // it.
        Vector2 car = (Vector2)Screen.Size * new Vector2(0.5f, 0.54f);
        Player.Settle();
        DialoguePlayer.Play("s1.kit.vurov.grid");
        while (DialoguePlayer.IsPlaying)
        {
            // Press and release come together.
            Player.Wait(0.6f);
            Input.SendPointer(new PointerInput(0, PointerAction.Down, car));
            Player.Touch(PointerAction.Up, car);
        }
        Assert.Equal(GarageView.CarList, Player.Wait(1f).View<GarageScreenView>().Current);
        // The same tap opens the side menu once the talk is over, which proves that the point does
        // hit the car and that the check before it was not passed by a miss.
        Assert.Equal(GarageView.SideMenu, Player.TapAt(car).Settle().View<GarageScreenView>().Current);
    }

    [Fact]
    public void A_double_click_on_the_way_here_does_not_tap_the_car_as_well()
    {
        Player.Back().WaitFor<MainMenuScreenView>().Tap("PLAY").WaitFor<PlayScreenView>().Tap("panelButton");
        Vector2 garage = Player.Locate("ContextButton");
        // The second click comes 0.2 seconds after the first, with the garage already on its way,
        // and must not reach the car there.
        Player.TapAt(garage).Wait(0.2f).TapAt(garage).WaitFor<GarageScreenView>().Wait(0.5f);
        Assert.Equal(GarageView.CarList, Garage.Current);
    }

    [Fact]
    public void Whoever_buys_a_car_back_too_late_is_told()
    {
        OwnedCarData second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        Open("SELECT", "CUSTOMIZE", "SELL").Press(Key.Down).Press(Key.Enter).Wait(0.5f);
        Open("SELL IT", "OK");
        TapCard(item => item is SoldCarEntry);
        TapCard(item => item is SoldCarEntry);
        int silver = Silver;
        // Tick 1 lies at the very start of the .NET calendar, so the sale is far older than any
        // term for buying back.
        CarSale.SoldCars.Single().soldUtcTicks = 1;
        Pay();
        Player.WaitForText("Too late").Settle().CheckScreen();
        Assert.Equal((silver, 1), (Silver, CarInventory.Count));
    }

    [Fact]
    public void Every_car_of_a_large_garage_has_its_picture()
    {
        // The active car stays as it is; the cars added here merely fill the list, with 16 models
        // at the most.
        foreach (CarDefinition car in ContentRegistry.Cars.Take(16)) CarInventory.AddCar(car.Id, CarAcquisitionSource.Reward);
        Player.Navigator.GoToMainMenu();
        Player.WaitFor<MainMenuScreenView>().Settle().Navigator.RevealCarInGarage(CarInventory.ActiveCar.instanceId);
        Player.WaitFor<GarageScreenView>().WaitForText("IT'S YOURS").Wait(0.7f).TapAt((Vector2)Screen.Size / 2f).Wait(0.6f);
        Player.WaitUntil(() => !RuntimeCarPreviewService.IsBusy, "the pictures").CheckScreen();
    }

    [Fact]
    public void A_new_car_arrives_in_the_dark_and_the_lamps_come_on_even_if_the_player_leaves()
    {
        OwnedCarData bought = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        Reveal();
        Player.WaitUntil(() => !IsDark, "the lamps").WaitForText("IT'S YOURS").CheckScreen().Wait(0.7f);
        Player.TapAt((Vector2)Screen.Size / 2f).Wait(0.6f).CheckScreen();
        Assert.Equal((bought.instanceId, GarageView.CarList), (Garage.FocusedCar.instanceId, Garage.Current));

        // The second reveal is left while it is still dark, so the lamps have to be restored by
        // leaving and not by the end of the show.
        Reveal();
        Player.Navigator.GoToMainMenu();
        Player.WaitFor<MainMenuScreenView>();
        Assert.False(IsDark);

        // Goes by way of the main menu so that the garage is entered afresh, and returns when the
        // dark has begun and the garage screen is there.
        void Reveal()
        {
            Player.Navigator.GoToMainMenu();
            Player.WaitFor<MainMenuScreenView>().Settle().Navigator.RevealCarInGarage(bought.instanceId);
            Player.WaitUntil(() => IsDark, "the dark garage").WaitFor<GarageScreenView>();
        }
    }

    [Fact]
    public void A_tap_on_the_car_opens_its_menu_where_the_last_car_cannot_be_sold_and_held_tiles_say_so()
    {
        Vector2 car = Garage.Stage.AreaCamera.WorldToScreen(Garage.Stage.PreviewCar.Node.Position + Vector3.Up * 0.7f).XY;
        // A press held for half a second is no tap, so the list must stay.
        Player.Touch(PointerAction.Down, car).Wait(0.5f).Touch(PointerAction.Up, car).Frame();
        Assert.Equal(GarageView.CarList, Garage.Current);
        // The same height but 200 pixels beyond the left edge of the screen, where no car can be
        // hit.
        Player.TapAt(car with { X = -200f }).Frame();
        Assert.Equal(GarageView.CarList, Garage.Current);
        Player.TapAt(car).Wait(0.7f).CheckScreen();
        Assert.True(Open("SELL").Sees("Can't Sell This Car"));
        Assert.True(Open("OK", "CABIN").Sees("This feature is coming soon."));
        Player.Back().Back();
        Assert.Equal(GarageView.CarList, Garage.Current);
    }

    [Fact]
    public void The_longest_car_is_whole_on_the_pages_of_its_rear()
    {
        OwnedCarData longest = CarInventory.AddCar("2500G", CarAcquisitionSource.Reward);
        TapCard(item => item == longest);
        foreach (GarageView page in (GarageView[])[GarageView.Exhaust, GarageView.Spoiler, GarageView.Muffler])
        {
            Garage.Push(page);
            Player.Settle().Wait(1f);
            // The corners span 1.6 across and 4.4 along the car at a height of 0.8, in its own
            // space. Their X on the screen alone is checked, so the car may reach over the top or
            // bottom.
            foreach (var corner in (Vector3[])[new(-0.8f, 0.8f, -2.2f), new(0.8f, 0.8f, -2.2f), new(-0.8f, 0.8f, 2.2f), new(0.8f, 0.8f, 2.2f)])
            {
                Vector3 place = Garage.Stage.PreviewCar.Node.PointToWorld(corner);
                Assert.InRange(Garage.Stage.AreaCamera.WorldToScreen(place).X, 0f, Screen.Width);
            }
        }
    }

    [Fact]
    public void Detailing_in_the_booth_is_paid_once_and_the_car_returns_to_the_bay()
    {
        GarageCustomizationStore.SetVehicleWear(Car, VehicleWearSettings.CompletelyDirty);
        // Taken after the dirt is put on and before the cleaning, so the price is that of the
        // dirty car.
        int after = Silver - CarCare.Price(Car);
        float lens = Lens();
        Open("CUSTOMIZE", "PAINT");
        Assert.NotNull(Garage.Stage.BoothCamera);
        Open("DETAILING");
        Pay().Wait(1.5f).Settle();
        Assert.Equal((after, false), (Silver, CarCare.Needs(Car)));
        Assert.True(Open("DETAILING").Sees("FULLY CLEAN"));
        Player.Back().Back().Wait(1f);
        // Back in the side menu the booth's camera must be gone and the car of the bay visible
        // again; either one alone would leave a wrong picture.
        Assert.Equal((GarageView.SideMenu, true), (Garage.Current, Garage.Stage.BoothCamera == null && Garage.Stage.PreviewCar.Node.IsActiveInTree));
        Player.Back().Wait(1f);
        Assert.Equal(lens, Lens(), 0.1f);    // the car is as large as before

        float Lens() => Garage.Stage.AreaCamera.fieldOfView;
    }

    [Fact]
    public void A_service_promises_no_part_of_the_stage_and_the_part_after_it_does()
    {
        OwnedCarData second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        TapCard(item => item == second);
        Open("PERFORMANCE");
        // The first offer is a service, which lights no line of the stage. Once it is paid for,
        // the next offer is a part and lights exactly one.
        Assert.Equal((true, 0), (Player.Sees("FULL SERVICE"), PartsPromised()));
        TapCard(_ => true);
        Pay();
        Assert.Equal((false, 1), (Player.Sees("FULL SERVICE"), PartsPromised()));

        int PartsPromised() => Garage.Node.FindAllInChildren<UpgradeLine>().Count(line => line.Node.FindDescendant("activeImage").Active);
    }

    [Fact]
    public void What_a_part_would_add_is_gone_when_the_player_comes_back_later()
    {
        Open("CUSTOMIZE", "PERFORMANCE");
        // Makes sure that a gain was shown at all; otherwise its absence after the return would
        // prove nothing.
        Assert.True(ShowsGain());
        Player.Navigator.GoToMainMenu();
        Player.WaitFor<MainMenuScreenView>().Navigator.OpenGarage();
        Player.WaitFor<GarageScreenView>();
        Assert.False(ShowsGain());

        bool ShowsGain() => Garage.Node.FindAllInChildren<PerformanceRatingBar>().Any(bar => bar.Node.FindDescendant("upgradePlusFill").Active);
    }

    [Fact]
    public void A_stage_is_bought_part_by_part_and_the_engine_converted()
    {
        WorkshopPoints.Add(10, CurrencyFlow.Unknown);
        int stage = CarPerformanceStore.CompletedStage(Car);
        Open("CUSTOMIZE", "PERFORMANCE").CheckScreen();
        // Buys whatever comes next until the completed stage changes, so the test needs no fixed
        // number of parts.
        while (CarPerformanceStore.CompletedStage(Car) == stage)
        {
            var part = ((PerfSlotEntry)Garage.Items[0]).Next;
            // SilverTopUp is the silver still due once the workshop points are counted. Purchases
            // use the points up, so the sum has to be worked out anew before each one.
            int after = Silver - new WorkshopPoints.PartQuote(StoryPricing.UpgradeCost(Car, part)).SilverTopUp;
            TapCard(_ => true);
            Pay();
            Assert.Equal((after, true), (Silver, CarPerformanceStore.IsPurchased(Car, part.Id)));
        }

        Player.WaitForText("TAP TO CONTINUE").Wait(0.5f).TapAnywhere().Wait(0.3f);
        // Picks a path the car does not have, whatever the save holds: Natural for a Turbo car,
        // otherwise Turbo.
        var wanted = CarPerformanceStore.GetPath(Car) == InductionPath.Turbo ? InductionPath.Natural : InductionPath.Turbo;
        Garage.Push(GarageView.InductionPaths);
        Player.Wait(0.7f);
        // Looking at the offer and going back must lead to the list of paths, with nothing bought
        // yet.
        Open(UpgradeSlots.DisplayName(wanted)).CheckScreen().Back();
        Assert.Equal(GarageView.InductionPaths, Garage.Current);
        int converted = Silver - StoryPricing.ConversionCost(Car);
        Open(UpgradeSlots.DisplayName(wanted), "inductionPanel/pay");
        Pay();
        Assert.Equal((converted, wanted), (Silver, CarPerformanceStore.GetPath(Car)));
    }

    // At idle all of them sound alike.
    [Fact]
    public void The_car_revs_as_an_exhausts_sound_or_an_engine_path_is_picked()
    {
        var path = CarPerformanceStore.GetPath(Car) == InductionPath.Turbo ? InductionPath.Natural : InductionPath.Turbo;
        foreach (var (page, choice) in new[] { (GarageView.Muffler, "STOCK"), (GarageView.InductionPaths, UpgradeSlots.DisplayName(path)) })
        {
            Garage.Push(page);
            Player.Wait(1f);
            Vector2 card = Player.Locate(choice);
            Assert.Equal(0f, Garage.Stage.PreviewEngine.PreviewRev);
            Player.TapAt(card).Wait(0.5f);
            Assert.InRange(Garage.Stage.PreviewEngine.PreviewRev, 0.3f, 1f);
            // Gives the engine time to fall back to 0, which the next round expects before its own
            // tap.
            Player.Wait(1.5f);
        }
    }

    [Fact]
    public void An_engine_path_is_priced_in_what_its_offer_takes()
    {
        var wanted = CarPerformanceStore.GetPath(Car) == InductionPath.Turbo ? InductionPath.Natural : InductionPath.Turbo;
        int fee = StoryPricing.ConversionCost(Car), points = EconomyFormulas.WorkshopPointsToCover(fee);
        foreach (var (inHand, price) in new[] { (0, fee), (points, points) })
        {
            // Adding the difference sets the balance to exactly inHand: with 30 points in the
            // purse and 0 wanted, -30 is added. Without points the offer must show the silver fee,
            // and with just enough of them the price in points.
            WorkshopPoints.Add(inHand - WorkshopPoints.Balance, CurrencyFlow.Unknown);
            Garage.Push(GarageView.InductionPaths);
            Player.Wait(0.7f);
            Open(UpgradeSlots.DisplayName(wanted));
            Assert.True(Player.Sees($"{price:N0}"));
            // The first Back closes the offer and the second leaves the page, so the next round
            // can push it afresh.
            Player.Back().Back();
        }
    }
}
