/*
 * Drives the garage's customization pages with simulated taps and keys, then compares what was
 * saved, in SelectionState, GarageCustomizationStore and the player's silver and gold, with what
 * should have been saved. A test goes to a page by Enter, which pushes the view directly, or by
 * tapping its way there with Open; Tab and Slide then work the stance panel's tabs and sliders.
 * The recurring question is which changes are only tried on and which are kept. Expected balances
 * are worked out before the purchase, because Silver and ClubEconomy.Gold are read live.
 */
using Vantor.Audio;
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Garage;

namespace Vantor.Tests;

public sealed class GaragePanelTests() : GarageTest("--save mid --open-held")
{
    /// <summary>
    /// Asks SelectionState again on each access, so an assertion after a tap reads the current
    /// selection.
    /// </summary>
    static StanceSettings Stance => SelectionState.SelectedStanceForCurrentCar;

    [Fact]
    public void Without_a_kit_only_modest_rim_sizes_are_saved_and_the_kit_keeps_what_was_tried()
    {
        Enter(GarageView.Suspension);
        Slide("wheelSize", 0.6f);
        float modest = Stance.FrontWheelScale;
        Assert.InRange(modest, 1.02f, 1.08f);
        // The larger size is shown as a try-on only: the saved scale must still be the one from
        // the slide to 0.6.
        Slide("wheelSize", 0.95f);
        Assert.Equal((modest, true), (Stance.FrontWheelScale, Player.Sees("TRY-ON")));
        Player.Back();

        Tab("STANCE");
        Open("REAR");
        Slide("camber", 0.5f);
        Assert.Equal(0f, Stance.RearCamber);
        // Camber at half the track is not saved without the kit, so the rear value is still 0
        // here. Paying for the kit must then save that same tried value, which the range of -7 to
        // -5 checks below.
        int after = Silver - TuningKits.Price(TuningKit.Stance);
        Open("pay");
        Pay().CheckScreen();
        // Front camber stays 0 because only REAR was open when camber was slid. The rear wheel
        // scale equals the modest size, so the refused 0.95 must not come in with the purchase.
        Assert.Equal((0f, modest, after), (Stance.FrontCamber, Stance.RearWheelScale, Silver));
        Assert.InRange(Stance.RearCamber, -7f, -5f);

        float before = Stance.RearOffset;
        // The arrow goes straight to the slider's handler, so this step does not depend on where
        // the key cursor stands.
        var offset = (IArrowHandler)Garage.Node.FindAllInChildren<Slider>().First(slider => slider.Node.Parent.Name == "offset");
        offset.OnArrow(Vector2.UnitX);
        Player.Frame();
        Assert.True(Stance.RearOffset > before, "an arrow does not move the offset");

        Tab("TIRES");
        Slide("tireProfile", 0.95f);
        TireSettings tires = SelectionState.SelectedTiresForCurrentCar;
        // Only the rear tyres were changed, so front and rear must now differ and IsEven must be
        // false.
        Assert.True(tires.RearAspectRatioPercent > 50f && !tires.IsEven);
    }

    [Theory]
    [InlineData("FRONT", 1f)]
    [InlineData("REAR", -1f)]
    public void The_stance_panel_hides_no_wheel_that_it_sets(string axle, float end)
    {
        Enter(GarageView.Suspension);
        Open(axle);
        float panelTop = Garage.Node.FindDescendant("stancePanel").FindDescendant("plate").Rect().ScreenRect.YMax;
        Camera camera = MenuAreaManager.Instance.Get<GarageArea>().AreaCamera;
        Node car = Garage.Stage.PreviewCar.Node;
        // Multiplying by end picks the axle: a wheel at local Z -1.3 gives 1.3 with end -1 and
        // counts as rear, but is skipped with end 1. Each picked wheel is measured at the height
        // of the car's origin, not at its hub, and that point must lie above the panel's upper
        // edge.
        foreach (var wheel in car.FindAllInChildren<WheelController>().Where(wheel => car.PointToLocal(wheel.Node.Position).Z * end > 0f))
            Assert.True(camera.WorldToScreen(wheel.Node.Position.WithY(car.Position.Y)).Y > panelTop, wheel.Node.Name);
    }

