/*
 * Drives the garage's sticker editor with scripted taps, drags, wheel turns, two fingers and a
 * gamepad, then reads back what the car shows and what is stored. xUnit builds the class anew for
 * each test, so each one boots its own game through the base constructor. A test walks in with
 * Open(WayIn), adds or edits stickers, and compares Shown, the live renderer on the car, with
 * Saved, the store. Grab is built on Mouse, which lets a frame pass after each pointer event.
 */
using Vantor.Car.Decals;
using Vantor.Multiplayer;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Stores;

namespace Vantor.Tests;

public sealed class GarageStickerTests() : GarageTest("--save mid --open-held")
{
    /// <summary>
    /// Tapped in this order from the garage's opening view to the sticker list; Open waits after
    /// each, since the next target may only appear then.
    /// </summary>
    static readonly string[] WayIn = ["CUSTOMIZE", "PAINT", "customButton", "stickersButton"];

    /// <summary>
    /// Read from the store on each call, so an edit still in progress does not count here although
    /// Shown already has it.
    /// </summary>
    static List<DecalPlacement> Saved => GarageCustomizationStore.GetDecals(Car);

    CarDecalRenderer Shown => Garage.Stage.DecalRenderer;

    [Fact]
    public void A_sticker_is_dragged_turned_sized_and_mirrored_and_drives_out_on_the_car()
    {
        Open(WayIn).CheckScreen();
        Open("ADD", "FIVE POINTS").CheckScreen();
        // The tests hold on to this placement and read it again after each gesture, so the editor
        // must change the same object and not swap in a new one.
        DecalPlacement star = Shown.Placements[0];
        var (place, size) = (star.AnchorDirection, star.SizeFraction);
        Assert.Empty(Saved);
        Assert.False(Player.Sees("BUY"));

        Grab(Frame.ScreenRect.Center, new(-40, 20));
        Assert.True(star.AnchorDirection != place && star.SizeFraction == size);
        // The knob stands above the centre at distance arm, and screen Y grows upwards. Moving it
        // by (arm, 2 - arm) ends at (arm, 2) from the centre, two pixels short of a clockwise
        // quarter turn, so exactly 90 shows that the angle snaps.
        float arm = (At("rotateKnob") - Frame.ScreenRect.Center).Length();
        Grab(At("rotateKnob"), new(arm, 2 - arm));
        Assert.Equal(90, star.RotationDegrees);
        // Pulling the knob outwards by its own distance from the centre doubles that distance, so
        // the size should about double; the range leaves room for where the drag really takes
        // hold.
        Grab(At("scaleKnob"), At("scaleKnob") - Frame.ScreenRect.Center);
        Assert.InRange(star.SizeFraction / size, 1.7f, 2.3f);
        Player.TapAt(At("flipKnob")).Settle();
        Assert.True(star.FlipHorizontal);

        Open("DONE");
        Assert.Equal(("sticker_star", true), (Saved.Single().StickerId, Player.Sees("1 STICKER")));
        // Taken before the restart, to be compared with the decals on the car in the race, which
        // have by then been through saving and loading.
        string worn = CarDecalApplicator.Fingerprint(Saved);
        Assert.True(MultiplayerCarCustomization.TryDeserialize(MultiplayerCarCustomization.Capture(Car).Serialize(), out var peer));
        Assert.Equal(Saved[0].AnchorReach, peer.Decals[0].AnchorReach);
        Player.Restart("--screen Garage").Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        Player.WaitUntil(() => GameManager.Instance?.PlayerCar != null, "the race");
        Assert.Equal(worn, CarDecalApplicator.Fingerprint(CarDecalRenderer.Find(GameManager.Instance.PlayerCar.Node).Placements));
    }

