/*
 * Tests the rules behind the map piece by piece, without playing the game: texts, the light mask,
 * the focus limit, pinch input and the placing of pins. For the mask, roads and areas are added to
 * a 1024 unit square and single texels are read back. Pins go through two steps: PinSpacing finds
 * each a free centre, and PinPlace.Settle then moves, turns and scales it there over several
 * frames. Settle returns true while there is movement left, so a loop on it runs a pin to rest.
 */
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.CityMap;

namespace Vantor.Tests.CityMap;

public sealed class MapRuleTests : SceneTest
{
    /// <summary>
    /// 49 m is too short to be named at all, 975 m rounds up but stays in metres, and 1025 m
    /// changes to kilometres with one decimal.
    /// </summary>
    [Theory]
    [InlineData(49f, "SPRINT")]
    [InlineData(975f, "SPRINT · 1000 M")]
    [InlineData(1025f, "SPRINT · 1.0 KM")]
    public void ADistanceIsRounded(float metres, string expected) => Assert.Equal(expected, MapTexts.WithDistance("SPRINT", metres));

    [Theory]
    [InlineData(MapEventKind.Battle, "BATTLE")]
    [InlineData(MapEventKind.Drift, "DRIFT BATTLE")]
    [InlineData(MapEventKind.Practice, "LESSON")]
    [InlineData(MapEventKind.PartsRun, "KEI TRUCK JOB")]
    [InlineData(MapEventKind.TimeTrial, "TIME TARGET")]
    [InlineData(MapEventKind.Visit, "STORY")]
    public void EveryModeHasItsOwnName(MapEventKind kind, string expected) =>
        Assert.Equal(expected, MapTexts.Mode(new MapEventDefinition { Id = "some.event", Kind = kind, DriftSections = ["Bend"] }, null));

    /// <summary>
    /// Two decimals round 59.999 up to 60.00, which has to carry into the minute.
    /// </summary>
    [Fact]
    public void AClockNeverReadsSixtySeconds() => Assert.Equal("01:00.00", MapTexts.Clock(59.999f));

    [Fact]
    public void ARoadLightsItsSidesUpToItsCap()
    {
        var mask = new VuviriCityLightMask();
        mask.Begin(new Rect(0f, 0f, 1024f, 1024f));
        int road = mask.AddRoad([new(200f, 0f, 500f), new(600f, 0f, 500f)], Vector3.Zero, core: 35f, fade: 120f, weight: 1f);
        // The road runs along z = 500. A point 28 units beside it lies within the core of 35 and
        // is fully lit. At 124 units it is dark, so the fade of 120 is counted from the road's
        // line, not from the edge of the core.
        Assert.Equal((255, 0), (LightAt(mask, 400, 528), LightAt(mask, 400, 624)));
        // 60 units past the road's end the light lies between core and fade, so it is partial.
        Assert.InRange(LightAt(mask, 660, 500), 150, 254);

        mask.SetCap(0, on: true, new Vector3(600f, 0f, 500f), Vector3.UnitX);
        mask.SetCapsEnabled(true);
        mask.SetWeight(road, 0.5f);
        // Half weight turns 255 into 127.5, stored as 128. The cap at the road's end, facing along
        // x, cuts off the light that reached beyond it.
        Assert.Equal((128, 0), (LightAt(mask, 400, 528), LightAt(mask, 660, 500)));
    }

    [Theory]
    [InlineData(60f, 255)]
    [InlineData(300f, 0)]
    public void OnlyAClosedLoopIsLitWithin(float gap, int expected)
    {
        var mask = new VuviriCityLightMask();
        mask.Begin(new Rect(0f, 0f, 1024f, 1024f));
        int area = mask.BeginArea(core: 20f, fade: 80f, weight: 1f);
        // The last point lies gap units from the first: 60 still counts as closed, 300 does not.
        // The middle is 300 units from the sides, well past the fade of 80, so light there can
        // come only from the filling.
        mask.AddAreaLine(
            area, [new(200, 0, 200), new(800, 0, 200), new(800, 0, 800), new(200, 0, 800), new(200, 0, 200 + gap)], Vector3.Zero);
        mask.EndArea(area, wall: 45f);
        Assert.Equal((expected, 0), (LightAt(mask, 500, 500), LightAt(mask, 20, 20)));
    }