    [Fact]
    public void Tyres_are_bought_once_for_a_car()
    {
        int after = Silver - TireCompoundCatalog.GetById("street90").SilverPrice;
        Enter(GarageView.Tires);
        Open("STREET 90", "pay");
        Pay();
        // Going to STOCK and back to STREET 90 must cost nothing more, and WHITELINE GT is only
        // looked at, so neither the saved tyre nor the balance may change.
        Open("STOCK", "STREET 90", "WHITELINE GT").Back().Back();
        Assert.Equal(("street90", after), (SelectionState.SelectedTiresForCurrentCar.CompoundId, Silver));
    }

    [Fact]
    public void A_price_that_fades_away_takes_no_way_back_for_itself()
    {
        Enter(GarageView.Tires);
        Open("STREET 90");
        // Nothing settles between the two presses, so the second comes while the price is still
        // fading. It must leave the page and not be used up by the price.
        Player.Press(Key.Escape).Press(Key.Escape).Settle();
        Assert.Equal(GarageView.CarList, Garage.Current);
    }

    [Fact]
    public void Exhausts_are_filtered_by_style_and_a_locked_muffler_is_had_for_gold()
    {
        Enter(GarageView.ExhaustMenu);
        Open("RACE");
        // Comparing the distinct styles with a list of one fails on a foreign style and also on an
        // empty list.
        Assert.Equal([ExhaustStyle.Race], Garage.Items.Cast<ExhaustDefinition>().Select(exhaust => exhaust.Style).Distinct());
        Open("ALL");
        BoltOnInventory.Grant(ItemKind.Exhaust, "exhaust_heart_tip", ItemAcquisitionSource.Reward);
        TapCard(item => item is ExhaustDefinition { Id: "exhaust_heart_tip" }).CheckScreen();
        Assert.True(Player.Sees("BURNT TITANIUM"));
        Player.Back();
        TapCard(item => item == SelectionState.SelectedExhaustForCurrentCar).CheckScreen();
        int after = ClubEconomy.Gold - ContentLocks.SkipGold(0);
        Open("SOUND", "STRAIGHT PIPE");
        Pay().Back().Wait(1f);
        Assert.Equal(ProceduralEngineAudio.MufflerVariant.StraightPipe, SelectionState.SelectedMufflerForCurrentCar);
        Assert.Equal(after, ClubEconomy.Gold);
        Assert.True(Player.Sees("STRAIGHT PIPE") && Player.Sees("SOUND"));
    }

    [Fact]
    public void Lights_are_bought_for_a_car_and_their_colours_are_free()
    {
        ClubEconomy.AddGold(500, CurrencyFlow.Unknown);
        int after = Silver - UnderglowStyles.Price("street");
        Enter(GarageView.Underglow);
        Open("STREET GLOW", "payButton");
        Pay();
        // The colour is saved at once, while SHOW GLOW is tried and cancelled. The result must be
        // the bought style in the new colour, with silver as it was after the purchase.
        Open("Colour-2", "SHOW GLOW", "CANCEL");
        Assert.Equal(UnderglowCustomization.FromIds("street", "neon-violet"), SelectionState.SelectedUnderglowForCurrentCar);
        Assert.Equal(after, Silver);

        Enter(GarageView.RearLights);
        Open("SPARK", "pay").Back();
        // Read after the rear lights are paid for, so the final comparison proves that the same
        // animation costs no more gold at the front.
        int gold = ClubEconomy.Gold;
        Enter(GarageView.FrontLights);
        Open("SPARK", "CHEVRON", "CANCEL");
        var (front, rear) = SelectionState.SelectedLightWeaveForCurrentCar;
        Assert.Equal(("spark", "spark", gold), (front.AnimationId, rear.AnimationId, ClubEconomy.Gold));
    }

    [Fact]
    public void The_way_from_the_booth_to_the_underglow_and_back_is_hidden()
    {
        Open("CUSTOMIZE", "PAINT", "customButton");
        Player.TapNow("UNDERGLOW").WaitUntil(() => !Garage.Stage.InBooth, "the bay");
        // Checked at the very moment the stage has left the booth; after settling, the cover would
        // be gone and the check would miss it.
        Assert.True(Player.Navigator.Host.HidesAll);
        Player.Settle().Press(Key.Escape).WaitUntil(() => Garage.Stage.InBooth, "the booth");
        Assert.True(Player.Navigator.Host.HidesAll);
        Assert.Equal(GarageView.CustomMenu, Player.Settle().View<GarageScreenView>().Current);
    }

