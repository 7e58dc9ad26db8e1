/*
 * Checks the rear light glow over time and the flares that a camera sees at the lamps. The
 * constructor builds a car from a box, two lamp anchors and a shell for the glow. TryPlace poses
 * the camera relative to the first lamp and asks the flare manager for a placement, so the flare
 * tests differ mainly in where they look from.
 */
using Vantor.Car.Effects;

namespace Vantor.Tests.Car;

public class LampGlowTests : SceneTest
{
    readonly Node car;
    readonly Camera camera;
    readonly MeshRenderer shell;
    readonly RearLightGlowController glow;

    public LampGlowTests()
    {
        // Empty settings leave the defaults in force, and the expected numbers below rest on them.
        WriteContent("RearLightGlowSettings.json", "{}");
        WriteContent("VehicleFlares/VehicleLightFlareSettings.json", "{}");
        (car, camera) = (new Node("Car"), new Node("Camera").Add<Camera>());
        car.Add(new MeshRenderer { Mesh = Shapes.Box(new(2, 1, 4)), Material = Assets.Load<Material>("Materials/Basic/Plain") });
        var anchors = new Node("RearLightAnchors", car);
        foreach (float x in (float[])[0f, 0.5f]) _ = new Node("Lamp", anchors) { LocalPosition = new(x, 0, -1.5f) };
        shell = new Node("Shell", car).Add<MeshRenderer>();
        glow = car.Add(new RearLightGlowController { glowRenderers = [shell] });
    }

    bool TryPlace(Vector3 fromLamp, out VehicleLightFlareManager.FlarePlacement placement)
    {
        camera.Node.SetPose(new Vector3(0, 0, -1.5f) + fromLamp, Turn.Look(-fromLamp));
        var emitter = car.Get<VehicleLightFlareEmitter>();
        return VehicleLightFlareManager.TryPlaceFlare(emitter, 0, camera, VehicleLightFlareSettings.Load(), out placement);
    }

    [Fact]
    public void TheGlowSwellsUnderBrakingAndOutlastsAShortRelease()
    {
        glow.SetReplayBrakePressure(1.3f);
        GameLoop.AdvanceFor(0.06f);
        Assert.Equal(0.5f, glow.BrakeBlend, 1e-3f);
        Assert.Equal(1f, glow.RunningOpacity, 1e-3f);

        glow.SetReplayBrakeSignal(false);
        GameLoop.AdvanceFor(0.18f);
        // Still well above the running level of 1, 0.18 s after the release.
        Assert.Equal(2.5f, shell.Block.GetFloat("_RuntimeOpacity"), 1e-3f);
        GameLoop.AdvanceFor(0.16f);
        glow.SetFadeMultiplier(0.5f);
        // The glow is back at 1 by now, and the multiplier halves it without waiting for a frame.
        Assert.Equal(0.5f, shell.Block.GetFloat("_RuntimeOpacity"), 1e-3f);
    }

    /// <summary>
    /// Offsets are from the lamp: behind, far behind, out of reach, beside and in front. A strength
    /// of 0 must also make the placement fail.
    /// </summary>
    [Theory]
    [InlineData(0, -10, 0.62f)]
    [InlineData(0, -256, 0.62f * 0.51f)]
    [InlineData(0, -321, 0)]
    [InlineData(10, 0, 0)]
    [InlineData(0, 10, 0)]
    public void AFlareShowsFromBehindAndWithinItsReach(float x, float z, float strength)
    {
        Assert.Equal(strength > 0, TryPlace(new Vector3(x, 0, z), out var placement));
        Assert.Equal(strength, placement.Params.X, 1e-3f);
    }

    [Fact]
    public void AFlareStandsBeforeItsCarAndLooksNoLargerForIt()
    {
        TryPlace(Vector3.Back * 10, out var placement);
        // The box ends at -2 and the lamp sits inside it at -1.5, so the flare is brought out to
        // 0.06 behind the rear face.
        Assert.Equal(-2.06f, placement.Position.Z, 1e-3f);
        // The camera is 10 from the lamp but only 9.44 from the flare, so the size shrinks from
        // 1.55 to about 1.46 to look the same.
        Assert.Equal(1.55f / 10, placement.Size / Vector3.Distance(placement.Position, camera.Node.Position), 1e-4f);
    }

    [Fact]
    public void PhotoFlaresAreThoseOfTheLastPhoto()
    {
        TryPlace(Vector3.Back * 10, out _);
        VehicleLightFlareManager.BuildPhotoFlares(glow, camera);
        Assert.Equal(2, car.Find("__PhotoFlares").ChildCount);

        // One lamp fewer, and the second build must replace the first one's flares: 1, not 3.
        car.Find("RearLightAnchors").Child(1).Active = false;
        VehicleLightFlareManager.BuildPhotoFlares(glow, camera);
        Assert.Equal(1, car.Find("__PhotoFlares").ChildCount);
    }
}