    /// <summary>
    /// The limit reaches 1000 along x. A focus inside is left as it is, a hard stop holds 9000 at
    /// 1000, and the elastic one gives way by 75 more.
    /// </summary>
    [Theory]
    [InlineData(400f, false, 400f)]
    [InlineData(9000f, false, 1000f)]
    [InlineData(9000f, true, 1075f)]
    public void TheFocusStopsAtItsLimitOrJustBeyond(float x, bool elastic, float expected) => Assert.Equal(
        expected, new FocusLimit(Vector2.Zero, Vector2.UnitX, new Vector2(1000f, 500f)).Clamp(new Vector3(x, 0f, 0f), elastic).X, 0.1f);

    [Fact]
    public void APinchZoomsByItsSpreadAndIsNeverATap()
    {
        var input = new Node("Map").Add<VuviriCityMapInput>();
        var (zoom, taps, ends) = (1f, 0, 0);
        input.Zoomed += (factor, _) => zoom *= factor;
        input.Tapped += _ => taps++;
        input.GestureEnded += () => ends++;
        static PointerEvent Finger(int id, float x) => new() { Id = id, Position = new Vector2(x, 300f) };

        for (int id = 0; id < 3; id++) input.OnPointerDown(Finger(id, 100f + 200f * id));
        // A third finger is down as well, and its movement must not count towards the zoom.
        input.OnDrag(Finger(2, 0f));
        input.OnDrag(Finger(1, 400f));
        input.OnDrag(Finger(1, 500f));
        input.OnPointerUp(Finger(1, 500f));
        input.OnPointerUp(Finger(0, 100f));
        // The spread grows from 200 to 300 and then to 400, so the factors 200/300 and 300/400
        // multiply to 0.5: spreading the fingers gives a factor below 1. Lifting both ends one
        // gesture, not two.
        Assert.Equal((0.5f, 0, 1), (MathF.Round(zoom, 3), taps, ends));

        input.OnPointerDown(Finger(0, 100f));
        // A shift of 10 units between press and release still counts as a tap.
        input.OnPointerUp(Finger(0, 110f));
        Assert.Equal(1, taps);
    }

    [Theory]
    [InlineData(500f, 500f, false)]
    [InlineData(990f, 500f, false)]
    [InlineData(1000f, 0f, true)]
    public void PinsOnOneSpotAllStayInSight(float x, float y, bool onEdge)
    {
        var (spacing, edge) = (new PinSpacing(), new Rect(0f, 0f, 1000f, 1000f));
        // The pins have no rects, as spacing works on their places alone.
        PinPlace[] pins = [.. Enumerable.Range(0, 6).Select(_ => new PinPlace(null, null) { Shown = true, OnEdge = onEdge, Radius = 60f })];
        foreach (PinPlace pin in pins)
        {
            pin.Anchor = pin.Rest = new Vector2(x, y);
            spacing.Add(pin);
        }
        spacing.SpacePins(edge);
        Assert.All(pins, pin => Assert.True(edge.Grown(1f).Contains(pin.Centre)));
        // Each pin may find just itself within 85 units. With a radius of 60 neighbours may
        // overlap a little, but none may hide another.
        Assert.All(pins, pin => Assert.Single(pins, other => Vector2.Distance(pin.Centre, other.Centre) < 85f));
    }

    [Fact]
    public void APinBetweenTwoOthersOnTheEdgeKeepsItsPlaceWhileTheMapMovesByAHair()
    {
        var spacing = new PinSpacing();
        // The third pin sits 73 units from one neighbour and 102 from the other, closer than two
        // radii of 58 on both sides, so it has to be pushed.
        PinPlace[] pins = [.. new[] { 387f, 212f, 285f }.Select(static y =>
            new PinPlace(new Node("pin").Rect(), new Node("tip").Rect()) { Shown = true, OnEdge = true, Radius = 58f, Rest = new(458f, y) })];
        Array.ForEach(pins, spacing.Add);
        List<Vector2> places = [];
        for (int frame = 0; frame < 40; frame++)
        {
            // The resting place trembles by up to 0.003 units in a cycle of four frames, which
            // must not make the pin switch sides.
            pins[2].Rest.X = 458f - 0.001f * (frame % 4);
            spacing.SpacePins(Rect.FromMinMax(-458f, -8f, 458f, 518f));
            Array.ForEach(pins, static pin => pin.Settle(Time.Step));
            places.Add(pins[2].Centre);
        }
        // The first five frames are left for settling; from then on the place may vary by one unit
        // at most.
        Assert.All(places[5..], place => Assert.InRange(Vector2.Distance(place, places[5]), 0f, 1f));
    }

