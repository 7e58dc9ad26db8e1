/*
 * Poses the sculpting controls of car bodies at their limits and photographs each pose for a
 * contact sheet. Draw picks either EndsOf for every sculptable car or LinesOf for one named car,
 * and both yield pictures lazily from a CarStage. The stage holds the car, its camera and its
 * bounds, and Picture overwrites the whole sculpting state before each capture, so no pose carries
 * over into the next. Each iterator clears its stage after its last picture, so SelectMany has
 * removed one car before it builds the next.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Look;

namespace Vantor.Tools;

/// <summary>
/// How far a body can be reshaped. "all" shows every car with all controls at their lower and at their upper ends, from both corners;
/// a car's name shows each of its lines pulled to both ends.
/// </summary>
public sealed class SculptSubject : IPictureSubject
{
    public string Name => "sculpt";
    public string Example => "all, Citizen";
    public Int2 Size => new(400, 225);

    public Texture Draw(string what, Arguments arguments)
    {
        // Each line gives two pictures, so four columns hold two lines to a row.
        if (what != "all") return Pictures.Sheet([.. LinesOf(what, arguments)], columns: 4);
        // Templates without a sculptable body are dropped here, since the stage would have nothing
        // to reshape.
        string[] cars = [.. Assets.PathsIn("CarModels").Where(path => BodySculptApplicator.Find(Assets.Load<Template>(path).Root) != null)
            .Select(Path.GetFileName)];
        // Two sides times three poses make six pictures, so each car fills one row.
        return Pictures.Sheet([.. cars.SelectMany(car => EndsOf(car, arguments))], columns: 6);
    }

    static IEnumerable<Texture> EndsOf(string id, Arguments arguments)
    {
        var stage = new CarStage(id, arguments);
        // The untouched shape comes first on each side, to compare the two ends with.
        float[] ends = [0, -1, 1];
        foreach (string side in (string[])["35", "-145"])
        {
            foreach (float end in ends) yield return stage.Picture(side, i => end);
        }
        stage.Clear();
    }

    static IEnumerable<Texture> LinesOf(string id, Arguments arguments)
    {
        var stage = new CarStage(id, arguments);
        var edit = BodySculptEditingLibrary.Load(stage.Body.Rig);
        // A feature whose name ends in "left" gets no pictures of its own.
        foreach (var feature in edit.features.Where(feature => !feature.name.EndsWith("left")))
        {
            // The feature's middle vertex decides the camera: behind Z -.3 it is seen from -145
            // degrees, otherwise from 35.
            bool isBehind = edit.vertices[feature.vertices[feature.vertices.Length / 2]].position.Z < -.3f;
            foreach (float end in (float[])[-1, 1])
                yield return stage.Picture(isBehind ? "-145" : "35", i => feature.controls.Contains(i) ? end : 0);
        }
        stage.Clear();
    }

    sealed class CarStage
    {
        readonly Arguments arguments;
        readonly Bounds bounds;
        readonly Camera camera;
        readonly Node car;

        public CarStage(string id, Arguments arguments)
        {
            this.arguments = arguments;
            car = CarSubject.Stand(id, arguments);
            // Measured before any control moves, so the poses of a car share one framing and their
            // differences show.
            bounds = car.FindDescendant("Shell").Get<Renderer>().WorldBounds;
            CarSubject.AddBackdrop(bounds);
            Body = BodySculptApplicator.Find(car);
            if (!BodySculptApplicator.Warm(Body)) throw new UsageException($"{id} cannot be reshaped.");
            camera = new Node("Camera").Add(new Camera { isMain = true });
        }

        public Resident Body { get; }

        /// <param name="end">For each control, -1 for its lower end, 1 for its upper, 0 for its place.</param>
        public Texture Picture(string side, Func<int, float> end)
        {
            // Replace takes a full set, so entries beyond the rig's controls stay zero. Of what
            // end returns, the sign alone counts: .5 gives the same as 1.
            var values = new Vector4[RigAsset.Capacity];
            foreach (var (i, control) in Body.Rig.controls.Index())
            {
                // Outwards is up on either side of the car.
                Vector3 less = control.negativeRadius, more = control.positiveRadius;
                // Swaps and negates the X range for controls on the negative side. With less.X .1
                // and more.X .3, end 1 now moves X by -.1 and end -1 by +.3, so 1 points outwards
                // here too.
                if (control.position.X < -.02f) (less.X, more.X) = (-more.X, -less.X);
                values[i] = new Vector4(end(i) < 0 ? -less : end(i) > 0 ? more : Vector3.Zero, 0);
            }
            // The new values must be flushed to the body before the capture, or the picture could
            // show the pose before.
            Body.State.Replace(values);
            Body.Binding.Flush();
            CarSubject.Aim(camera, side, bounds, arguments);
            return Pictures.Capture();
        }

        public void Clear()
        {
            foreach (Node node in (Node[])[car, camera.Node]) node.DestroyNow();
            GameLoop.Advance();
        }
    }
}
