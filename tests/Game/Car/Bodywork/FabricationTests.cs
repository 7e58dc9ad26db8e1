/*
 * Puts fabricated parts on a car, then checks how they are stored, placed, mirrored, limited and
 * refused when damaged. OnFlank and Placed cast a sphere at the car and turn the hit into a part;
 * the tests add it to runtime.State and call Rebuild, after which TryGetObject tells where it
 * stands. State holds every part accepted, while the built result may leave some out to keep
 * within the triangle budget. The last test dresses the rivals that have body work and compares
 * each with a copy.
 */
using Vantor.AI;
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

/// <summary>Parts that a player has put on a car's body, and their stored form.</summary>
public class FabricationTests : SceneTest
{
    const ushort Box = 1, Tube = 4, FogLamp = 101;

    readonly Node car;
    readonly CarFabricationRuntime runtime;

    public FabricationTests()
    {
        car = Assets.Load<Template>("CarModels/Citizen").Instantiate();
        runtime = CarFabricationRuntime.Ensure(car);
        runtime.Apply("", null);
    }

    CarDecalRenderer Skin => CarDecalRenderer.Ensure(car);

    /// <summary>Puts a part where a ray meets the car.</summary>
    FabricationObject Placed(ushort part, Vector3 from, Vector3 towards)
    {
        // The assertion stops a test whose ray misses the car, since surface and hit would mean
        // nothing below.
        Assert.True(Skin.SphereCastAny(new Ray(from, towards), FabricationEditing.PickRadius, runtime.AnchorSurfaces, out int surface, out var hit));
        return FabricationEditing.NewObject(FabricationCatalog.Instance.Get(part), surface, hit);
    }

    /// <summary>
    /// Starts 3 m out on the right and goes left, so the part lands on the right flank with a
    /// positive X.
    /// </summary>
    FabricationObject OnFlank(ushort part) => Placed(part, new(3, .75f, .1f), Vector3.Left);

    [Fact]
    public void PartsAreWornAgainAsTheyWereSaved()
    {
        Assert.True(runtime.State.TryAdd(OnFlank(FogLamp)));
        // These numbers are out of range or too fine on purpose, to show what storing does to
        // them.
        Assert.True(runtime.State.TryAdd(OnFlank(Box) with { Yaw = 400, Lift = .0004f, Shape = new(.1f, -1, .2f, 2) }));
        runtime.Rebuild();
        Assert.True(runtime.TryGetObject(0, out Vector3 place, out Vector3 normal, out float radius));
        Assert.True(place.X > .7f && normal.X > .8f && radius > .05f, $"{place} {normal} {radius}");

        string text = runtime.State.Encode();
        // The bytes are 16 plus 42 for each part, here 100. Base64 makes four characters of each
        // three bytes begun: 34 * 4 = 136.
        Assert.Equal((16 + 2 * 42 + 2) / 3 * 4, text.Length);
        Node other = Assets.Load<Template>("CarModels/Citizen").Instantiate();
        CarFabricationRuntime again = FabricationApplicator.Apply(other, text);
        Assert.Equal((2, runtime.CompiledTriangles), (again.State.Count, again.CompiledTriangles));
        // Yaw 400 stops at 327.67, which is 32767 hundredths. The lift of .0004 rounds to 0, and
        // the shape's -1 and 2 are held to 0 and 1.
        Assert.Equal((327.67f, 0, .1f, 0, 1), (again.State[1].Yaw, again.State[1].Lift, again.State[1].Shape.X, again.State[1].Shape.Y, again.State[1].Shape.W));
        Assert.True(again.TryGetObject(0, out Vector3 there, out _, out _));
        Assert.Equal(0, Vector3.Distance(place, there), .002f);

        FabricationApplicator.Apply(other, "");
        Assert.Equal(0, again.CompiledTriangles);
        Assert.Null(FabricationApplicator.Apply(Assets.Load<Template>("CarModels/Citizen").Instantiate(), ""));
    }

    [Theory]
    [InlineData(30), InlineData(-30)]
    public void NoPartIsLargerOrFartherOutThanTheWorkshopMakesIt(float lift)
    {
        runtime.State.TryAdd(OnFlank(Box) with { Shape = new(60, 60, 60, 1), Lift = lift });
        runtime.Rebuild();
        Assert.True(runtime.TryGetObject(0, out Vector3 place, out _, out float radius));
        // A lift of -30 must not drag the part through to the other side, hence X above 0.
        Assert.True(place.X is > 0 and < 1.5f && radius < 1, $"{place} {radius}");
    }

