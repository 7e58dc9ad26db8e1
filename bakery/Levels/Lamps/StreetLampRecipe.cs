/*
 * Turns the settings in a lamp text into a template: a solid body on the root, and under a child
 * node the glow, the pool on the road and the real light. Build fills the settings, adds the parts
 * and writes the template last, when the tree is complete. Measures start from the ground at the
 * pole, with y up and the arm along z. ArmEnd serves both the body and the light, so that the
 * light follows the housing when pole or arm change.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Builds a ".lamp" text into a lamp that stands as a template, with a light for the cars and a pool on the road. Its arm reaches along z.
/// </summary>
public sealed class StreetLampRecipe : ContentRecipe
{
    /// <summary>
    /// How far the pole goes on below the ground, so that its foot stays hidden on a slope.
    /// </summary>
    const float FootDepth = 0.6f;

    public override string Ending => ".lamp";
    public override string[] Code => ["bakery/Levels/Lamps", "game/Environment/StreetLights"];

    public override void Build(ContentJob job)
    {
        var settings = Definitions.Fill(new StreetLightGenerationSettings(), job.Text, job.File);
        var root = Node.Dormant(job.Name);
        AddBody(root, settings);

        // The middle of what the housing leaves free of the lens.
        var lens = ArmEnd(settings) + Vector3.Down * (0.625f * settings.housingHeight);

        // What shines hangs under this node and the body does not, so NightLights sits apart from
        // the solid parts.
        var lit = new Node("Lit", root);
        lit.Add<NightLights>();
        AddGlow(new Node("Glow", lit) { LocalPosition = lens }, settings);
        // The name comes from the draper's own constant, so both agree on it. The pool's middle
        // lies poolReach beyond the lens.
        AddPool(new Node(StreetLightPoolDraper.PoolName, lit), settings, lens.Z + settings.poolReach);
        var light = new Node("Light", lit) { LocalPosition = lens };
        light.Add(new Light
        {
            color = settings.emissiveColor,
            intensity = settings.lightIntensity,
            range = settings.lightRange,
            layerMask = settings.lightCullingMask,
        });
        root.Add<StreetLightDistanceCuller>()
            .Configure(settings.visualMaxDistance, settings.realtimeLightMaxDistance, settings.realtimeLightFadeDuration);
        job.Write(job.AssetPath, new Template(root));
    }

    /// <summary>
    /// With an angle of 0 the arm ends at the pole's height, armLength out along z.
    /// </summary>
    static Vector3 ArmEnd(StreetLightGenerationSettings s) =>
        Vector3.Up * s.poleHeight + Turn.AboutRight(-s.armUpAngle).Forward * s.armLength;

    static void AddBody(Node root, StreetLightGenerationSettings s)
    {
        var (body, lens) = (new SolidMaterial(s.bodyColor, s.bodyMaterial), new SolidMaterial(s.emissiveColor, s.emissiveMaterial));
        var builder = new SolidBuilder();
        Vector3 foot = Vector3.Down * FootDepth, top = Vector3.Up * s.poleHeight, end = ArmEnd(s);
        // The down tilt is taken off the arm's rise: an arm raised by 15 degrees with a tilt of 10
        // leaves the housing raised by 5. Its middle sits on the arm's end.
        var tilt = Matrix4x4.CreateFromQuaternion(Turn.AboutRight(-s.armUpAngle + s.housingDownTilt)) with { Translation = end };
        // The profile is longer by FootDepth and then moved down by as much, so the top still ends
        // at poleHeight, where the arm begins.
        builder.Add(SolidShapes.Lathe([new(s.poleBottomRadius, 0f), new(s.poleTopRadius, s.poleHeight + FootDepth)], s.poleSides)
            .Transformed(Matrix4x4.CreateTranslation(foot)), body);
        // The box is centred on its own middle, so it goes halfway between the pole's top and the
        // arm's end.
        builder.Add(SolidShapes.Box(new Vector3(2f * s.armRadius, 2f * s.armRadius, s.armLength))
            .Transformed(Matrix4x4.CreateFromQuaternion(Turn.AboutRight(-s.armUpAngle)) with { Translation = (top + end) / 2f }), body);
        builder.Add(SolidShapes.Box(new Vector3(s.housingWidth, s.housingHeight, s.housingDepth)).Transformed(tilt), body);
        var inner = new Vector3(s.housingWidth - 2f * s.lensMargin, s.housingHeight / 2f, s.housingDepth - 2f * s.lensMargin);
        // The shift comes before the tilt, so it follows the housing's own downward axis. The lens
        // spans 0.25 to 0.75 of the housing's height below its middle, which hides its upper half
        // inside.
        builder.Add(SolidShapes.Box(inner).Transformed(Matrix4x4.CreateTranslation(0f, -s.housingHeight / 2f, 0f) * tilt), lens);
        builder.AddTo(root);
    }

    /// <summary>Four corners in one point, which the shader opens towards the camera.</summary>
    static void AddGlow(Node node, StreetLightGenerationSettings s)
    {
        var card = new MeshBuilder();
        // As the positions are all equal, the first texture coordinate tells the corners apart and
        // the second carries the size.
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0.5f, 0.5f), new(-0.5f, 0.5f)])
            card.SetUv(1, card.AddVertex(Vector3.Zero, Vector3.Down, corner, Color32.White), new Vector2(s.glowSize, 0f));
        card.AddQuad(0, 1, 2, 3);
        var mesh = card.ToMesh("Glow");
        // Set by hand, because bounds taken from the single point would have no size and the card
        // could be culled while still in view.
        mesh.Bounds = new Bounds(Vector3.Zero, new Vector3(s.glowSize));
        node.Add(new MeshRenderer { Mesh = mesh, Material = s.glowMaterial });
    }

    /// <summary>A unit quad whose width lies across the road; the race drapes it over the asphalt.</summary>
    static void AddPool(Node node, StreetLightGenerationSettings s, float ahead)
    {
        var quad = new MeshBuilder();
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)])
            quad.AddVertex(new Vector3(corner - new Vector2(0.5f), 0f), Vector3.Back, corner, Color32.White);
        quad.AddQuad(0, 1, 2, 3);
        // Lays the upright quad flat, then turns its width along the arm. The small height keeps
        // it from flickering against the road.
        node.SetLocalPose(new Vector3(0f, s.poolHeightAboveGround, ahead), Turn.AboutUp(-90f) * Turn.AboutRight(90f));
        node.LocalScale = new Vector3(s.poolWidth, s.poolLength, 1f);
        node.Add(new MeshRenderer { Mesh = quad.ToMesh("Pool"), Material = s.roadPoolMaterial });
    }
}
