/*
 * Turns the pull lines of a finished car into controls and features, and binds the skin and the
 * nodes fixed to it to them. The constructor lays out controls, twins and the SculptField. Install
 * then shortens the reaches in LimitReach before all else that reads them, because the rig, its
 * signatures and the tree of EditSurface are built from the shortened values. The lists controls
 * and around run in step by index, and features keep the order of the lines, which EditSurface
 * counts on.
 */
using System.Runtime.InteropServices;
using Vantor.BodySculpt;
using Vantor.Car.Look;
using Control = Vantor.BodySculpt.Control;

namespace Vantor.Bakery.Cars;

/// <summary>Finds out by itself how a finished car can be reshaped: where it can be pulled, how far, and what goes along.</summary>
public sealed class SculptRig
{
    /// <summary>
    /// How fast a pull may change from one place to the next, as a share of the way between them. From 1 on, a surface could fold.
    /// </summary>
    const float Steepest = .9f;

    const float RadiusStep = .005f, LeastRadius = .005f;
    /// <summary>
    /// EditSurface takes the length of the array made with this as its number of points per line,
    /// so 17 gives 16 stretches.
    /// </summary>
    const int PathVertices = 17;

    readonly PullLine[] lines;
    readonly List<Control> controls = [];
    readonly List<Vector3> around = [];
    readonly List<Feature> features = [];
    readonly SculptField field;

    public SculptRig(CarText text, BodyShape body, CabinShape cabin)
    {
        lines = [.. PullLine.Of(text, body, cabin)];
        foreach (var line in lines)
        {
            int first = controls.Count;
            AddControls(line, side: 1);
            // A line without a twin is mirrored within itself: of 5 controls, 0 pairs with 4 and 1
            // with 3, while the middle one stays alone.
            if (line.HasTwin) AddControls(line, side: -1);
            else for (int i = 0; i < line.Controls; i++) SetTwin(first + i, first + line.Controls - 1 - i);
        }
        // The field reads positions and around but no reaches, so it still holds after LimitReach
        // has shortened them.
        field = new SculptField([.. controls], [.. around]);
    }

    /// <summary>Adds the component that lets the car be reshaped.</summary>
    /// <param name="rigPath">Where the rig will be stored.</param>
    public (RigAsset Rig, EditAsset Edit) Install(Node bodyNode, string rigPath)
    {
        var detail = bodyNode.FindInParents<CarDetail>();
        MeshRenderer[] parts = [.. bodyNode.FindAllInChildren<MeshRenderer>().Where(IsSkin)];
        Node[] followers = [.. FollowersOn(bodyNode)];
        Mesh[][] meshes = [.. parts.Select(detail.VersionsOf)];
        // Must run before the controls are read below. It measures the first version of the first
        // skin part, which has to exist.
        LimitReach(meshes[0][0]);

        // The longest diagonal of any control's reach. The weights at one place add up to 1 at
        // most, so a mixture of pulls within their reaches goes no further.
        float reach = controls.Max(control => Vector3.Max(control.negativeRadius, control.positiveRadius).Length());
        var rig = new RigAsset
        {
            influences = InfluenceCount.Four,
            controls = [.. controls],
            neighbors = [.. FindNeighbours()],
            parts = [.. parts.Select((part, i) => PartOf(part, bodyNode, meshes[i], reach))],
            attachments = [.. followers.Select(node => new Attachment
            {
                path = node.Name,
                binding = field.At(bodyNode.PointToLocal(PlaceOf(node))),
            })],
        };
        rig.signature0 = Sign(0);
        rig.signature1 = Sign(1);
        rig.signature2 = Sign(2);
        rig.signature3 = Sign(3);
        // An invalid rig stops here, before the body gets its Resident.
        if (!rig.IsValid(out string fault)) throw new CarTextException(1, fault);

        // Parts and followers are handed over in the order of rig.parts and rig.attachments, so
        // their indices agree.
        bodyNode.Add(new Resident { rigPath = rigPath, parts = parts, attachments = followers });
        return (rig, new EditSurface(field, features, lines).Build(rig, meshes));
    }

    /// <summary>
    /// Only a direct child of Lamps counts as skin; what hangs below a lamp is taken by
    /// FollowersOn.
    /// </summary>
    static bool IsSkin(MeshRenderer renderer) => renderer.Node.Name == "Shell" || renderer.Node.Parent.Name == "Lamps";