    [Fact]
    public void Light_under_the_car_does_not_send_the_camera_away_from_it()
    {
        SelectionState.SetUnderglowPreset(Car, "show");
        // The preset was set behind the garage's back, so it has to be told to show it.
        Garage.NotifyCustomizationChanged();
        Open("CUSTOMIZE").Wait(1f);
        float before = Garage.Stage.AreaCamera.fieldOfView;
        Open("PAINT", "customButton").Back().Back().Wait(1f);
        Assert.Equal((GarageView.SideMenu, before), (Garage.Current, Garage.Stage.AreaCamera.fieldOfView));
    }

    [Fact]
    public void A_hanger_is_placed_coloured_and_taken_off()
    {
        const HangerMountPosition Rear = HangerMountPosition.Rear;
        HangerInventory.Grant(ContentRegistry.Hangers[0], ItemAcquisitionSource.Reward);
        Enter(GarageView.RearHangers);
        TapCard(item => item is PartEntry).Wait(0.7f).CheckScreen();
        var panel = Garage.Node.FindInChildren<GarageHangerPlacementPanel>();
        Garage.Stage.PreviewCar.Node.FindInChildren<CarHangerMounts>().TryGetWorldPoint(Rear, Vector3.Right * 0.3f, out Vector3 point);
        // A surface facing up is refused, while the same point facing backwards is accepted below.
        // Only the direction differs between the two calls.
        panel.PlaceAt(point, Vector3.Up, onPaint: true);
        Assert.True(Player.Frame().Sees("NOT ON THE BOOT LID"));
        panel.PlaceAt(point, -Garage.Stage.PreviewCar.Node.Forward, onPaint: true);
        Assert.Equal(0.3f, GarageCustomizationStore.GetHangerOffset(Car, Rear).X, 0.02f);

        Open("COLOR", "STRAP").Tap(Garage.Node.FindAllInChildren<ColourChoice>(Search.ActiveOnly)[4].Node).Back().Wait(1f);
        Assert.Equal(HangerColorCatalog.All[4], SelectionState.GetSelectedHanger(Rear).StrapColor);
        Open("REMOVE");
        Assert.Equal((GarageView.RearHangers, false), (Garage.Current, SelectionState.GetSelectedHanger(Rear).Enabled));
    }

    [Fact]
    public void The_plate_keeps_only_the_text_that_was_saved_and_has_less_room_with_the_kana()
    {
        Enter(GarageView.Plate);
        Open("KANA", "TEXT");
        // Enough presses to empty the longest text the plate can hold.
        for (int i = 0; i < LicensePlateText.MaxWithoutKana; i++) Player.Press(Key.Backspace);
        // Ten characters go in and eight are kept, as AB・-1234: the letters are raised, the # is
        // dropped and the 5 no longer fits.
        Player.Type("ab#·_12345").CheckScreen();
        // The backspace after SAVE is thrown away by CANCEL, so the 4 must survive. Only the
        // second tap on KANA shortens the saved text, from eight characters to seven.
        Open("SAVE", "TEXT").Press(Key.Backspace);
        Open("CANCEL");
        Assert.Equal("AB・-1234", GarageCustomizationStore.GetLicensePlate(Car).Text);
        Open("KANA", "DONE");
        Assert.Equal(("AB・-123", GarageView.CarList), (GarageCustomizationStore.GetLicensePlate(Car).Text, Garage.Current));
    }

    // The "mid" player has not reached every view's level, so its gate is passed by.
    void Enter(GarageView view)
    {
        MenuNavigator.Instance.PushSubView(Garage, typeof(GarageScreenView), (int)view);
        Player.Wait(0.8f).Settle().CheckScreen();
    }

    /// <summary>
    /// Searches inside the stance panel only, so the same label elsewhere in the garage is not hit.
    /// </summary>
    void Tab(string label) => Player.Tap(
        Garage.Node.FindInChildren<GarageStancePanel>().Node.FindAllInChildren<Text>().First(text => text.Value == label).Node);

    void Slide(string row, float share)
    {
        // Sliders are told apart by the name of their parent row. The tap lands at a share of the
        // track's width: a track starting at 100 and 400 wide, with share 0.6, is tapped at 340.
        Rect track = Garage.Node.FindAllInChildren<Slider>().First(slider => slider.Node.Parent.Name == row).Node.Rect().ScreenRect;
        Player.TapAt(new Vector2(track.XMin + track.Width * share, track.Center.Y)).Settle();
    }
}
