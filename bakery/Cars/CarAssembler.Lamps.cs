/*
 * Turns the lamps of the text into lit lenses, glows and anchors. For each lamp AddLamp bakes an
 * island of the light chart, adds it to the shared profile, shows the lens and places a mirrored
 * pair of glow views for each shape. The anchors, the beam and the glow shells are then worked out
 * from those views and the profile, so the lamps have to come first. OnLens is the bridge between
 * chart and car: it turns a point of the chart into a place on the lens.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

public sealed partial class CarAssembler
{
    /// <summary>
    /// Filled one island per lamp. Glow views hold only an island's id and a shape's index, and are
    /// resolved through this.
    /// </summary>
    readonly CarLightProfile profile = new();

    void AddLamps()
    {
        var bulb = text.Optional("bulb");
        if (bulb.Count > 0 && !Enum.TryParse(bulb.Word(0), ignoreCase: true, out profile.headlightBulb))
            throw bulb.Error("a bulb is neutral, halogen or xenon");

        var lamps = new Node("Lamps", bodyNode);
        // A pop-up's lamp hangs under its pods, so it turns with them.
        foreach (var lamp in text.All("lamp", "popup")) AddLamp(lamp, lamp.Key == "popup" ? AddPods() : lamps);
        var headlights = AddAnchors("HeadLightAnchors", CarLightSignal.LowBeam);
        AddAnchors("RearLightAnchors", CarLightSignal.Brake);
        root.Add(CarLightController.For(profile));
        root.Add(new CarVisuals { headlightObjects = [headlights] });
        AddBeam(headlights);
        AddGlows();
    }

    Node AddPods()
    {
        // The node's origin is the hinge, so turning the node swings whatever hangs on it about
        // that axis.
        var pods = new Node("PopUps", bodyNode) { LocalPosition = Finest.PopUp.Hinge };
        pods.Add(new PopUpHeadlamps { openDegrees = Finest.PopUp.Degrees });
        Show(pods, MeshesOf(car => car.Pods, Layer.Paint, Layer.Trim), paint, trim);
        return pods;
    }

    void AddLamp(CarStatement lamp, Node parent)
    {
        var lenses = Finest.Lenses[lamp][Layer.Lens];
        // A pop-up counts as front wherever its lens lies; other lamps go by the side of the car's
        // origin on which their first corner falls.
        bool atFront = lamp.Key == "popup" || lenses[0].Position.Z > 0;
        var location = atFront ? CarLightLocation.Front : CarLightLocation.Rear;
        // Counted before this island joins the profile: the second front lamp gets rank 1 and the
        // id Front2.
        int rank = profile.islands.Count(other => other.location == location);
        var baker = BakerFor(lamp);
        var island = baker.Bake($"{location}{rank + 1}", location);
        // A triangle is kept if its centre lies right of the middle, so the lattice is placed on
        // one side's lens only.
        CarVertex[] rightLens =
            [.. lenses.Chunk(3).Where(triangle => triangle.Sum(corner => corner.Position.X) > 0).SelectMany(all => all)];
        island.lightWeave = baker.BakeLattice(point => OnLens(rightLens, point), rank);
        profile.islands.Add(island);

        var node = new Node(island.id, parent);
        var material = Assets.Load<Material>(Materials + (atFront ? CarVisuals.HeadlightMaterialName : "Rear_Lights_Material"));
        // A version without this lens yields null here, which MeshesOf passes on as a null mesh.
        var renderer = Show(node, MeshesOf(car => car.Lenses.GetValueOrDefault(lamp), Layer.Lens), material);
        node.Add<CarLightPart>().Configure(island.id, renderer, null);
        foreach (var (index, shape) in island.glowShapes.Index())
        {
            var lit = InsideLens(shape);
            var place = OnLens(lenses, lit.Center);
            var size = lit.Size * island.projectionSize;
            foreach (float side in (float[])[-1, 1])
            {
                // OnLens may have found the place on either side's lens, so the sign of X is
                // dropped before it is mirrored.
                var glow = new Node("Glow", node) { LocalPosition = place.WithX(Math.Abs(place.X) * side) };
                // The radius is half the side of a square of equal area: .2 by .05 gives .05.
                glow.Add<CarLightGlowView>().Configure(island.id, index, null, MathF.Sqrt(size.X * size.Y) / 2);
            }
        }
    }

    /// <summary>What of a shape lies on its lens: one that runs across the car is drawn past the middle, and each side lights its own half.</summary>
    static Rect InsideLens(CarLightGlowShape shape) => Rect.FromCenter(shape.center, shape.size).Intersection(new Rect(0, 0, 1, 1));

    LampBaker BakerFor(CarStatement lamp)
    {
        if (lamp.Key == "popup") return new LampBaker(lamp, Outline.Box(Vector2.Zero, Finest.PopUp.LensSize, 0), Finest.PopUp.LensSize);
        var frame = Finest.LampFrames[lamp];
        // Subtracting the frame's minimum makes the outline start at zero, as the baker is given
        // only the frame's size.
        return new LampBaker(lamp, Outline.Read(lamp, (x, y) => frame.Chart.FromText(x, y) - frame.Min)[0], frame.Size);
    }

    /// <summary>A left and a right node amid all glows of a signal.</summary>
    Node AddAnchors(string name, CarLightSignal signal)
    {
        // Only the right side is gathered, and the left mirrored from it; the limit of .1 leaves
        // out lights in the middle.
        Vector3[] places = [.. root.FindAllInChildren<CarLightGlowView>()
            .Where(view => profile.FindIsland(view.IslandId).glowShapes[view.ShapeIndex].signal == signal && view.Node.Position.X > .1f)
            .Select(view => view.Node.Position)];
        if (places.Length == 0) throw new CarTextException(1, $"a car needs a lamp that shows {signal}");

        var middle = places.Aggregate(Vector3.Add) / places.Length;
        var anchors = new Node(name, bodyNode);
        _ = new Node("Left", anchors) { LocalPosition = middle.WithX(-middle.X) };
        _ = new Node("Right", anchors) { LocalPosition = middle };
        return anchors;
    }

    /// <summary>The place of a point of the light chart, on the triangle that comes nearest to holding it.</summary>
    static Vector3 OnLens(IReadOnlyList<CarVertex> corners, Vector2 point) => corners.Chunk(3).Select(triangle =>
    {
        Vector2 a = triangle[0].Uv.AsVector2() - point, b = triangle[1].Uv.AsVector2() - point, c = triangle[2].Uv.AsVector2() - point;
        var weights = new Vector3(b.PerpDot(c), c.PerpDot(a), a.PerpDot(b));
        // Each weight becomes its corner's share of the point. A triangle without area in the
        // chart divides by zero here, and the check for finite places drops it.
        weights /= Vector3.Sum(weights);
        var place = triangle[0].Position * weights.X + triangle[1].Position * weights.Y + triangle[2].Position * weights.Z;
        // Negative when the point is inside: weights .5, .3, .2 give -.2, while 1.1, -.1, 0 give
        // .1. The smallest value wins.
        return (Place: place, Outside: (-weights).Largest);
    }).Where(found => found.Place.IsFinite()).MinBy(found => found.Outside).Place;
}
