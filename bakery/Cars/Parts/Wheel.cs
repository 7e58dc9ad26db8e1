/*
 * Builds the parts of one wheel from the rim and wheels statements of a car's text. Tyre, Brake
 * and Distant are in the car's own measure, but Rim is made with a radius of 1 and needs RimScale
 * to fit the tyre. Rim draws its spokes through Spoke and its hub through Centre, and both take
 * their x from SpokeHeight so that they meet. The version decides how many sections and sides are
 * spent, and Distant replaces the separate parts with one simple mesh.
 */
using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

/// <summary>A car's own wheel about the x axis, its face towards +x. The rim has a radius of 1, as the rims of the shop have.</summary>
public sealed class Wheel(CarText text, float radius, CarVersion version)
{
    /// <summary>From the middle of a rim to its face, in rim radii.</summary>
    public const float RimHalfWidth = .45f;

    static readonly Finish Rubber = Finish.Trim(0x1D1F25, 0), Tread = Finish.Trim(0x131418, 0), Steel = Finish.Trim(0x3A3E48, .1f);
    static readonly Finish Face = new(Layer.Rim, Vector3.One, 1);

    readonly CarStatement style = text.Required("rim");

    public float RimRadius { get; } = radius * (float)text.Required("wheels").Number("rim", .72);
    public float Width { get; } = (float)text.Required("wheels").Number("width", .21);
    public Color Colour => style.Colour(style.Word("colour", "D5D9E0"));
    /// <summary>
    /// Without a lip colour the lip takes the rim's colour, and without that the same default.
    /// </summary>
    public Color LipColour => style.Colour(style.Word("lip", style.Word("colour", "D5D9E0")));
    /// <summary>
    /// Brings the rim's face just inside the tyre's side. With a width of .21 the x scale is .219,
    /// which puts the face at .099 where the tyre reaches .105.
    /// </summary>
    public Vector3 RimScale => new(Width * .94f / (2 * RimHalfWidth), RimRadius, RimRadius);

    float Dish => (float)style.Number("dish", .04);
    float Hub => (float)style.Number("hub", .26);
    float LipWidth => (float)style.Number("band", .1);

    public CarMesh Tyre()
    {
        float outer = Width / 2, wall = radius - RimRadius, bead = outer * .93f;
        var tyre = new CarMesh();
        // The side bulges .003 beyond the nominal width, a little under halfway down the wall.
        Vector2 shoulder = new(outer - .022f, radius), belly = new(outer + .003f, radius - wall * .45f);
        // The foot goes .004 under the rim's edge, so that no gap shows between them.
        Vector2 foot = new(bead, RimRadius - .004f);
        Vector2[] side = version.IsNear ? [shoulder, new(outer - .006f, radius - .012f), belly, foot] : [shoulder, belly, foot];
        tyre.Lathe(side, version.Roundness, Rubber);
        tyre.Lathe([new(-outer + .015f, radius), shoulder], version.Roundness, Tread);
        tyre.Lathe([new(-outer, 0), new(-outer, radius - .02f), new(-outer + .015f, radius)], version.Roundness, Finish.Dark);

        const float grooves = 5;
        var grooved = new CarMesh();
        // Tread vertices are found by their colour, so no other finish in the tyre may share it.
        // Their pattern runs with x: at a width of .21 the outer shoulder, at .083, gets 1.98.
        grooved.Add(tyre, vertex => vertex.Colour.Rgb == Tread.Colour
            ? vertex with { Uv = new Vector4(vertex.Position.X / Width * grooves, 0, (float)TrimPattern.Ribs, 0) }
            : vertex);
        return grooved;
    }

    public CarMesh Rim()
    {
        var rim = new CarMesh();
        // With the defaults the lip falls from x .45 at the edge to .39 at a radius of .9.
        float inner = 1 - LipWidth, face = RimHalfWidth, well = face - Dish - .02f;
        var lip = new CarMesh();
        Vector2[] lipProfile = version.IsNear
            ? [new(face - .04f, 1), new(face, .985f), new(face, .95f), new(well, inner)]
            : [new(face, 1), new(well, inner)];
        lip.Lathe(lipProfile, version.Roundness, Face);
        // A first coordinate of 1 marks the lip's vertices apart from the rest of the rim; Distant
        // does the same.
        rim.Add(lip, vertex => vertex with { Uv = Vector4.UnitX });

        // The barrel ends in an inner lip, by which tyres are fitted.
        int sides = version.IsNear ? version.Roundness : version.Roundness / 2;
        // The barrel starts .02 outside the lip's inner edge, which hides the seam.
        rim.Lathe([new(well, inner + .02f), new(-face, inner - .05f)], sides, Shade(.22f));
        rim.Lathe([new(-face, 1), new(-face + .02f, 0)], sides / 2, Shade(.04f));

        int spokes = (int)style.Number("spokes", 5);
        float pair = (float)style.Number("pair", 0), twist = (float)style.Number("twist", 0);
        for (int i = 0; i < spokes; i++)
        {
            float angle = MathF.Tau * i / spokes;
            Spoke(rim, angle + pair, twist, spokes);
            // A pair above 0 splits each spoke into two, set to either side of its angle and
            // twisted in mirror image. Five spokes then become ten.
            if (pair > 0) Spoke(rim, angle - pair, -twist, spokes);
        }
        Centre(rim);
        return rim;
    }