    [Fact]
    public void PartsFollowAReshapedBody()
    {
        // Cast from in front of the car, because the shape below pushes the controls forwards
        // along Z.
        runtime.State.TryAdd(Placed(Box, new(0, .55f, 5), Vector3.Back));
        runtime.Rebuild();
        runtime.TryGetObject(0, out Vector3 before, out _, out _);
        Resident body = BodySculptApplicator.Find(car);
        Assert.True(BodySculptApplicator.Warm(body));
        // The zeros make the array at least RigAsset.Capacity long, however many controls the rig
        // has.
        body.State.Replace([.. body.Rig.controls.Select(control => new Vector4(0, 0, control.positiveRadius.Z, 0)), .. new Vector4[RigAsset.Capacity]]);
        // There is no Rebuild after this, so AttachBody itself must bring the part to its new
        // place.
        runtime.AttachBody(body);
        runtime.TryGetObject(0, out Vector3 after, out _, out _);
        Assert.True(after.Z - before.Z > .01f, $"{before} {after}");
    }

    [Fact]
    public void ATwinStandsAcrossTheCar()
    {
        runtime.State.TryAdd(OnFlank(FogLamp) with { Yaw = 20 });
        runtime.Rebuild();
        // The mirroring works from the built part, so Rebuild has to come first. The twin is only
        // returned; the test adds it.
        Assert.True(FabricationEditing.TryMirrorAnchor(runtime, Skin, 0, out FabricationObject twin));
        Assert.Equal((-20, true), (twin.Yaw, twin.Mirrored));
        runtime.State.TryAdd(twin);
        runtime.Rebuild();
        runtime.TryGetObject(0, out Vector3 right, out _, out _);
        runtime.TryGetObject(1, out Vector3 left, out _, out _);
        Assert.Equal(0, Vector3.Distance(right, left.WithX(-left.X)), .03f);

        // Dropped from above onto the centre line, where a twin would stand in the same place, so
        // none is offered.
        runtime.State.TryAdd(Placed(Box, new(0, 4, -.1f), Vector3.Down));
        runtime.Rebuild();
        Assert.False(FabricationEditing.TryMirrorAnchor(runtime, Skin, 2, out _));
    }

    [Fact]
    public void ACarCarriesNoMoreThanItsBudget()
    {
        for (int i = 0; i < 31; i++) runtime.State.TryAdd(OnFlank(Tube));
        runtime.State.TryAdd(OnFlank(Box));
        runtime.State.TryAdd(OnFlank(Box));
        runtime.State.TryAdd(OnFlank(Tube));
        runtime.State.TryAdd(OnFlank(Box));
        runtime.Rebuild();
        Assert.True(runtime.OverBudget);
        // Parts are built in order, and one that does not fit is passed over without stopping the
        // rest: the tube at index 33 is left out, but the box after it still fits.
        Assert.Equal([true, true, false, true], Enumerable.Range(31, 4).Select(i => runtime.TryGetObject(i, out _, out _, out _)));
        Assert.False(FabricationEditing.HasRoom(runtime.State, FabricationCatalog.Instance, null, out bool full));
        // The room that is missing is for triangles; the number of parts has not reached its limit
        // yet.
        Assert.False(full);
        // TryAdd goes on accepting parts that are over the triangle budget and refuses only at
        // MaxObjects.
        while (runtime.State.TryAdd(OnFlank(Box))) { }
        Assert.Equal(FabricationState.MaxObjects, runtime.State.Count);
        runtime.Rebuild();
        Assert.True(runtime.CompiledTriangles <= FabricationState.MaxTriangles);
    }