    /// <summary>What is fixed to the skin and keeps its own form.</summary>
    static IEnumerable<Node> FollowersOn(Node bodyNode)
    {
        string[] single = [SpoilerVisualApplicator.MountName, ExhaustMount.AnchorName, "PopUps", "HeadLightGlow", "RearLightGlow"];
        foreach (Node node in bodyNode.Children.ToArray())
        {
            if (single.Contains(node.Name) || node.Name.EndsWith(Plate.MountEnding) || node.Name.EndsWith(Badge.MountEnding)) yield return node;
            if (node.Name.EndsWith("LightAnchors")) foreach (Node anchor in node.Children.ToArray()) yield return anchor;
            if (node.Name != "Lamps") continue;
            foreach (Node lamp in node.Children.ToArray()) foreach (Node glow in lamp.Children.ToArray()) yield return glow;
        }
    }

    /// <summary>A node at the body's origin is where what it shows is.</summary>
    static Vector3 PlaceOf(Node node) => node.LocalPosition != Vector3.Zero ? node.Position
        : node.FindInChildren<MeshRenderer>()?.WorldBounds.Center ?? (node.ChildCount > 0 ? node.Child(0).Position : node.Position);

    /// <summary>
    /// A missing version stays in the list as null, so a version has the same index here as among
    /// the meshes.
    /// </summary>
    PartRig PartOf(MeshRenderer part, Node bodyNode, Mesh[] meshes, float reach)
    {
        var toRig = Resident.LocalMatrixToAncestor(part.Node, bodyNode);
        Matrix4x4.Invert(toRig, out var toMesh);
        return new PartRig
        {
            label = part.Node.Name,
            meshToRig = toRig,
            rigToMesh = toMesh,
            reach = reach,
            versions = [.. meshes.Select(mesh => mesh == null ? null : Bind(mesh))],
        };
    }

    /// <summary>The skin stands in the body's own space, so a mesh's places are the rig's.</summary>
    PackedPartBindings Bind(Mesh mesh)
    {
        Vector3[] places = mesh.ReadPositions(), normals = mesh.ReadNormals();
        byte[] data = new byte[places.Length * PackedPartBindings.StrideOfFour];
        // Each turn writes only its own record and the field is just read, so the vertices can be
        // done in parallel.
        Parallel.For(0, places.Length, i =>
        {
            var pull = field.At(places[i], normals[i]);
            // A record holds four ids in bytes 0 to 3, four weights in 4 to 7, and from 8 on eight
            // half floats: the growth along, then across. A weight of .4 is stored as 102.
            var record = data.AsSpan(i * PackedPartBindings.StrideOfFour, PackedPartBindings.StrideOfFour);
            var halves = MemoryMarshal.Cast<byte, Half>(record[8..]);
            for (int slot = 0; slot < 4; slot++)
            {
                record[slot] = (byte)pull.Influence.ids[slot];
                record[4 + slot] = (byte)Maths.RoundToInt(pull.Influence.weights[slot] * byte.MaxValue);
                halves[slot] = (Half)pull.Along[slot];
                halves[4 + slot] = (Half)pull.Across[slot];
            }
        });
        return new PackedPartBindings { vertexCount = places.Length, stride = PackedPartBindings.StrideOfFour, data = data };
    }

    void AddControls(PullLine line, int side)
    {
        var flip = new Vector3(side, 1, 1);
        int first = controls.Count;
        for (int i = 0; i < line.Controls; i++)
        {
            // Controls stand at both ends: 5 of them give 0, .25, .5, .75 and 1. A line needs two
            // or more, or this divides by zero.
            float share = (float)i / (line.Controls - 1);
            // Past the far end At returns the last point, so the tangent there is taken from one
            // side.
            Vector3 place = line.At(share), along = (line.At(share + .02f) - line.At(share - .02f)).Normalized();
            Vector3 outward = (place - new Vector3(0, .45f, place.Z * .8f)).ProjectOnPlane(along).NormalizedOr(along.AnyPerpendicular());
            // Reaches are measured along the body's axes, and outwards on the left is negative X.
            // A skirt with .03 inwards and .09 outwards therefore gets .09 negative and .03
            // positive there.
            bool swaps = side < 0;
            controls.Add(new Control
            {
                name = $"{line.Name} {(side < 0 ? "left" : "right")} {i + 1}",
                position = place * flip,
                tangent = along * flip,
                normal = outward * flip,
                across = Vector3.Cross(along, outward) * flip,
                negativeRadius = swaps ? line.Less.WithX(line.More.X) : line.Less,
                positiveRadius = swaps ? line.More.WithX(line.Less.X) : line.More,
                influenceRadius = line.Around.Largest,
                mirror = -1,
            });
            around.Add(line.Around);
            // The index holds because the right side's controls were added directly before these.
            if (side < 0) SetTwin(first + i, first + i - line.Controls);
        }
        features.Add(new Feature
        {
            name = line.HasTwin ? $"{line.Name} {(side < 0 ? "left" : "right")}" : line.Name,
            kind = line.Kind,
            group = line.Group,
            controls = [.. Enumerable.Range(first, line.Controls)],
            vertices = new int[PathVertices],
        });
    }

