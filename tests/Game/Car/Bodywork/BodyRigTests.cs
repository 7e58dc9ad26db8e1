/*
 * Looks for paint that turns inside out when a body's controls are pulled to their limits, in both
 * the Show and the Race mesh. For each car the rig is validated first; then LargestTurned moves
 * the skin by random extreme pulls, and Turned measures each triangle that flipped.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

/// <summary>What the car generator makes for reshaping, on every car.</summary>
public class BodyRigTests : SceneTest
{
    const int Attempts = 30;

    public static TheoryData<string> Cars => CarGeneratorTests.Cars;

    [Theory]
    [MemberData(nameof(Cars))]
    public void NoPullWithinTheLimitsTurnsTheSkinOver(string id)
    {
        Node car = Assets.Load<Template>("CarModels/" + id).Instantiate();
        var body = BodySculptApplicator.Find(car);
        // Cars whose id ends in "Truck" must have no sculptable body, and all others must have
        // one.
        Assert.Equal(id.EndsWith("Truck"), body == null);
        if (body == null) return;
        Assert.True(body.Rig.IsValid(out string fault), fault);
        var skin = car.Get<CarDetail>().VersionsOf(body.PartRenderers[0]);
        Assert.InRange(LargestTurned(body.Rig, skin, CarDetailLevel.Show), 0, .0003f);
        Assert.InRange(LargestTurned(body.Rig, skin, CarDetailLevel.Race), 0, .003f);    // slivers between long edges
    }

    /// <summary>The most square metres of paint that any triangle shows from behind, with each control at one end or the other.</summary>
    static float LargestTurned(RigAsset rig, Mesh[] versions, CarDetailLevel level)
    {
        Mesh skin = versions[(int)level];
        var (places, paint) = (skin.ReadPositions(), skin.ReadIndices(0));
        // Bindings are looked up by vertex index, so they must come from the same detail level as
        // the mesh.
        PackedPartBindings bindings = rig.BindingsOf((int)level).Of(0);
        var pulls = new Vector3[RigAsset.Capacity];
        // The fixed seed repeats the same 30 sets of pulls on every run, so a failure can be
        // reproduced.
        var chance = new Random(1);
        float largest = 0;
        for (int attempt = 0; attempt < Attempts; attempt++)
        {
            foreach (var (i, control) in rig.controls.Index())
            {
                for (int axis = 0; axis < 3; axis++)
                    pulls[i][axis] = chance.Next(2) == 0 ? -control.negativeRadius[axis] : control.positiveRadius[axis];
            }
            Vector3[] moved = [.. places.Select((place, i) => place + bindings.Offset(i, rig.influences, pulls))];
            largest = Math.Max(largest, paint.Chunk(3).Max(corners => Turned(places, moved, corners)));
        }
        return largest;
    }

    static float Turned(Vector3[] before, Vector3[] after, int[] corners)
    {
        // Half the cross product has the triangle's area as its length: legs of 2 and 3 cm give
        // .0003, just the limit for Show.
        Vector3 Area(Vector3[] at) => Vector3.Cross(at[corners[1]] - at[corners[0]], at[corners[2]] - at[corners[0]]) / 2;
        return Vector3.Dot(Area(before), Area(after)) < 0 ? Area(after).Length() : 0;
    }
}