    [Fact]
    public void DamagedTextsLeaveACarWithoutParts()
    {
        for (int i = 0; i < 3; i++) runtime.State.TryAdd(OnFlank(Box));
        byte[] good = Convert.FromBase64String(runtime.State.Encode());

        bool Reads(Action<byte[]> damage, int length)
        {
            byte[] bytes = good[..length];
            damage(bytes);
            int end = Math.Max(length - 4, 0);
            // The checksum is written again after the damage, so the refusals must come from other
            // checks. Four bytes or fewer leave nothing to sign.
            if (length > 4) Codec.U32(bytes, ref end, Codec.Crc32(bytes, 0, length - 4));
            return new FabricationState().TryDecode(Convert.ToBase64String(bytes));
        }
        Assert.True(Reads(bytes => { }, good.Length));
        // Byte 5 is the number of parts, and 65 is one more than the largest number accepted
        // below.
        Assert.False(Reads(bytes => bytes[5] = 65, good.Length));
        Assert.False(Reads(bytes => bytes[4] = 2, good.Length));
        for (int cut = 1; cut < good.Length; cut++) Assert.False(Reads(bytes => { }, cut));
        // This time the checksum is left as it was, so it no longer matches the bytes.
        good[20] ^= 8;
        foreach (string hostile in (string[])["####", new string('A', 10_000_000), Convert.ToBase64String(good)])
        {
            runtime.Apply(hostile, null);
            Assert.Equal((0, 0), (runtime.State.Count, runtime.CompiledTriangles));
        }

        // Every number as large as it can be: no such part, no such place, or a sound one.
        byte[] wild = new byte[16 + 42 * 64];
        // The layout is 12 bytes of header, 64 records of 42 bytes and a checksum of 4, or 2704 in
        // all. The header is made valid so that the reader gets as far as the wild records.
        Array.Fill(wild, (byte)255);
        BitConverter.GetBytes(FabricationState.Magic).CopyTo(wild, 0);
        wild[4] = 1;
        wild[5] = 64;
        wild[6] = 42;
        wild[7] = 0;
        BitConverter.GetBytes(runtime.Signature).CopyTo(wild, 8);
        // Part ids run from 1 to 9 and start over, so that many different parts are tried.
        for (int i = 0; i < 64; i++) (wild[12 + 42 * i], wild[13 + 42 * i], wild[14 + 42 * i]) = ((byte)(i % 9 + 1), 0, 0);
        // Every second record gets zeros in its bytes 4 to 7, while the others keep the largest
        // values there.
        for (int i = 0; i < 64; i += 2) Array.Clear(wild, 12 + 42 * i + 4, 4);
        int last = wild.Length - 4;
        Codec.U32(wild, ref last, Codec.Crc32(wild, 0, wild.Length - 4));
        runtime.Apply(Convert.ToBase64String(wild), null);
        // Bad numbers do not remove a part from the state, but no mesh built from them may have
        // infinite or NaN bounds.
        Assert.Equal(64, runtime.State.Count);
        Assert.All(car.FindAllInChildren<MeshRenderer>().Where(art => art.Node.Name == "Fabrication"),
            art => Assert.True(art.Mesh.Bounds.Center.IsFinite() && art.Mesh.Bounds.Extents.IsFinite()));
    }

    /// <summary>If this fails after a change of a rival's car, "./tool bodywork" fits the body work to it again.</summary>
    [Fact]
    public void TheRivalsBodyWorkFitsTheirCars()
    {
        int dressed = 0;
        foreach (var driver in Assets.LoadAll<BotDriverDefinition>("BotDrivers").Where(driver => driver.BodyState.Length > 0))
        {
            var theirs = driver.PreferredCar.Model.Instantiate<CarController_V2>();
            BotCarDress.ApplyAuthoredLook(theirs, driver, driver.PreferredCar);
            Assert.False(BodySculptApplicator.Find(theirs.Node).State.IsStock, driver.Id);
            // A rival's parts must be there and must all fit, as those over the budget would be
            // left out without an error.
            Assert.True(CarFabricationRuntime.Find(theirs.Node) is { CompiledTriangles: > 0, OverBudget: false }, driver.Id);
            dressed++;

            // A replay shows copies.
            Node copy = theirs.Node.Clone();
            BodySculptApplicator.ApplyToCopy(copy, theirs.Node);
            // The copy gets one frame to take on its look before the two are compared.
            GameLoop.Advance();
            // Places are relative to each car and rounded to a millimetre, and the lists are
            // sorted, so neither where the copy stands nor the order of its nodes matters.
            Assert.Equal(OnBody(theirs.Node), OnBody(copy));
        }
        // Keeps the test from passing when no rival, or hardly any, has body work.
        Assert.True(dressed > 3);
    }

    /// <summary>What lies on a car's body, where it is and whether it bends with it.</summary>
    static string[] OnBody(Node car) => [.. BodySculptApplicator.Find(car).Node.FindAllInChildren<MeshRenderer>(Search.ActiveOnly)
        .Select(art => $"{art.Node.Name} {car.PointToLocal(art.Node.Position):F3} {art.Mesh?.Layout.Has(VertexChannel.Uv4)} "
            + $"{art.SlotBlock(0).GetColor("_BaseColor")}").Order()];
}