    [Fact]
    public void Stickers_for_both_sides_are_paid_once_and_scraped_off_for_good()
    {
        var sticker = ContentRegistry.GetStickerById("sticker_chevrons");
        // Both sides means two placements, and each costs one sticker.
        int after = Silver - 2 * StoryPricing.StickerPrice(sticker, "vinyl");
        Open(WayIn);
        Open("ADD", "SHAPES", "CORNER CHEVRONS", "BOTH SIDES");
        Assert.Equal((2, true), (Shown.Count, Player.Sees("PREVIEW")));
        // Leaving the preview unpaid must take both placements off the car and lead back to the
        // list.
        Player.Back();
        Assert.Equal((0, GarageView.Stickers, false), (Shown.Count, Garage.Current, Player.Sees("PREVIEW")));

        Open("CORNER CHEVRONS", "BOTH SIDES", "payButton");
        // Pay taps the button twice, so the exact silver below also proves that the second tap
        // charged nothing.
        Pay();
        Assert.Equal((2, after, 0), (Saved.Count, Silver, StickerInventory.AvailableCount(sticker.Id)));
        // The two sides mirror each other across the car's length: X changes its sign and keeps
        // its size.
        Assert.Equal(Saved[0].AnchorDirection.X, -Saved[1].AnchorDirection.X, 0.01f);

        Open("CORNER CHEVRONS", "deleteButton", "SCRAPE OFF");
        // One side goes and the other stays, and the silver is the same as before, so scraping off
        // refunds nothing.
        Assert.Equal((1, after), (Saved.Count, Silver));
        Player.Back().Back();
        Assert.Equal(GarageView.PaintMenu, Garage.Current);
    }

    [Fact]
    public void A_cancelled_edit_puts_the_sticker_back_among_the_others_and_a_swap_can_be_left()
    {
        Open(WayIn);
        Open("ADD", "FIVE POINTS", "DONE", "ADD", "TOW POINT", "DONE");
        string[] order = [.. Saved.Select(sticker => sticker.StickerId)];
        // With two stickers, one layer step swaps them, so the live order is the saved order
        // reversed until the edit is cancelled.
        Open("FIVE POINTS", "layerButton");
        Assert.Equal(order.Reverse(), Shown.Placements.Select(sticker => sticker.StickerId));
        Open("swapButton").CheckScreen();
        Open("BACK");
        Assert.Equal((GarageView.Stickers, true), (Garage.Current, Player.Sees("2 STICKERS")));
        Assert.Equal(order, Shown.Placements.Select(sticker => sticker.StickerId));
    }

    [Fact]
    public void A_sticker_for_both_sides_goes_below_the_others_on_both()
    {
        Open(WayIn);
        // Counts go 1, 2, then 3 with the second side. After TO BACK the second side is taken off
        // and put on again, and the new copy must also go below the star, which stays last in the
        // list and so on top.
        Open("ADD", "FIVE POINTS", "DONE", "ADD", "TOW POINT", "BOTH SIDES", "TO BACK", "BOTH SIDES", "BOTH SIDES");
        Assert.Equal(3, Shown.Count);
        Assert.Equal(("sticker_star", true), (Shown.Placements[^1].StickerId, Player.Sees("TO FRONT")));
    }

    [Fact]
    public void A_new_sticker_is_still_in_hand_after_a_look_at_the_store_and_a_vain_search_is_not()
    {
        Open(WayIn);
        Open("ADD", "SHAPES", "CORNER CHEVRONS", "BOTH SIDES");
        // Moves the sticker off its starting place; otherwise one put down afresh after the store
        // would pass for the one that was in hand.
        Grab(Frame.ScreenRect.Center, new(-40, 20));
        Vector3 place = Shown.Placements[0].AnchorDirection;
        Player.Navigator.OpenRetailStore(StoreIntent.Stickers, Garage.InventoryOwnedCar);
        Player.Settle().Back().Wait(0.7f).Settle();
        Assert.Equal((2, place, true), (Shown.Count, Shown.Placements[0].AnchorDirection, Player.Sees("PREVIEW")));

        Open("CANCEL");
        Player.Tap("searchField").Type("nothing").Wait(0.3f);
        Assert.True(Player.Sees("NO STICKER BY THAT NAME"));
        // The way back out must drop the search text, or ADD would open on the empty result again.
        Player.Back().Back().Settle();
        Open("ADD");
        Assert.True(Player.Sees("CORNER CHEVRONS"));
    }

    [Fact]
    public void A_gamepad_alone_writes_a_text_and_keeps_it()
    {
        Open(WayIn);
        Open("ADD", "RACE LETTERS");
        Player.Device = InputDevice.Gamepad;
        // The text starts as VANTOR, and the key adds to it. East closes the keyboard without
        // taking the 7 away.
        Player.Tap("textField").Tap("7").Press(PadButton.East).Wait(0.3f);
        Assert.Equal("VANTOR7", Shown.Placements[0].Text);
        Player.Tap("textField").Tap("X").Tap("doneKey").Wait(0.3f).Tap("DONE").Settle();
        Assert.Equal("VANTOR7X", Saved.Single().Text);
    }

