/*
 * Follows stickers from their data to the artwork on a car. Small tests check the fingerprint, the
 * mirrored twin and the generator that lays art flat over a hand-built mesh. The others load car
 * models, place stickers by direction or by ray, and read back where their anchors ended up. An
 * anchor must survive removal of its neighbours, copying of the car, storage as text and a turned
 * car.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

public sealed class StickerTests : SceneTest
{
    const float Side = 2;

    [Fact]
    public void A_fingerprint_knows_stickers_apart_and_the_same_ones_again()
    {
        Assert.Equal("", CarDecalApplicator.Fingerprint([]));
        // The exact text is pinned here and below, so any change to how a fingerprint is computed
        // shows.
        Assert.Equal("380a69f7", CarDecalApplicator.Fingerprint([new DecalPlacement()]));
        DecalPlacement chrome = new() { StickerId = "abc", Finish = "chrome" }, up = new() { AnchorDirection = Vector3.Up };
        Assert.Equal("afa9714a", CarDecalApplicator.Fingerprint([chrome]));
        // The length of the direction, the triangle index and a finish of "vinyl" make no
        // difference.
        Assert.Equal(CarDecalApplicator.Fingerprint([up]),
            CarDecalApplicator.Fingerprint([new() { AnchorDirection = 2 * Vector3.Up, TriangleIndex = 7, Finish = "vinyl" }]));
        // The order of the stickers counts.
        Assert.NotEqual(CarDecalApplicator.Fingerprint([up, chrome]), CarDecalApplicator.Fingerprint([chrome, up]));
    }

    [Fact]
    public void A_twin_mirrors_its_sticker()
    {
        // Mirroring turns 30 into 360 - 30 = 330 and negates X. The barycentric place is cleared,
        // as it belongs to a triangle on the first side.
        var twin = new DecalPlacement { RotationDegrees = 30, AnchorDirection = new(.6f, .8f, 0), Barycentric = Vector3.One }.MirroredTwin();
        Assert.Equal((330, true, new Vector3(-.6f, .8f, 0), Vector3.Zero),
            (twin.RotationDegrees, twin.FlipHorizontal, twin.AnchorDirection, twin.Barycentric));
        // No rotation must stay 0 and not become 360.
        Assert.Equal(0, new DecalPlacement().MirroredTwin().RotationDegrees);
    }

    /// <summary>Two flat halves with a gap between them, a piece far behind, and a seam of doubled corners in the first half.</summary>
    [Fact]
    public void Artwork_is_laid_out_flat_across_gaps_and_leaves_out_what_lies_behind()
    {
        var skin = new MeshBuilder();
        // Each panel brings four corners of its own, so panels that meet have doubled vertices
        // along the seam.
        void Panel(float from, float to, float depth)
        {
            int a = skin.AddVertex(new(from, -1, depth)), b = skin.AddVertex(new(from, 1, depth));
            int c = skin.AddVertex(new(to, 1, depth)), d = skin.AddVertex(new(to, -1, depth));
            skin.AddQuad(a, b, c, d);
        }
        Panel(-1, -.5f, 0);
        Panel(-.5f, 0, 0);
        Panel(.02f, 1, .01f);
        Panel(.02f, 1, .5f);
        skin.ComputeNormals();
        var surface = GeodesicDecalGenerator.GetSurfaceData(skin.ToMesh(), 0);
        // 16 corners, of which the two pairs at x = -0.5 are welded; the gap of 0.02 stays open.
        Assert.Equal(14, surface.WeldPos.Length);

        // The third corner of the second panel's first triangle, which is vertex 6 at (0, 1, 0).
        // That is why the loop measures from places[6].
        var request = new GeodesicDecalGenerator.DecalRequest { TriangleIndex = 2, Barycentric = new(0, 0, 1), Width = Side, Height = Side };
        foreach (bool flipped in (bool[])[false, true])
        {
            Mesh patch = GeodesicDecalGenerator.Generate(surface, request with { FlipHorizontal = flipped });
            Vector3[] places = patch.ReadPositions();
            Vector4[] art = patch.Read(VertexChannel.Uv0);
            // Two triangles for each of the three near panels; the one at depth 0.5 is left out.
            Assert.Equal(6, patch.TriangleCount);
            Vector3 right = Vector3.Cross(-Vector3.Forward, Vector3.Up);
            for (int i = 0; i < places.Length; i++)
            {
                // An offset divided by the sticker's side is a share of the artwork, whose middle
                // is 0.5. The corner at x = -1 gives -0.5, so 0 unflipped and 1 flipped.
                float across = Vector3.Dot(places[i] - places[6], right) / Side;
                Assert.Equal((flipped ? -across : across) + .5f, art[i].X, .01f);
                Assert.Equal((places[i].Y - places[6].Y) / Side + .5f, art[i].Y, .01f);
            }
        }
    }

    [Fact]
    public void A_sticker_over_the_gap_between_two_panels_is_not_lost()
    {
        var skin = new MeshBuilder();
        foreach (float side in (float[])[-1, 1])
        {
            // The panels' inner edges stand at -0.005 and 0.005, so a sticker aimed straight from
            // behind points into the gap.
            int a = skin.AddVertex(new(side * .005f, -1, 0)), b = skin.AddVertex(new(side * .005f, 1, 0));
            skin.AddQuad(a, b, skin.AddVertex(new(side, 1, 0)), skin.AddVertex(new(side, -1, 0)));
        }
        skin.ComputeNormals();
        var car = new Node("Car");
        var panels = car.Add(new MeshRenderer { Mesh = skin.ToMesh(), Materials = [null] });
        car.Add(new CarDecalSurfaces { Surfaces = [new CarDecalSurface { Holder = panels }] });
        Assert.Equal(1, CarDecalApplicator.Apply(car, [new() { AnchorDirection = Vector3.Back, SizeFraction = .1f }]).Count);
    }

    [Fact]
    public void Stickers_keep_their_places_layers_and_sizes_on_a_car()
    {
        Node car = Assets.Load<Template>("CarModels/Citizen").InstantiateDormant();
        car.SetParent(null);
        DecalPlacement On(Vector3 direction) => new() { AnchorDirection = direction, SizeFraction = .1f, StickerId = "crew_tyre_fund" };
        // The null entry is skipped and takes no index: left is 0, right 1 and back 2.
        var stickers = CarDecalApplicator.Apply(car, [On(Vector3.Left), On(Vector3.Right), null, On(Vector3.Back)]);
        Assert.Equal(3, stickers.Count);
        Assert.True(stickers.TryGetPlacementWorldAnchor(0, out Vector3 left) && left.X < -.7f, $"{left}");
        // Width is the surface's size times the fraction of 0.1.
        Assert.Equal(stickers.SurfaceSize(0) * .1f, stickers.PlacementAt(0).Width, 1e-4f);

        // A ray from the left lands on it, and on nothing else's anchor.
        Assert.True(stickers.SphereCastAny(new Ray(left + 3 * Vector3.Left, Vector3.Right), .02f, out int surface, out var hit));
        Assert.Equal((0, true), (stickers.PickPlacement(surface, hit.LocalPoint), stickers.IsPaintSurface(surface)));

        stickers.RemoveAt(0);
        // Later stickers move down by one, so the right one is now 0 and index 2 is past the end.
        Assert.True(stickers.TryGetPlacementWorldAnchor(0, out Vector3 right) && right.X > .7f, $"{right}");
        Assert.Null(stickers.PlacementAt(2));

        // A copy of the car keeps its stickers when the first car is gone.
        Node copy = car.Clone();
        car.DestroyNow();
        GameLoop.Advance();
        Assert.Equal(2, CarDecalRenderer.Find(copy).Count);
        Assert.All(copy.FindAllInChildren<MeshRenderer>().Where(art => art.Node.Name == "Decal"), art => Assert.True(art.Mesh.IsAlive()));
        // Needed besides the check above, which would also pass if no artwork were found.
        Assert.Equal(2, copy.FindAllInChildren<MeshRenderer>().Count(art => art.Node.Name == "Decal"));
    }

    [Theory, InlineData("GT4R", false), InlineData("TR86", false), InlineData("TR86", true)]
    public void A_sticker_comes_back_where_it_was_put(string model, bool widened)
    {
        Node car = Assets.Load<Template>("CarModels/" + model).InstantiateDormant();
        car.SetParent(null);
        CarDecalRenderer stickers = CarDecalRenderer.Ensure(car);
        if (widened)
        {
            Resident body = BodySculptApplicator.Find(car);
            Assert.True(BodySculptApplicator.Warm(body));
            // Pushes every control to its full radius along its first axis, away from the middle
            // on either side, for the strongest widening.
            body.State.Replace([.. body.Rig.controls.Select(control =>
                new Vector4(control.position.X < 0 ? -control.negativeRadius : control.positiveRadius, 0))]);
            stickers.AttachBody(body);
            stickers.SetPlacementSurface(BodySculptEditingLibrary.Load(body.Rig));
        }
        // A fixed seed, so a failure can be repeated.
        var random = new Random(7);
        List<(DecalPlacement Sticker, Vector3 Place)> put = [];
        while (put.Count < CarDecalRenderer.MostStickers)
        {
            // As a finger would, from where the garage's camera may stand.
            float round = random.NextSingle() * Maths.Tau, height = 0.3f + 2f * random.NextSingle();
            // The eye stands 5 from the car's middle at a height of 0.3 to 2.3 and looks at a
            // random point in the body's volume. Rays that miss are skipped until the car holds as
            // many stickers as it may.
            Vector3 eye = new(5f * MathF.Sin(round), height, 5f * MathF.Cos(round));
            Vector3 at = new(random.NextSingle() - 0.5f, 0.3f + random.NextSingle(), 4f * random.NextSingle() - 2f);
            if (!stickers.RaycastAny(new Ray(eye, Vector3.Normalize(at - eye)), out int surface, out var hit)) continue;
            var sticker = new DecalPlacement { SizeFraction = 0.02f, StickerId = "crew_tyre_fund" };
            stickers.SetPortableAnchor(sticker, surface, hit);
            // The anchor is noted as the renderer reports it, not as the ray hit it, so the later
            // comparison is between like and like.
            Assert.True(stickers.TryGetPlacementWorldAnchor(stickers.Add(sticker), out Vector3 seen));
            put.Add((sticker, seen));
        }
        stickers.SetPlacementSurface(null);    // as on the road
        string stored = GarageCustomizationStore.SerializeDecals(put.ConvertAll(entry => entry.Sticker));
        car.Rotation = Turn.AboutUp(40);    // as a stage may
        stickers.SetPlacements(GarageCustomizationStore.DeserializeDecals(stored));
        foreach (var (index, (_, place)) in put.Index())
        {
            Assert.True(stickers.TryGetPlacementWorldAnchor(index, out Vector3 back));
            // The places were noted before the car was turned, so they serve as car coordinates
            // and are turned along with it here.
            Assert.InRange(Vector3.Distance(car.PointToWorld(place), back), 0f, 0.01f);
        }
    }

    [Fact]
    public void A_sticker_that_slides_over_the_roof_keeps_its_direction_and_stands_upright_on_the_door()
    {
        Node car = Assets.Load<Template>("CarModels/TR86").InstantiateDormant();
        car.SetParent(null);
        CarDecalRenderer stickers = CarDecalRenderer.Ensure(car);
        var sticker = new DecalPlacement();
        Vector3 right = default;
        // The first call anchors the sticker and the later ones slide it. The unset right marks
        // the first call; SlideAnchor then carries the direction on through it from call to call.
        CarDecalSurface.RayHit Slide(Vector3 from, Vector3 way)
        {
            Assert.True(stickers.RaycastAny(new Ray(from, way), out int surface, out var hit));
            if (right == default) stickers.SetPortableAnchor(sticker, surface, hit);
            stickers.SlideAnchor(sticker, hit, turn: 0, ref right);
            return hit;
        }
        Slide(new(-0.4f, 3, 0), -Vector3.UnitY);
        Vector3 first = right;
        // A slanting way over the roof, from x = -0.4 to 0.4 while z runs from -0.1 to about -0.9,
        // so the surface normal keeps changing.
        for (float across = -0.4f; across < 0.4f; across += 0.02f)
        {
            Vector3 face = Slide(new(across, 3, -0.5f - across), -Vector3.UnitY).WorldNormal;
            // The stored rotation is relative to a zero direction that depends on the face. The
            // shown direction is therefore rebuilt from both before it is compared with the first.
            Vector3 shown = Turn.About(face, sticker.RotationDegrees) * GeodesicDecalGenerator.GeneratorZeroTangent(face);
            Assert.InRange(shown.Angle(first), 0, 15);
        }
        // From the roof to the side of the car, where the carried direction gives way to upright.
        Slide(new(3, 0.6f, 0), -Vector3.UnitX);
        Assert.Equal(0, sticker.RotationDegrees);
    }

    /// <summary>A direction that a reshaped body leaves free leads through a wheel arch, to the far side of the car or to nothing.</summary>
    [Fact]
    public void The_storys_rivals_wear_every_sticker_where_it_points()
    {
        foreach (var driver in ContentRegistry.BotDrivers.Where(driver => driver.Decals.Count > 0))
        {
            Node car = driver.PreferredCar.Model.InstantiateDormant();
            car.SetParent(null);
            CarDecalRenderer stickers = CarDecalApplicator.Apply(car, driver.Decals);
            // The driver's id is on both sides only so that a failure names the driver.
            Assert.Equal((driver.Id, driver.Decals.Count), (driver.Id, stickers.Count));
            Assert.True(car.FindInChildren<CarDecalSurfaces>().TryGetBounds(out Bounds body));
            for (int i = 0; i < stickers.Count; i++)
            {
                Assert.True(stickers.TryGetPlacementWorldAnchor(i, out Vector3 place));
                // The cosine of the angle between the wanted direction and the one from the body's
                // centre to the sticker; 0.99 allows about 8 degrees.
                float aligned = Vector3.Dot((place - body.Center).Normalized(), stickers.PlacementAt(i).AnchorDirection);
                Assert.True(aligned > 0.99f, $"{driver.Id}'s {stickers.PlacementAt(i).StickerId} lies at {place}");
            }
            car.DestroyNow();
        }
    }

    [Fact]
    public void Hostile_stickers_are_refused_in_bounded_time()
    {
        Node car = Assets.Load<Template>("CarModels/Citizen").InstantiateDormant();
        car.SetParent(null);
        float[] bad = [float.NaN, float.PositiveInfinity, float.MaxValue, -1e30f, 0];
        // Each bad value goes into four placements: a direction, a size with rotation, a
        // barycentric place with a huge triangle index, and a negative surface index. That makes
        // 20.
        List<DecalPlacement> hostile = [.. bad.SelectMany(value => (DecalPlacement[])
        [
            new() { AnchorDirection = new(value, 1, value), SizeFraction = .1f },
            new() { AnchorDirection = Vector3.Left, SizeFraction = value, RotationDegrees = value },
            new() { Barycentric = new(value, value, 1), Width = value, Height = value, TriangleIndex = int.MaxValue },
            new() { Barycentric = Vector3.One, SurfaceIndex = -5 },
        ])];
        var stickers = CarDecalApplicator.Apply(car, hostile);
        stickers.SetPlacements(Enumerable.Range(0, 100_000).Select(_ => new DecalPlacement { AnchorDirection = Vector3.Left, SizeFraction = .05f }));
        // Of 100,000 valid stickers only the permitted number is kept.
        Assert.Equal(CarDecalRenderer.MostStickers, stickers.Count);
        // Artwork must have a finite centre and stay under 5 in its largest extent, so no vertex
        // was flung far away.
        Assert.All(car.FindAllInChildren<MeshRenderer>().Where(art => art.Node.Name == "Decal"),
            art => Assert.True(art.Mesh.Bounds.Center.IsFinite() && art.Mesh.Bounds.Extents.Largest < 5));
    }
}