    /// <summary>A control on the centre line has none.</summary>
    void SetTwin(int a, int b)
    {
        if (a == b || Math.Abs(controls[a].position.X) < .02f) return;
        CollectionsMarshal.AsSpan(controls)[a].mirror = b;
        CollectionsMarshal.AsSpan(controls)[b].mirror = a;
    }

    /// <summary>Shortens the ways of the controls until no mixture of them can fold the skin.</summary>
    void LimitReach(Mesh skin)
    {
        var all = CollectionsMarshal.AsSpan(controls);
        float[] shares = [.. controls.Select(_ => 1f)];
        Vector3[] places = skin.ReadPositions();
        foreach (Vector3 place in places)
        {
            var influence = field.At(place);
            if (influence.weights == Vector4.Zero) continue;
            Vector4 x = field.Growth(influence, place, Vector3.UnitX), y = field.Growth(influence, place, Vector3.UnitY);
            Vector4 z = field.Growth(influence, place, Vector3.UnitZ);
            // Sums, over the controls felt here, how fast each weight changes times its longest
            // reach: the worst case, with all pulling at once. Unused slots have a growth of 0 and
            // add nothing.
            float steepness = 0;
            for (int slot = 0; slot < 4; slot++)
            {
                ref readonly Control control = ref all[influence.Id(slot)];
                steepness += new Vector3(x[slot], y[slot], z[slot]).Length() * Vector3.Max(control.negativeRadius, control.positiveRadius).Length();
            }
            // A steepness of 1.2 allows .75 of the reach. The controls felt here are all cut
            // alike, and each keeps the smallest share found at any vertex.
            for (int slot = 0; slot < 4 && steepness > Steepest; slot++)
            {
                int id = influence.Id(slot);
                if (influence.weights[slot] > 0) shares[id] = Math.Min(shares[id], Steepest / steepness);
            }
        }
        for (int i = 0; i < all.Length; i++)
        {
            // Twins take the smaller share of the two, so both sides stay mirror images.
            float share = all[i].mirror < 0 ? shares[i] : Math.Min(shares[i], shares[all[i].mirror]);
            all[i].negativeRadius = Shorten(all[i].negativeRadius, share);
            all[i].positiveRadius = Shorten(all[i].positiveRadius, share);
            all[i].quantizationExtent = Vector3.Max(all[i].negativeRadius, all[i].positiveRadius);
        }
    }

    static Vector3 Shorten(Vector3 radius, float share)
    {
        // Rounds down to whole steps of 5 mm: .11 at a share of .75 is .0825 and becomes .08. The
        // added .01 keeps a value a hair below a whole step from losing that step. Even a reach of
        // zero comes out as LeastRadius.
        for (int axis = 0; axis < 3; axis++)
            radius[axis] = Math.Max(LeastRadius, MathF.Floor(radius[axis] * share / RadiusStep + .01f) * RadiusStep);
        return radius;
    }

    /// <summary>Controls that follow each other along a line keep their order and do not tear it.</summary>
    IEnumerable<Neighbor> FindNeighbours()
    {
        foreach (var feature in features)
        {
            // Pairs stay within one feature: 5 controls give 4 pairs, and a line is not joined to
            // its twin.
            foreach (var (a, b) in feature.controls.Zip(feature.controls.Skip(1)))
            {
                Vector3 gap = controls[b].position - controls[a].position;
                float length = gap.Length();
                // The limits scale with the distance at rest: controls .4 m apart get .14 m as
                // least projection, .66 m as greatest length and .26 m of relative offset.
                yield return new Neighbor
                {
                    a = a,
                    b = b,
                    restDirection = gap.Normalized(),
                    minProjection = length * .35f,
                    maxLength = length * 1.65f,
                    maxRelativeOffset = length * .65f,
                };
            }
        }
    }

    /// <summary>Changes with whatever a stored shape depends on: which controls there are, and how far they go.</summary>
    uint Sign(int word) => Fnv.Hash32(
        string.Concat(controls.Select(control => $"{control.name}{control.negativeRadius}{control.positiveRadius}")), Fnv.Offset32 + (uint)word);
}
