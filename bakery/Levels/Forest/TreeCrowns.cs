using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>What a level's trees hide from the road, by the pictures on their cards.</summary>
public sealed class TreeCrowns
{
    /// <summary>The level of the pictures that is read: single leaves do not count.</summary>
    const int Blur = 3;

    readonly TreeField.Placement[] trees = [];
    readonly TreeField.Variant[] models;
    readonly Int2 size;
    readonly bool[] leaves;

    /// <param name="plants">None on a level without a forest.</param>
    public TreeCrowns(FoliageBuild plants)
    {
        if (plants?.style.impostor?.Properties.GetTexture("_Atlas") is not { } atlas) return;
        (trees, models, size) = ([.. plants.sectors.SelectMany(sector => sector)], plants.models, atlas.SizeOf(Blur));
        leaves = [.. atlas.Pixels<Color32>(Blur).ToArray().Select(texel => texel.A > 127)];
    }

    /// <summary>Those within reach of an eye, by which <see cref="Hide"/> then looks.</summary>
    public TreeField.Placement[] Near(Vector3 eye, float reach) => Array.FindAll(trees, tree => Vector3.Distance(tree.position, eye) < reach);

    public bool Hide(TreeField.Placement[] near, Vector3 eye, Vector3 point)
    {
        Vector2 way = (point - eye).XZ;
        foreach (var tree in near)
        {
            Vector2 foot = (tree.position - eye).XZ;
            float share = Vector2.Dot(foot, way) / way.LengthSquared();
            if (share is < 0f or > 1f) continue;

            // Every other turn shows the picture mirrored.
            float across = (foot.Y * way.X - foot.X * way.Y) / way.Length() * (tree.yawDegrees / 45f % 1f > 0.5f ? -1f : 1f);
            float up = eye.Y + (point.Y - eye.Y) * share - tree.position.Y;
            var model = models[tree.variant];
            Vector2 spot = new(across / (model.width * tree.scale) + 0.5f, up / (model.height * tree.scale));
            if (!new Rect(0f, 0f, 1f, 1f).Contains(spot)) continue;
            var texel = Int2.Floor(model.impostorUv.PointAt(spot) * size);
            if (leaves[texel.Y * size.X + texel.X]) return true;
        }
        return false;
    }
}