    public CarMesh Brake()
    {
        var brake = new CarMesh();
        const float x = -.01f;    // behind the spokes of the deepest rim
        brake.Lathe([new(x, RimRadius * .74f), new(x, 0)], version.Steps(16), Steel);
        Vector3[] Arc(float share) =>
            [.. Profile.Divide(-2.1, -.9, 3).Select(angle => CarMesh.AroundAxle(x + .012f, RimRadius * share, (float)angle))];
        // The caliper is a strip .012 in front of the disc, from .8 to .5 of the rim's radius, and
        // so reaches past the disc's edge at .74.
        brake.Sheet([Arc(.8f), Arc(.5f)], Finish.Trim(0, .15f) with { Colour = style.Colour(style.Word("caliper", "3B404B")).Rgb });
        return brake;
    }

    /// <summary>The whole wheel in a few flat triangles, for a car far away. Its tyre is rim too, all but black, and so takes no draw of its own.</summary>
    public CarMesh Distant()
    {
        var (wheel, lip) = (new CarMesh(), new CarMesh());
        float outer = Width / 2;
        wheel.Lathe([new(-outer, radius), new(outer, radius), new(outer, RimRadius)], version.Roundness, Shade(.08f));
        lip.Lathe([new(outer, RimRadius), new(outer, RimRadius * .8f)], version.Roundness, Shade(.8f));
        wheel.Add(lip, vertex => vertex with { Uv = Vector4.UnitX });

        // Light and dark sectors stand for the spokes, so that the wheel is seen to turn.
        Vector3[] face = CarMesh.Ring(outer, RimRadius * .8f, version.Roundness);
        for (int i = 0; i < face.Length; i++)
            wheel.Fan([new(outer, 0, 0), face[i], face[(i + 1) % face.Length]], Shade(i % 2 == 0 ? .8f : .2f));
        // The ring is reversed so that the back faces towards -x.
        wheel.Fan([.. CarMesh.Ring(-outer, radius, version.Roundness).Reverse()], Shade(.03f));
        return wheel;
    }

    static Finish Shade(float share) => Face with { Colour = new Vector3(share) };

    /// <summary>x of the spokes' faces, from the hub (0) to the lip (1).</summary>
    float SpokeHeight(float way) => RimHalfWidth - Dish - (float)style.Number("deep", .1) * (1 - way * way);

    void Spoke(CarMesh rim, float angle, float twist, int count)
    {
        float root = (float)style.Number("root", .26), tip = (float)style.Number("tip", .2), fillet = (float)style.Number("fillet", .06);
        // Sections crowd towards both ends, where the fillets curve. Rims with many or paired
        // spokes get fewer sections for each, to hold down the total.
        float[] ways = version.Level switch
        {
            CarDetailLevel.Show => [0, .06f, .14f, .25f, .45f, .65f, .82f, .92f, .97f, 1],
            CarDetailLevel.Race => count > 7 || style.Number("pair", 0) > 0 ? [0, .45f, 1] : [0, .22f, .82f, 1],
            _ => [0, 1],
        };
        Vector3[] Section(float way)
        {
            // The spoke starts inside the hub and ends .02 beyond the lip's inner edge, so that
            // both joints are covered.
            float reach = float.Lerp(Hub * .8f, 1.02f - LipWidth, way), turn = angle + twist * way, x = SpokeHeight(way);
            // Flaring is 1 at either end, falls to 0 by a quarter of the way and stays there until
            // about .82. With default sizes half the width is .19 at the root and .065 halfway.
            // Three sections or fewer are too coarse for it and stay straight.
            float flaring = ways.Length > 3 ? MathF.Pow(Math.Max(0, 1 - way * 4), 2) + MathF.Pow(Math.Max(0, way * 5.5f - 4.5f), 2) : 0;
            float half = float.Lerp(root, tip, way) / 2 + fillet * flaring;
            Vector3 At(float aside, float depth) =>
                CarMesh.AroundAxle(x - depth, reach, turn) + CarMesh.AroundAxle(0, aside, turn + MathF.PI / 2);
            // Near spokes have a face and two sloping sides, .13 deep and .03 wider apart at the
            // back than at the face; the back itself is left open. Others are flat strips.
            return version.IsNear ? [At(half + .015f, .13f), At(half - .015f, 0), At(.015f - half, 0), At(-half - .015f, .13f)]
                : [At(half, 0), At(-half, 0)];
        }
        rim.Sheet([.. ways.Select(Section)], Face);
    }

    void Centre(CarMesh rim)
    {
        // The hub stands .012 proud of the spokes' roots and covers their ends. The cap takes half
        // the hub's radius but no more than .14.
        float x = SpokeHeight(0) + .012f, cap = Math.Min(Hub * .5f, .14f);
        if (!version.IsNear)
        {
            rim.Fan(CarMesh.Ring(x, Hub, 8), Face);
            return;
        }
        rim.Lathe([new(x - .1f, Hub * 1.05f), new(x, Hub), new(x, 0)], version.Steps(Hub > .4f ? 18 : 10), Face);
        rim.Lathe([new(x, cap * 1.1f), new(x + .04f, cap), new(x + .045f, 0)], version.Steps(8), Shade(.25f));
        for (int i = 0; i < 5 && version.Level == CarDetailLevel.Show; i++)
        {
            // The half step sets the nuts at 36 degrees, 108 and so on, between the spokes of a
            // plain rim of five.
            var nut = CarMesh.AroundAxle(0, cap + .065f, MathF.Tau * (i + .5f) / 5);
            rim.Fan([.. CarMesh.Ring(x + .005f, .028f, 6).Select(point => point + nut)], Shade(.15f));
        }
    }
}
