/*
 * Parks two cars of the same model, leaves one stock and works on the other. Run times the steps
 * of a pull at the worked body, then has Load cover it with parts and times their rebuilding. Last
 * it draws the two cars by turns, and the median difference is what the reshaping and the parts
 * add to a frame. The pull has to end before the parts are loaded, as they are placed on the body
 * it leaves behind.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Look;

namespace Vantor.Tools;

/// <summary>What pulling at a body and changing its parts takes, and what a reshaped car with all the parts it can carry adds to a frame.</summary>
public sealed class BodyworkBench : IBench
{
    const int Frames = 300, Changes = 60;
    /// <summary>
    /// A height far below the ground. The hidden car stays in the scene and is only moved away.
    /// </summary>
    const float OutOfSight = -500;

    /// <summary>Fog lamps, tubes and lenses, by turns.</summary>
    static readonly ushort[] Parts = [101, 4, 8];

    public string Name => "bodywork";

    public void Run(Arguments arguments)
    {
        Screen.Size = new Int2(540, 1080);
        CarSubject.LightAs(TrackTimeOfDay.Day);
        new Node("Camera").Add(new Camera { fieldOfView = 70 }).Node.SetPose(new(0, 2.4f, -6.5f), Turn.AboutRight(10));
        Node stock = CarSubject.Park(Assets.Load<Template>("CarModels/Citizen"), CarDetailLevel.Race);
        Node worked = CarSubject.Park(Assets.Load<Template>("CarModels/Citizen"), CarDetailLevel.Race);

        Resident body = BodySculptApplicator.Find(worked);
        BodySculptApplicator.Warm(body);
        var session = new EditSession(BodySculptEditingLibrary.Load(body.Rig), body.State, undoCapacity: 1);
        session.Begin(0, 8, Vector3.Right, float.MaxValue);
        int step = 0;
        // The flush belongs to the timed step, so its cost is counted with that of the
        // translation.
        Timings pull = Bench.Measure(Changes, () =>
        {
            // The offset grows from 0 to 0.059 and returns to 0 at every sixtieth step. Sixty
            // steps are timed, so each offset counts once wherever the warm-up stopped.
            session.Translate(Vector3.Right * (step++ % 60 * .001f));
            body.Binding.Flush();
        });
        session.End();
        Bench.Report("bodywork: a step of a pull", pull.Median, "ms");
        Bench.Report("bodywork: a step of a pull allocates", pull.BytesEach, "bytes");

        CarFabricationRuntime runtime = Load(worked, body);
        Bench.Report($"bodywork: rebuilding {runtime.State.Count} parts", Bench.Measure(Changes, runtime.Rebuild).Median, "ms");

        // The cars are swapped before the clock starts, so only the drawing is timed.
        double Frame(Node shown, Node hidden)
        {
            (shown.LocalPosition, hidden.LocalPosition) = (Vector3.Zero, Vector3.Up * OutOfSight);
            return Bench.Milliseconds(static () => Pictures.DrawFrame());
        }
        // Each sample is the difference of two frames drawn one right after the other, so a slow
        // spell of the machine tends to hit both. Single samples can be negative, and the median
        // evens that out.
        var added = Enumerable.Range(0, Frames).Select(_ => Frame(worked, stock) - Frame(stock, worked)).Order().ToList();
        Bench.Report("bodywork: added to a frame", added[Frames / 2], "ms");
    }

    /// <summary>Covers the car from all sides until its budget is spent.</summary>
    static CarFabricationRuntime Load(Node car, Resident body)
    {
        CarFabricationRuntime runtime = CarFabricationRuntime.Ensure(car);
        CarDecalRenderer skin = CarDecalRenderer.Ensure(car);
        runtime.Apply("", body);
        // Asking with no part tells whether there is room at all. A turn whose own part does not
        // fit, or whose cast misses the car, adds nothing and the next turn goes on from another
        // side.
        for (int turn = 0; FabricationEditing.HasRoom(runtime.State, FabricationCatalog.Instance, null, out _); turn++)
        {
            var part = FabricationCatalog.Instance.Get(Parts[turn % Parts.Length]);
            // Each turn goes 47 degrees further round the car, at one of five heights from 0.8 to
            // 2, and aims at one of seven points from -1.2 to 1.2 along it. The cycles differ in
            // length, so the casts spread out.
            Vector3 from = Turn.AboutUp(turn * 47) * new Vector3(0, .8f + turn % 5 * .3f, 4), towards = new(0, .6f, turn % 7 * .4f - 1.2f);
            if (FabricationEditing.HasRoom(runtime.State, FabricationCatalog.Instance, part, out _)
                && skin.SphereCastAny(new Ray(from, towards - from), FabricationEditing.PickRadius, runtime.AnchorSurfaces, out int surface, out var hit))
                runtime.State.TryAdd(FabricationEditing.NewObject(part, surface, hit));
        }
        // Done once after the loop, when the state holds all the parts.
        runtime.Rebuild();
        return runtime;
    }
}
