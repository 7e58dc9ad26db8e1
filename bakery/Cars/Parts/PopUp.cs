/*
 * Shapes a pair of headlamp pods from four corners on the bonnet. OnLid maps shares of the lid,
 * across and back from 0 to 1, to points on the deck, and the meshes are built from it. Pods and
 * Lenses are given about Hinge so that they can turn together, while Gaps stays in the car's own
 * space. The constructor must set the corners and the angle before the hinge and lens points are
 * asked for.
 */
namespace Vantor.Bakery.Cars;

/// <summary>A pair of headlamp pods, built shut: each is a lid in the bonnet with a lens hidden under its front edge.</summary>
public sealed class PopUp
{
    readonly BodyShape body;
    readonly Vector2[] corners;    // x and z: front inner, front outer, back outer, back inner

    public PopUp(CarStatement statement, BodyShape body)
    {
        this.body = body;
        Statement = statement;
        corners = [.. statement.Points().Select(point => new Vector2((float)point[0], (float)point[1]))];
        if (corners.Length != 4) throw statement.Error("a pop-up needs four corners, beginning at the inner front one");
        Degrees = (float)statement.Number("turn", 38);
        // The hinge is the middle of the lid's back edge moved to x 0, so that one axis across the
        // car serves both pods. OnLid reads body and corners, which must be set by now.
        Hinge = Vector3.Lerp(OnLid(0, 1), OnLid(1, 1), .5f).WithX(0);
    }

    public CarStatement Statement { get; }
    public float Degrees { get; }
    public Vector3 Hinge { get; }
    public Vector2 LensSize => new(Vector3.Distance(OnLid(0, 0), OnLid(1, 0)), Vector3.Distance(OnLid(.5f, 0), Below(.5f)));

    /// <summary>Lids and cheeks, about the hinge.</summary>
    public CarMesh Pods()
    {
        var half = new CarMesh();
        float[] shares = [0, .5f, 1];
        // Three rows of three points let the lid follow the curve of the bonnet.
        half.Sheet([.. shares.Select(back => shares.Select(across => OnLid(across, back)).ToArray())], Finish.Paint, Panel.Bonnet);
        // The two cheeks list their points in opposite directions, since they face opposite ways.
        half.Fan([OnLid(1, 1), OnLid(1, .5f), OnLid(1, 0), Below(1)], Finish.Black);
        half.Fan([OnLid(0, 0), OnLid(0, .5f), OnLid(0, 1), Below(0)], Finish.Black);
        return half.BothSides().RelativeTo(Hinge);
    }

    /// <summary>The gap round each lid. It belongs to the bonnet, and stays there when the pod rises.</summary>
    public CarMesh Gaps()
    {
        const int steps = 3;
        var half = new CarMesh();
        // These are shares of the lid, not the x and z held by the field of the same name.
        Vector2[] corners = [Vector2.Zero, Vector2.UnitX, Vector2.One, Vector2.UnitY];
        // Twelve points go round the lid, three to a side. Point 4 lies a third of the way along
        // the outer side, at (1, .33).
        Vector2[] round = [.. Enumerable.Range(0, 4 * steps).Select(i =>
            Vector2.Lerp(corners[i / steps], corners[(i / steps + 1) % 4], (float)(i % steps) / steps))];
        foreach (var (from, to) in round.Zip([.. round[1..], round[0]]))
            half.Gap(OnLid(from.X, from.Y), OnLid(to.X, to.Y), NormalAt(from), NormalAt(to));
        return half.BothSides();
    }

    public CarMesh Lenses()
    {
        var half = new CarMesh();
        var normal = Vector3.Cross(OnLid(1, 0) - OnLid(0, 0), OnLid(0, 0) - Below(0)).Normalized();
        CarVertex At(float across, float up) => new(up > 0 ? OnLid(across, 0) : Below(across), normal, Color.White, new(across, up, 0, 0));
        // Two halves, so that the upper edge follows the lid's bend at the middle. One normal
        // serves both and keeps the lens flat in the light.
        foreach (float left in new[] { 0, .5f })
        {
            half.Triangle(Layer.Lens, At(left, 0), At(left + .5f, 0), At(left + .5f, 1));
            half.Triangle(Layer.Lens, At(left, 0), At(left + .5f, 1), At(left, 1));
        }
        return half.BothSides().RelativeTo(Hinge);
    }

    Vector3 OnLid(float across, float back)
    {
        var place = Vector2.Lerp(Vector2.Lerp(corners[0], corners[1], across), Vector2.Lerp(corners[3], corners[2], across), back);
        return body.Deck(place.X, place.Y) + new Point(0, .002, 0);
    }

    /// <summary>
    /// Takes the slope from points .1 to either side. At the rim some of these fall outside the
    /// lid, where OnLid simply carries on over the bonnet.
    /// </summary>
    Vector3 NormalAt(Vector2 place)
    {
        const float near = .1f;
        Vector3 across = OnLid(place.X + near, place.Y) - OnLid(place.X - near, place.Y);
        return Vector3.Cross(OnLid(place.X, place.Y - near) - OnLid(place.X, place.Y + near), across).Normalized();
    }

    /// <summary>
    /// The front edge swung about the hinge by the opening angle. When the pod rises by that angle,
    /// this lower edge of the lens comes to where the lid's front edge lay, only slightly further
    /// back.
    /// </summary>
    Vector3 Below(float across) => Hinge + Turn.AboutRight(Degrees) * (OnLid(across, 0) - Hinge) + Vector3.Back * .01f;
}