    [Fact]
    public void A_gamepad_that_has_removed_a_sticker_begins_at_the_next_ones_done()
    {
        Open(WayIn);
        Open("ADD", "FIVE POINTS", "DONE", "ADD", "TOW POINT", "DONE");
        Player.Device = InputDevice.Gamepad;
        Player.Tap("FIVE POINTS");
        // The stick holds its value until another is sent, so it has to be put back to zero by
        // hand.
        Input.SendAxis(PadAxis.RightX, 1);
        Player.Wait(0.1f);
        Input.SendAxis(PadAxis.RightX, 0);
        Player.Tap("deleteButton").Wait(0.5f).Tap("TOW POINT").Wait(0.5f);
        // The cursor was last on deleteButton; had it stayed there for the next sticker, one more
        // press would remove that too.
        Assert.Equal("payButton", KeyCursor.Target?.Name);
    }

    [Fact]
    public void A_text_takes_its_letters_and_its_colour_and_loses_both_when_the_edit_is_cancelled()
    {
        Open(WayIn);
        Open("ADD", "RACE LETTERS");
        // The é is dropped while the space and the 7 are kept, so VANTOR becomes VANTOR 7.
        Player.Tap("textField").Type("é 7").Frame();
        Assert.True(Player.Sees("VANTOR 7"));
        Assert.Equal("VANTOR 7", Shown.Placements[0].Text);
        Open("BOTH SIDES");
        // A text must read the right way round on both sides, so neither copy is flipped.
        Assert.All(Shown.Placements, side => Assert.Equal(("VANTOR 7", false), (side.Text, side.FlipHorizontal)));
        // Turns the second side off again, since Saved.Single() below fails on two placements.
        Open("BOTH SIDES");
        Open("colourButton", "Colour-4", "DONE", "DONE");
        Color before = Saved.Single().Tint;
        Assert.True(before.R > before.B || before.G > before.B);

        Open("VANTOR 7", "colourButton", "Colour-2", "DONE");
        Assert.NotEqual(before, Shown.Placements[0].Tint);
        // Backing out has to restore the tint on the car as well as keep the stored one, so both
        // are compared with the colour from before.
        Player.Back();
        Assert.Equal((before, before, "VANTOR 7"), (Shown.Placements[0].Tint, Saved.Single().Tint, Saved.Single().Text));
    }

