/*
 * Exercises body shaping and part fabrication on the garage's preview car. The constructor walks
 * to the CUSTOM page, where each test begins; ArchTop and CarAt turn points of the car's space
 * into pixels, which the touch and gamepad helpers then aim at. Results are read from the state on
 * the preview car, from the string saved for the car, and from a second car that Raced builds out
 * of what was saved. Pixels depend on the camera, so the waits that let it come to rest must
 * precede the taking of a point.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Multiplayer;
using Vantor.Vehicle;
using Control = Vantor.BodySculpt.Control;

namespace Vantor.Tests;

/// <summary>Body work through the real pointer path: a line pulled, undone, left and paid for, and parts put on.</summary>
public sealed class GarageBodyTests : GarageTest
{
    /// <summary>
    /// xUnit builds the class anew for each test, so this walk precedes every one of them.
    /// </summary>
    public GarageBodyTests() : base("--save mid --open-held")
    {
        Open("CUSTOMIZE", "PAINT");
        Player.Wait(1.5f);
        Open("CUSTOM");
    }

    /// <summary>
    /// Looked up at each access, so it follows the preview car if the stage puts up another one.
    /// </summary>
    Resident Body => BodySculptApplicator.Find(Garage.Stage.PreviewCar.Node);
    /// <summary>
    /// Asks the first part's material what is drawn, not the state: holding STOCK switches this off
    /// while the pulled State remains.
    /// </summary>
    bool IsShaped => Body.PartRenderers[0].Material.Properties.GetFloat(RenderBinding.EnabledId) > 0;
    /// <summary>
    /// What is saved for the car. A pull alone leaves it as it was; paying changes it.
    /// </summary>
    static string StoredShape => GarageCustomizationStore.GetBodyState(Car);

    [Fact]
    public void A_fender_is_pulled_undone_left_and_paid_for()
    {
        int silver = Silver;
        Open("BODY").Wait(1f).CheckScreen();
        PullArchUp();
        Assert.False(Body.State.IsStock);
        Player.CheckScreen();
        Open("UNDO");
        Assert.True(Body.State.IsStock);
        Open("REDO", "DONE");
        Vector4[] pulled = Body.State.Values.ToArray();
        Control[] controls = Body.Rig.controls;
        // The field mirror holds the index of the control on the other side and is negative where
        // there is none. One arch was pulled, so its twin must have followed: each value has to
        // match its partner's mirrored one within .002.
        Assert.All(controls.Index().Where(control => control.Item.mirror >= 0), control =>
            Assert.Equal(0, Vector3.Distance(pulled[control.Index].AsVector3(), MathUtil.Mirror(pulled[control.Item.mirror].AsVector3())), .002f));

        // Leaving without paying gives the factory shape back.
        Player.Back().Wait(.3f);
        Open("LEAVE").Wait(1.5f);
        Assert.Equal((true, "", silver), (Body.State.IsStock, StoredShape, Silver));

        Open("BODY").Wait(1f);
        PullArchUp();
        Open("DONE", "pay").Wait(.5f).CheckScreen();
        Assert.True(silver - Silver is > 0 and < 5000 && StoredShape.Length > 0, $"{silver - Silver}");
        Assert.Equal(0, (silver - Silver) % BodySculptCost.PriceStep);

        // What was paid for once is free from then on.
        silver = Silver;
        // Paying after RESET ALL saves the factory shape, and paying after UNDO saves the pulled
        // one again. Neither may touch the silver.
        Open("RESET ALL", "pay", "UNDO", "pay").Back().Wait(1f);
        Assert.Equal(silver, Silver);
        // Raced builds its car from the saved look, so this shows that the highest pull survives
        // being stored, to within .02.
        Assert.Equal(pulled.Max(value => value.Y), BodySculptApplicator.Find(Raced()).State.Values.ToArray().Max(value => value.Y), .02f);
    }

    [Fact]
    public void An_unpaid_shape_outlives_a_look_at_a_store()
    {
        Open("BODY").Wait(1f);
        PullArchUp();
        Open("DONE");
        Vector4[] pulled = Body.State.Values.ToArray();
        // Nothing has been paid, so the saved look cannot bring the shape back after the store; it
        // has to be kept across the visit by other means.
        Player.Navigator.OpenClubStore();
        Player.Settle().Back().Wait(1f).Settle();
        Assert.Equal(pulled, Body.State.Values.ToArray());
        Open("pay").Wait(0.5f);
        Assert.NotEqual("", StoredShape);
    }

    [Fact]
    public void Escape_takes_a_pull_back_though_the_finger_stays_on_the_arrow()
    {
        Open("BODY").Wait(1f);
        Player.TapAt(ArchTop).Wait(1.5f);
        Vector2 arrow = ArchTop + new Vector2(0, 80);
        Player.Touch(PointerAction.Down, arrow).Touch(PointerAction.Move, arrow + new Vector2(0, 60));
        Assert.False(Body.State.IsStock);
        // The same touch moves on and lifts after Escape. Without a new press neither event may
        // take up the pull again.
        Player.Press(Key.Escape).Touch(PointerAction.Move, arrow + new Vector2(0, 120)).Touch(PointerAction.Up, arrow + new Vector2(0, 120));
        Assert.True(Body.State.IsStock);
    }

    [Fact]
    public void The_factory_body_shows_while_its_button_is_held_and_nothing_is_had_for_nothing()
    {
        Open("BODY").Wait(1f);
        PullArchUp();
        Open("DONE");
        Vector2 stock = Player.Locate("STOCK");
        Player.Touch(PointerAction.Down, stock).Wait(.2f);
        Assert.False(IsShaped);
        // Sliding 200 pixels off the button ends the comparison, although the finger is still
        // down.
        Player.Touch(PointerAction.Move, stock + new Vector2(0, 200)).Wait(.2f);
        Assert.True(IsShaped);
        Player.Touch(PointerAction.Up, stock + new Vector2(0, 200)).Wait(.2f);

        Vector2 pay = Player.Locate("pay");
        // Leaves 10 silver and no gold, so the price cannot be met. The tap on pay must then
        // change neither purse nor store, and the pulled shape stays on the car.
        StoryEconomy.TrySpend(Silver - 10, CurrencyFlow.Unknown, null);
        ClubEconomy.TrySpendGold(ClubEconomy.Gold, CurrencyFlow.Unknown, null);
        Player.Wait(.3f).CheckScreen().TapAt(pay).Wait(.5f);
        Assert.Equal((10, "", false), (Silver, StoredShape, Body.State.IsStock));
    }

    [Fact]
    public void A_gamepad_alone_pulls_a_line_and_compares_it_with_the_factory_body()
    {
        Open("BODY").Wait(1f);
        Lead(ArchTop).Press(PadButton.South).Wait(1.5f);
        Lead(ArchTop + new Vector2(0, 80));
        // Hand is read once the button is held, so the goal lies 60 pixels above wherever the
        // finger stands at that moment.
        HoldSouth(() => Lead(KeyCursor.Hand.Value + new Vector2(0, 60)));
        Assert.False(Body.State.IsStock);

        Player.Device = InputDevice.Gamepad;
        Player.Tap("DONE").Wait(.5f).Tap("STOCK").Wait(.2f);
        HoldSouth(() => Assert.False(IsShaped));
        Assert.Equal((true, "stockPlate"), (IsShaped, KeyCursor.Target?.Name));

        // The waits let the game take in the press before the deed runs, and the release before
        // the next assertion.
        void HoldSouth(Action deed)
        {
            Input.SendButton(PadButton.South, down: true);
            Player.Wait(.2f);
            deed();
            Input.SendButton(PadButton.South, down: false);
            Player.Wait(.2f);
        }
    }

    [Fact]
    public void The_pipes_of_a_reshaped_rear_stay_where_they_are_when_the_car_is_dressed_again()
    {
        Open("BODY").Wait(1f);
        Vector4[] shape = Body.State.Values.ToArray();
        // Sets Z to 0.8 of the control's negative radius, on the negative side: a radius of 0.1
        // gives -0.08. X and Y keep their values.
        foreach (var (index, control) in Body.Rig.controls.Index()) shape[index].Z = -0.8f * control.negativeRadius.Z;
        Body.State.Replace(shape);
        // Encoding and storing the shape directly goes round the payment, and the restart then
        // dresses the car from it.
        Assert.True(BodySculptApplicator.TryEncode(Body, out string stored));
        GarageCustomizationStore.SetBodyState(Car, stored);
        Player.Restart("--screen Garage --open-held").Wait(1f);
        // Measured in the car's own space, so a turn or shift of the whole car does not count as a
        // move of the pipes.
        Vector3 Pipes() => Garage.Stage.PreviewCar.Node.PointToLocal(Garage.Stage.PreviewCar.Node.FindInChildren<ExhaustMount>().FindAnchor().Position);
        Vector3 before = Pipes();
        // Dresses the same car a second time. A placement that added its offset to the last one
        // would move the pipes here.
        Garage.Stage.RestoreSavedLook();
        Assert.Equal(0f, Vector3.Distance(before, Pipes()), 0.001f);
    }

    [Fact]
    public void Parts_are_placed_mirrored_moved_shaped_and_undone()
    {
        Open("FABRICATION").Wait(1f);
        Open("FOG LAMP");
        Vector3 eye = Garage.Stage.AreaCamera.Node.Position;
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, CarAt(.8f, .6f, 0), Vector2.UnitY * 3));
        Player.Wait(1f);
        // Length is the distance from the world's origin, so the wheel must have brought the
        // camera more than .3 nearer to it.
        Assert.True(Garage.Stage.AreaCamera.Node.Position.Length() < eye.Length() - .3f);
        Player.TapAt(CarAt(.8f, .6f, 0)).Wait(.4f).CheckScreen();
        Open("MIRROR");
        FabricationState state = Garage.Stage.FabricationRuntime.State;
        // Both objects carry the same MirrorLink, which marks them as a pair; moving one below
        // must move the other.
        Assert.Equal((2, state[0].MirrorLink), (state.Count, state[1].MirrorLink));

        Garage.Stage.FabricationRuntime.TryGetObject(0, out Vector3 before, out _, out _);
        Player.DragAt(Garage.Stage.AreaCamera.WorldToScreen(before).XY, new Vector2(-60, 0)).Wait(.2f);
        Garage.Stage.FabricationRuntime.TryGetObject(0, out Vector3 after, out _, out _);
        Garage.Stage.FabricationRuntime.TryGetObject(1, out Vector3 twin, out _, out _);
        Assert.True(Vector3.Distance(before, after) > .15f, $"{before} {after}");
        // In body space the twin stands where the moved lamp does with X negated: (.8, .6, 0)
        // calls for (-.8, .6, 0).
        Vector3 across = Body.Node.PointToLocal(after);
        Assert.Equal(0, Vector3.Distance(Body.Node.PointToLocal(twin), across.WithX(-across.X)), .05f);

        Open("DONE", "SHAPES", "BOX");
        Player.TapAt(CarAt(.7f, .75f, -1)).Wait(.4f);
        // The undo takes back the deletion but not the chrome, so three objects remain: the lamp,
        // its twin and the box.
        Open("CHROME", "DELETE", "undoButton");
        Assert.Equal((3, FabricationFinish.Chrome), (state.Count, state[2].Finish));
        Player.Back().Wait(1f).CheckScreen();

        Assert.Equal(3, CarFabricationRuntime.Find(Raced()).State.Count);

        // They travel to the other player of a race.
        Assert.True(MultiplayerCarCustomization.TryDeserialize(MultiplayerCarCustomization.Capture(Car).Serialize(), out var peer));
        var remote = Car.Model.Instantiate<CarController_V2>();
        peer.Apply(remote, Car);
        Assert.Equal(3, CarFabricationRuntime.Find(remote.Node).State.Count);
    }

    [Fact]
    public void No_part_is_taken_that_the_car_would_not_show()
    {
        Open("FABRICATION").Wait(1f);
        Open("FOG LAMP");
        Player.TapAt(CarAt(.8f, .6f, 0)).Wait(.4f);
        FabricationState state = Garage.Stage.FabricationRuntime.State;
        // Copies until the message shows; MaxObjects ends the loop if it never does.
        for (int i = 0; i < FabricationState.MaxObjects && !Player.Sees("BUILD IS FULL - DELETE SOMETHING FIRST"); i++) Player.TapNow("copyButton").Frame();
        // The refusal has to come below MaxObjects, so a limit other than that count is at work.
        // Each part accepted up to then must be found in the runtime.
        Assert.InRange(state.Count, 10, FabricationState.MaxObjects - 1);
        Assert.All(Enumerable.Range(0, state.Count), index => Assert.True(Garage.Stage.FabricationRuntime.TryGetObject(index, out _, out _, out _)));
    }

    /// <summary>The car as a race would show it.</summary>
    static Node Raced()
    {
        var raced = Car.Model.Instantiate<CarController_V2>();
        PlayerCarLook.ApplySaved(raced, Car);
        return raced.Node;
    }

    /// <summary>Leads the gamepad's finger to a pixel.</summary>
    ScriptedPlayer Lead(Vector2 to)
    {
        // A first nudge brings up the hand, whose Value the loop reads next.
        Push(new Vector2(0.3f, 0));
        // The push weakens within 30 pixels of the goal, but the added 0.25 keeps it from fading
        // out: 300 pixels away it is 1.25, 15 pixels away 0.75. The loop ends at 3 pixels or less,
        // and the closing Push(default) centres the stick.
        for (Vector2 way; (way = to - KeyCursor.Hand.Value).Length() > 3;) Push(way / Math.Max(way.Length(), 30) + Vector2.Normalize(way) * 0.25f);
        return Push(default);

        ScriptedPlayer Push(Vector2 way)
        {
            Input.SendAxis(PadAxis.RightX, way.X);
            Input.SendAxis(PadAxis.RightY, way.Y);
            return Player.Frame();
        }
    }

    /// <summary>Picks the right front arch by its top and drags its upward arrow.</summary>
    void PullArchUp()
    {
        Player.TapAt(ArchTop).Wait(1.5f);
        // ArchTop is worked out again after the wait, as the view may have moved since the tap
        // that picked the line.
        Player.DragAt(ArchTop + new Vector2(0, 80), new Vector2(0, 60)).Wait(.2f);
    }

    Vector2 ArchTop
    {
        get
        {
            EditAsset asset = BodySculptEditingLibrary.Load(Body.Rig);
            Feature line = asset.features.First(feature => feature.name == "Front arch right");
            // Takes the middle vertex of the line, index 4 of 9 for example, and evaluates it with
            // the present values, so the point follows an arch that has been pulled already.
            Vector3 place = asset.vertices[line.vertices[line.vertices.Length / 2]].Evaluate(Body.State.Values);
            return Garage.Stage.AreaCamera.WorldToScreen(Body.Node.PointToWorld(place)).XY;
        }
    }

    /// <summary>Where a point in the car's own space is seen.</summary>
    Vector2 CarAt(float x, float y, float z) => Garage.Stage.AreaCamera.WorldToScreen(Body.Node.PointToWorld(new Vector3(x, y, z))).XY;
}
