using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Takes away trees that stand in a larger one. Cards have no depth: as a car drives by, one crown would all at once come out before the other.
/// </summary>
public sealed class CrowdedTrees(LevelGeometry g, FoliageBuild plants)
{
    /// <summary>How near a change of places is noticed, and how low a tree may be for it.</summary>
    const float Reach = 40f, LeastHeight = 4f;

    /// <summary>Half the picture's width at speed, which widens it, and how much of it must change, both a metre before the eye.</summary>
    const float HalfPicture = 0.71f, LeastSeen = 0.08f;

    /// <summary>Metres right of the road's middle, since drivers use its whole width.</summary>
    static readonly float[] lanes = [-2f, 0f, 2f];

    public void TakeAway()
    {
        TreeField.Placement[] trees =
            [.. plants.sectors.SelectMany(sector => sector).Where(tree => HeightOf(tree) > LeastHeight).OrderByDescending(HalfWidth)];
        if (trees.Length == 0) return;
        float cell = 2f * HalfWidth(trees[0]);
        Int2 CellOf(TreeField.Placement tree) => Int2.Floor(tree.position.XZ / cell);
        var cells = trees.ToLookup(CellOf);
        HashSet<TreeField.Placement> crowded = [];
        foreach (var tree in trees.Where(tree => !crowded.Contains(tree)))
            for (int step = 0; step < 9; step++)
                crowded.UnionWith(cells[CellOf(tree) + new Int2(step % 3 - 1, step / 3 - 1)].Where(other => other != tree && ChangePlaces(tree, other)));
        plants.sectors = [.. plants.sectors.Select(sector => Array.FindAll(sector, tree => !crowded.Contains(tree)))];
    }

    float HeightOf(TreeField.Placement tree) => plants.models[tree.variant].height * tree.scale;

    float HalfWidth(TreeField.Placement tree) => plants.models[tree.variant].width * tree.scale / 2f;

    /// <summary>Whether the road, either way, passes a point that is as far from one as from the other while both are seen there.</summary>
    bool ChangePlaces(TreeField.Placement one, TreeField.Placement other)
    {
        Vector2 apart = (other.position - one.position).XZ, middle = (one.position.XZ + other.position.XZ) / 2f;
        if (apart.Length() > HalfWidth(one) + HalfWidth(other)) return false;
        List<int> samples = [];
        g.SamplesNear(middle, Reach, samples);
        return samples.Exists(sample => Array.Exists(lanes, lane =>
        {
            Vector2 eye = g.Sample(sample).Beside(1, lane), next = g.Sample(g.Wrap(sample + 1)).Beside(1, lane);
            Vector2 ahead = (next - eye).NormalizedOr(Vector2.UnitY);
            return Vector2.Dot(eye - middle, apart) > 0f != Vector2.Dot(next - middle, apart) > 0f
                && (SeenTogether(one, other, eye, ahead) || SeenTogether(one, other, eye, -ahead));
        }));
    }

    bool SeenTogether(TreeField.Placement one, TreeField.Placement other, Vector2 eye, Vector2 ahead)
    {
        var (left, right) = (-HalfPicture, HalfPicture);
        foreach (var tree in (ReadOnlySpan<TreeField.Placement>)[one, other])
        {
            Vector2 view = tree.position.XZ - eye;
            float away = Vector2.Dot(view, ahead), across = view.X * ahead.Y - view.Y * ahead.X;
            if (away < LeastHeight) return false;
            (left, right) = (Math.Max(left, (across - HalfWidth(tree)) / away), Math.Min(right, (across + HalfWidth(tree)) / away));
        }
        return right - left > LeastSeen;
    }
}
