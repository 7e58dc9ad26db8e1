/*
 * Builds a car's geometry once for each version, then hangs its parts on one tree of nodes that
 * becomes the template. Build runs the steps in an order that matters, since later ones look up
 * nodes and components of earlier ones. Places and measures come from the finest version, while
 * MeshesOf collects a part from all versions and Show hands the result to the shared CarDetail.
 * ToMesh turns gathered triangles into an indexed mesh.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Badges;
using Vantor.Car.Decals;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Bakery.Cars;

/// <summary>Builds every version of a car from its text and puts them together as the template that the game spawns.</summary>
public sealed partial class CarAssembler
{
    const string Materials = "Materials/Vehicle/";
    const int WindRays = 500, WindPoints = 48;

    readonly CarText text;
    /// <summary>
    /// In the order of CarVersion.All. Mesh arrays follow the same order, and Finest relies on the
    /// first being the most detailed.
    /// </summary>
    readonly CarGeometry[] versions;
    readonly Node root, bodyNode;
    readonly CarDetail detail;
    /// <summary>
    /// The paint is this car's own copy, coloured from its text; the trim is the loaded asset
    /// itself.
    /// </summary>
    readonly Material paint, trim = Assets.Load<Material>(Materials + "Trim");

    CarAssembler(string id, CarText text)
    {
        this.text = text;
        versions = [.. CarVersion.All.Select(version => new CarGeometry(text, version))];
        root = Node.Dormant(id);
        detail = root.Add<CarDetail>();
        bodyNode = new Node("Body", new Node("Car", root));
        bodyNode.Add<BodyController>();
        // Reads the text, so it can't move above the assignment of that field.
        paint = StockPaint();
    }

    CarGeometry Finest => versions[0];
    BodyShape Body => Finest.Body;

    /// <summary>Where the rigs lie by which bodies are reshaped.</summary>
    public const string RigFolder = "BodySculpt/Rigs/";

    /// <summary>A truck, whose body is open between cab and bed, has no rig.</summary>
    /// <exception cref="CarTextException">The text describes no car.</exception>
    public static (Template Car, RigAsset Rig, EditAsset Edit) Build(string id, string source, Typeface titleFace, string engineCode)
    {
        var text = new CarText(source) { TitleFace = titleFace, EngineCode = engineCode };
        var assembler = new CarAssembler(id, text);
        assembler.AddBody();
        assembler.AddLamps();
        assembler.AddWheels();
        assembler.AddMountingPoints();
        assembler.AddFitment();
        CarRig.Install(assembler.root, assembler.BodyBox());
        assembler.AddSound();
        // An "open" statement is what marks a truck; rig and edit are then left at their defaults.
        bool isTruck = text.All("open").Any();
        var (rig, edit) = isTruck ? default
            : new SculptRig(text, assembler.Body, assembler.Finest.Cabin).Install(assembler.bodyNode, RigFolder + id);
        // The bake is handed the whole tree, so it comes after the steps that hang parts on it.
        assembler.root.Add(WindLineBakeData.Bake(assembler.root, WindRays, WindPoints));
        // Comes after the last step that reads the text, or words still to be read would be
        // rejected.
        text.RejectUnreadWords();
        return (new Template(assembler.root), rig, edit);
    }

    void AddBody()
    {
        // Materials and layers must stay in the same order, as each layer becomes the sub-mesh of
        // its index. Glass is index 3, the number by which the "Windows" decal surface finds it.
        var shell = Show(new Node("Shell", bodyNode), MeshesOf(car => car.Shell, Layer.Paint, Layer.Trim, Layer.Gaps, Layer.Glass),
            paint, trim, Assets.Load<Material>(Materials + "Gaps"), Assets.Load<Material>(Materials + "Glass"));
        // Apart from the shell, whose triangles carry the player's own parts and stickers.
        if (Finest.Underside.TriangleCount > 0) Show(new Node("Underside", bodyNode), MeshesOf(car => car.Underside, Layer.Trim), trim);

        var edges = WindowEdgeShadeSettings.Load() ?? new();
        // Painted from the finest shell alone, and shared by the coarser versions through the one
        // renderer.
        shell.Node.Add(new WindowEdgeShadeMap { edgeDistanceMap = Glazing.PaintDistances(Finest.Shell, Finest.WindowFrame, edges) });
        bodyNode.Add(new CarDecalSurfaces
        {
            Surfaces =
            [
                new CarDecalSurface { Label = "Body", Holder = shell, BodyPart = 0 },
                new CarDecalSurface { Label = "Windows", Holder = shell, BodyPart = 0, Submesh = 3 },
            ],
        });
    }

    void AddWheels()
    {
        var wheel = Finest.Wheel;
        // Copied, so that this car's wheel colours don't change the shared asset.
        var metal = Assets.Load<Material>(Materials + "GenericRim").Copy();
        metal.Properties.Set("_BaseColor", wheel.Colour);
        metal.Properties.Set("_AccentColor", wheel.LipColour);
        metal.Properties.Set("_AccentFollowsBase", wheel.LipColour == wheel.Colour ? 1 : 0);

        // Built once before the loop, so the four wheels share their meshes.
        var rims = MeshesOf(car => car.Rim, Layer.Rim);
        var tyres = MeshesOf(car => car.Tyre, Layer.Trim);
        var brakes = MeshesOf(car => car.Brake, Layer.Trim);
        var distant = MeshesOf(car => car.DistantWheel, Layer.Rim);
        var wheels = new Node("Wheels", bodyNode.Parent);
        (string Name, int Axle, float Side)[] places =
            [("FrontLeft", 0, -1), ("FrontRight", 0, 1), ("RearLeft", 1, -1), ("RearRight", 1, 1)];
        foreach (var (name, axle, side) in places)
        {
            // WheelCentre gives the right wheel; a side of -1 mirrors it to the left.
            var anchor = new Node(name, wheels) { LocalPosition = Finest.WheelCentre(Body.Arches[axle]) * new Vector3(side, 1, 1) };
            var outwards = side < 0 ? Turn.AboutUp(180) : Quaternion.Identity;
            Show(new Node("Rim", anchor) { LocalRotation = outwards, LocalScale = wheel.RimScale }, rims, metal);
            Show(new Node("Tire", anchor) { LocalRotation = outwards }, tyres, trim);
            // Turned about the forward axis and not the upward one: the brake faces outwards yet
            // keeps its front and rear ends, at the price of standing upside down.
            Show(new Node("Brake", anchor) { LocalRotation = side < 0 ? Turn.AboutForward(180) : Quaternion.Identity }, brakes, trim);
            // Only far versions have triangles here, and those have none for rim, tyre and brake,
            // so one set or the other shows.
            Show(new Node(WheelController.DistantArtName, anchor) { LocalRotation = outwards }, distant, metal);
        }
    }

    void AddMountingPoints()
    {
        double deckEnd = Body.Wall(Body.Length, Body.Shoulder + 1).Z;
        // With D at -1.2 and the deck's end at -2.2 the deck is 1 long, so the mount goes on it at
        // -2.08. With D at -1.6 it is only .6, and the mount goes on the roof at -1.5.
        bool hasBoot = text['D'] - deckEnd > .85;    // a fastback's counts; a hatch wears its wing on the roof
        var spoiler = hasBoot ? Body.Deck(0, deckEnd + .12) : Finest.Cabin.Top(new Point(0, 0, text['D'] + .1));
        var spoilerPoint = new Node("SpoilerPoint", bodyNode) { LocalPosition = spoiler };
        if (Finest.Spoiler.TriangleCount > 0)
        {
            // The wing's mesh is in the car's space, so its node undoes the offset of the mount.
            var wing = new Node(SpoilerVisualApplicator.StockName, spoilerPoint) { LocalPosition = -spoilerPoint.LocalPosition };
            Show(wing, MeshesOf(car => car.Spoiler, Layer.Paint, Layer.Trim), paint, trim);
        }

        // The pipes' mesh is moved by the opposite of this point and the anchor by the point
        // itself, so they end up where the text has them.
        Vector3 exhaust = Body.Wall(Body.Length, 0);
        var anchor = new Node("ExhaustAnchor", bodyNode) { LocalPosition = exhaust };
        Show(new Node("ExhaustVisual", anchor), MeshesOf(car => car.Exhaust.RelativeTo(exhaust), Layer.Trim), trim);

        foreach (var plate in Finest.Plates) AddPlate(plate);
        foreach (var (index, badge) in Finest.Badges.Index())
        {
            var mount = new Node(badge.Words + Badge.MountEnding, bodyNode) { LocalPosition = badge.Position };
            var node = new Node("Badge", mount) { LocalRotation = badge.Rotation };
            // The same index fits in each version because all of them read the badges from the
            // same text in the same order.
            Show(node, [.. versions.Select(car => car.Letters[index])]);
            node.Add(new BeveledTextBadge { text = badge.Words });
        }
    }

    /// <summary>The view brings the plate's material and lettering when the car is spawned.</summary>
    void AddPlate(Plate plate)
    {
        var mount = new Node(plate.End + Plate.MountEnding, bodyNode) { LocalPosition = plate.Position };
        var node = new Node($"{plate.End}Plate", mount) { LocalRotation = plate.Rotation };
        // A bare plate keeps its mount and node but gets no mesh, lettering or view.
        if (plate.IsBare) return;

        Mesh mesh = Plate.BuildMesh();
        var label = new Node("Serial", node) { LocalScale = new Vector3(LicensePlateView.LabelScale) };
        label.SetLocalPose(Vector3.Forward * Plate.LetteringLift, Turn.AboutUp(180));
        detail.AddCloseUp(label.Add<MeshRenderer>());
        // One mesh serves the first three versions; in the last only the rear plate is still
        // drawn.
        node.Add(new LicensePlateView
        {
            factoryText = plate.Serial,
            plate = Show(node, [mesh, mesh, mesh, plate.End == End.Rear ? mesh : null]),
            lettering = label.Get<MeshRenderer>(),
        });
    }

    /// <summary>What touches walls and other cars: the bodywork without mirrors, wings or splitters.</summary>
    Bounds BodyBox()
    {
        // The widest point of the flanks over the arches, so the box covers the body at both
        // axles.
        float halfWidth = Body.Arches.Max(arch => (float)Body.Flank(arch.Z, arch.Height).X);
        float floor = (float)Body.Wall(Body.Length / 2, 0).Y;
        // The roof's height is taken on the centre line, halfway between B and D.
        float roof = (float)Finest.Cabin.Top(new Point(0, 0, (text['B'] + text['D']) / 2)).Y;
        return Bounds.FromMinMax(new(-halfWidth, floor, (float)text['T']), new(halfWidth, roof, (float)text['N']));
    }

    Material StockPaint()
    {
        var stock = Assets.Load<Material>(Materials + "BodyColor").Copy();
        var colour = text.Required("paint");
        stock.Properties.Set("_BaseColor", colour.Colour(colour.Word(0)));

        // Both arrays are indexed by slot and have to stay in step: a tone with the word "roof"
        // fills slot 2 and sets _StockRoof.
        string[] names = ["", "bonnet", "roof", "boot", "sill", "", "front", "rear"];
        string[] properties = ["", "_StockHood", "_StockRoof", "_StockTrunk", "_StockSill", "", "_StockFrontBumper", "_StockRearBumper"];
        var slots = new Vector4[names.Length];
        foreach (var tone in text.All("tone"))
        {
            // One tone may name several panels, and where two tones name the same panel the later
            // wins.
            for (int slot = 0; slot < names.Length; slot++)
            {
                if (!tone.Has(names[slot])) continue;
                slots[slot] = tone.Colour(tone.Word(0));
                stock.Properties.Set(properties[slot], slots[slot]);
                stock.Properties.Set("_PaintElements", 1);
            }
        }
        // Set once after the loop, with all slots together; those that no tone named stay zero.
        stock.Properties.Set("_ElementColor", slots);
        return stock;
    }

    /// <summary>
    /// The renderer is added without a mesh. CarDetail receives one for each version, in the order
    /// of versions, with null where there is nothing to draw.
    /// </summary>
    MeshRenderer Show(Node node, Mesh[] meshes, params Material[] materials)
    {
        var renderer = node.Add(new MeshRenderer { Materials = materials });
        detail.Add(renderer, meshes);
        return renderer;
    }

    /// <summary>One mesh for each version, with a sub-mesh for each layer; null where a version lacks the part.</summary>
    Mesh[] MeshesOf(Func<CarGeometry, CarMesh> part, params Layer[] layers) =>
        [.. versions.Select(part).Select(mesh => mesh?.TriangleCount > 0 ? ToMesh(mesh, layers) : null)];

    static Mesh ToMesh(CarMesh source, Layer[] layers)
    {
        var builder = new MeshBuilder();
        for (int subMesh = 0; subMesh < layers.Length; subMesh++)
        {
            // Asked for even when the layer has no triangles, so that later sub-meshes keep the
            // index of their material.
            var indices = builder.Indices(subMesh);
            // Starts afresh for each sub-mesh, so a corner used by two layers is stored twice.
            var known = new Dictionary<CarVertex, int>();
            // Whole triangles are sorted, never single corners, so each keeps its winding.
            foreach (var corner in source[layers[subMesh]].Chunk(3).OrderBy(Neighbourhood).SelectMany(triangle => triangle))
            {
                // Corners are equal only if position, normal, colour and uv all match, so creases
                // and seams keep separate vertices.
                if (!known.TryGetValue(corner, out int index))
                {
                    known[corner] = index = builder.AddVertex(corner.Position, corner.Normal, color: corner.Colour);
                    // Added together with the vertex, so that both lists keep the same index.
                    builder.Uvs().Add(corner.Uv);
                }
                indices.Add(index);
            }
        }
        return builder.ToMesh();
    }

    /// <summary>A place on a curve that fills space. Drawn in this order, triangles find their shared vertices already shaded.</summary>
    static int Neighbourhood(CarVertex[] triangle)
    {
        const int bits = 8;
        const float span = 5.12f;
        // The 5.12 span is cut into 256 cells of 2 cm along each axis, with the car's origin in
        // cell 128. A centre outside the span merely wraps into another cell, which spoils the
        // order but not the mesh.
        var cell = ((triangle[0].Position + triangle[1].Position + triangle[2].Position) / (3 * span) + new Vector3(.5f)) * (1 << bits);
        int order = 0;
        // Takes one bit from each axis in turn, highest first: bit 23 is the top bit of z, 22 that
        // of y, 21 that of x. Triangles that share leading bits share a block of space, and so
        // sort close together.
        for (int bit = 3 * bits - 1; bit >= 0; bit--) order = order << 1 | (int)cell[bit % 3] >> (bit / 3) & 1;
        return order;
    }
}