    [Fact]
    public void Two_fingers_and_the_wheel_size_the_sticker_and_a_finger_beside_it_orbits_the_car()
    {
        Open(WayIn);
        Open("ADD", "FIVE POINTS");
        DecalPlacement star = Shown.Placements[0];
        float size = star.SizeFraction;
        Vector2 middle = Frame.ScreenRect.Center, arm = new(30, 0);
        // The fingers lie at middle - arm and middle + arm, so their midpoint never moves and only
        // the turn and the spread can act.
        Fingers(PointerAction.Down, middle, arm);
        Fingers(PointerAction.Move, middle, arm.Rotated(30));
        Fingers(PointerAction.Move, middle, arm.Rotated(30) * 1.5f);
        // They are lifted at the starting spread, yet the size stays 1.5 times: the position of a
        // release must not count as a move.
        Fingers(PointerAction.Up, middle, arm);
        // A counterclockwise turn of 30 degrees is kept as 360 - 30 = 330, as RotationDegrees
        // grows clockwise. The comparer allows for rounding in both values.
        Assert.Equal((1.5f, 330f), (star.SizeFraction / size, star.RotationDegrees), (a, b) =>
            Math.Abs(a.Item1 - b.Item1) < 0.01f && Math.Abs(a.Item2 - b.Item2) < 0.5f);

        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, middle, new Vector2(0, -2)));
        Player.Frame();
        // Measured against the first size, so from 1.5 the two wheel steps down have to shrink the
        // sticker, but only a little.
        Assert.InRange(star.SizeFraction / size, 1.2f, 1.4f);

        var (place, eye) = (star.AnchorDirection, Garage.Stage.AreaCamera.Node.Position);
        Grab(new Vector2(30, Screen.Height * 0.8f), new(80, 0));
        Assert.Equal(place, star.AnchorDirection);
        Assert.True(Vector3.Distance(eye, Garage.Stage.AreaCamera.Node.Position) > 0.2f);
    }

    [Fact]
    public void The_tools_leave_the_knob_that_turns_a_sticker_in_sight()
    {
        Open(WayIn);
        Open("ADD", "FIVE POINTS");
        UiRect tools = Garage.Node.FindDescendant("handleBar").Rect(), knob = Garage.Node.FindDescendant("rotateKnob").Rect();
        // The tools start below the frame. Once the sticker is dragged down by 50 pixels they must
        // have moved above the knob, or they could cover it; both rects are read anew after the
        // drag.
        Assert.True(tools.ScreenRect.YMax < Frame.ScreenRect.YMin);
        Grab(Frame.ScreenRect.Center, new(0, -50));
        Assert.True(tools.ScreenRect.YMin > knob.ScreenRect.YMax);
    }

    [Fact]
    public void A_sticker_stays_where_the_player_sees_it_and_no_click_goes_on_dragging_it()
    {
        Open(WayIn);
        Open("rearView").Wait(1f);
        Open("ADD", "FIVE POINTS");
        DecalPlacement star = Shown.Placements[0];
        Assert.True(star.AnchorDirection.Z < -0.5f, $"it was put on the inside of the front, at {star.AnchorDirection}");
        // Eight separate drags of 30 pixels upwards; Frame is looked up for each, because the
        // frame follows the sticker.
        for (int height = 0; height < 8; height++) Grab(Frame.ScreenRect.Center, new(0, 30));
        Assert.True(star.AnchorDirection.Z < 0, $"it went through the window, to {star.AnchorDirection}");

        Vector3 place = star.AnchorDirection;
        // Sent without a frame of its own, so press and release reach the game together. If the
        // release were lost, the slider drag that follows would pull the sticker along.
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Down, Frame.ScreenRect.Center + new Vector2(20)));
        Mouse(PointerAction.Up, Frame.ScreenRect.Center + new Vector2(20));
        Grab(Player.Locate("size/slider"), new(10, 60));
        Assert.Equal(place, star.AnchorDirection);
    }

    [Fact]
    public void A_sticker_that_is_dragged_over_the_side_window_never_lands_behind_it()
    {
        CarInventory.SetActive(CarInventory.Add("Lissa", CarAcquisitionSource.Reward).instanceId);
        // The garage is opened again so that it comes up with the newly active car.
        Player.Restart("--screen Garage --open-held");
        Open(WayIn);
        Open("ADD", "FIVE POINTS");
        DecalPlacement star = Shown.Placements[0];
        Vector2 from = Frame.ScreenRect.Center;
        Mouse(PointerAction.Move, from);
        Mouse(PointerAction.Down, from);
        // Steps of half a pixel make 340 moves, so a short slip to the wrong side of the glass is
        // caught where it happens and not jumped over.
        for (float height = 0; height < 170; height += 0.5f)
        {
            Mouse(PointerAction.Move, from + new Vector2(0, height));
            Assert.True(star.AnchorDirection is { X: > 0 } or { Y: > 0.6f }, $"it went to {star.AnchorDirection}");
        }
        // Released where the drag began; the sticker must stay on the roof all the same.
        Mouse(PointerAction.Up, from);
        Assert.True(star.AnchorDirection.Y > 0.6f, $"it did not come to the roof, but to {star.AnchorDirection}");
    }

    void Fingers(PointerAction action, Vector2 middle, Vector2 arm)
    {
        // Both fingers are sent before the one frame, so the game never sees one moved without the
        // other.
        Input.SendPointer(new PointerInput(1, action, middle - arm));
        Input.SendPointer(new PointerInput(2, action, middle + arm));
        Player.Frame();
    }

    UiRect Frame => Garage.Node.FindDescendant("selectionFrame").Rect();

    Vector2 At(string knob) => Garage.Node.FindDescendant(knob).Rect().ScreenRect.Center;

    /// <summary>
    /// Hovers first, then drags in ten equal steps, a frame each: by (-40, 20) gives moves of (-4,
    /// 2). The wait at the end lets the view come to rest before positions are read.
    /// </summary>
    void Grab(Vector2 from, Vector2 by)
    {
        Mouse(PointerAction.Move, from);
        Mouse(PointerAction.Down, from);
        for (int step = 1; step <= 10; step++) Mouse(PointerAction.Move, from + by * step / 10);
        Mouse(PointerAction.Up, from + by);
        Player.Wait(0.4f).Settle();
    }

    void Mouse(PointerAction action, Vector2 pixel)
    {
        Input.SendPointer(new PointerInput(Input.MouseId, action, pixel));
        Player.Frame();
    }
}