    [Fact]
    public void APinGlidesBetweenTheMapAndTheEdge()
    {
        var tip = new Node("tip");
        PinPlace pin = new(new Node("pin").Rect(), tip.Rect()) { Shown = true, Anchor = new(0f, 460f) };
        float before = 500f;
        // The pin starts above its anchor at 460, goes to the edge below it, and returns. The 80
        // units between must be covered in steps of at most 20, and the tip's half turn in steps
        // of at most 45 degrees.
        foreach (float place in new[] { 500f, 420f, 500f })
        {
            (pin.OnEdge, pin.Position) = (place < 500f, new Vector2(0f, place));
            pin.Rest = pin.Centre = pin.Position;
            Quaternion turn = tip.LocalRotation;
            pin.Settle(1f / 60f);
            Assert.InRange(MathF.Abs(pin.Rect.LocalPosition.Y - before), 0f, 20f);
            Assert.InRange(Turn.Angle(turn, tip.LocalRotation), 0f, 45f);
            while (pin.Settle(1f / 60f)) { }
            Assert.Equal(place > pin.Anchor.Y ? 1f : -1f, tip.LocalRotation.Up.Y, 0.01f);
            // The assignment inside the check keeps this place as the start of the next round.
            Assert.Equal(before = place, pin.Rect.LocalPosition.Y, 0.6f);
        }
    }

    [Fact]
    public void APinThatLeavesThePictureGoesWithItsLand()
    {
        PinPlace pin = new(new Node("pin").Rect(), new Node("tip").Rect()) { Shown = true };
        pin.Settle(1f / 60f);
        while (pin.Settle(1f / 60f)) { }
        (pin.Shown, pin.OnEdge) = (false, true);
        for (int frame = 1; frame <= 3; frame++)
        {
            pin.Anchor.X += 50f;
            // A hidden pin that is still fading must follow its anchor at full speed, 50 units a
            // frame. Gliding would leave it behind its land.
            pin.Settle(1f / 60f);
            Assert.Equal(50f * frame, pin.Rect.LocalPosition.X, 0.1f);
        }
    }

    [Fact]
    public void APinNeitherLeapsInSizeNorVanishesInOneFrame()
    {
        PinPlace pin = new(new Node("pin").Rect(), new Node("tip").Rect()) { Shown = true };
        pin.Settle(0f);
        (pin.OnEdge, pin.Scale) = (true, 0.65f);
        pin.Settle(1f / 60f);
        // One frame starts the way from 1 to 0.65 but may not finish it.
        Assert.InRange(pin.Rect.Node.LocalScale.X, 0.9f, 0.99f);
        while (pin.Settle(1f / 60f)) { }
        Assert.Equal(0.65f, pin.Rect.Node.LocalScale.X, 0.01f);

        pin.Scale = 0.75f;
        pin.Settle(1f / 60f, rescaled: true);
        Assert.InRange(pin.Rect.Node.LocalScale.X, 0.65f, 0.69f);

        while (pin.Settle(1f / 60f)) { }
        pin.Shown = false;
        pin.Settle(1f / 60f);
        (pin.Shown, pin.Scale) = (true, 1.25f);
        pin.Settle(1f / 60f);
        // The pin is shown again after one frame of fading, with a new size. It has to grow from
        // its present 0.75 and not leap to 1.25.
        Assert.InRange(pin.Rect.Node.LocalScale.X, 0.75f, 0.9f);

        pin.Shown = false;
        // Hiding keeps the node active while the fade runs, and it is switched off only once
        // Settle reports rest.
        Assert.True(pin.Settle(1f / 60f) && pin.Rect.Node.Active);
        while (pin.Settle(1f / 60f)) { }
        Assert.False(pin.Rect.Node.Active);
    }

    static int LightAt(VuviriCityLightMask mask, int x, int z)
    {
        // Apply has to come first, so that changes made since the last reading reach the texture.
        // A texel covers 4 units, so both coordinates are divided by 4, and z picks the row.
        mask.Apply();
        return mask.Texture.Pixels<byte>()[z / 4 * mask.Texture.Width + x / 4];
    }
}
