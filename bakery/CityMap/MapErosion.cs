namespace Vantor.Bakery.CityMap;

/// <summary>Rain on rising land: every node drains to a neighbour and sinks towards it by the root of the area that it drains.</summary>
public sealed class MapErosion(MapField height, MapField uplift)
{
    const float Wear = 0.07f, Steepest = 0.8f, Diagonal = 1.41421f;

    readonly float[] heights = height.Values, drained = new float[height.Values.Length];
    readonly int[] receivers = new int[height.Values.Length], order = new int[height.Values.Length];
    readonly byte[] donors = new byte[height.Values.Length];

    /// <param name="time">The length of the step; at 1 the land rises by its uplift.</param>
    public void Step(float time)
    {
        for (int z = 0; z < height.Side; z++) Route(z);
        Gather();
        for (int i = order.Length - 1; i >= 0; i--)
        {
            int node = order[i], receiver = receivers[node], apart = Math.Abs(node - receiver);
            if (apart == 0) continue;
            float run = height.Cell * (apart == 1 || apart == height.Side ? 1f : Diagonal);
            float pull = Wear * time * MathF.Sqrt(drained[node]) * height.Cell / run;
            float worn = (heights[node] + uplift.Values[node] * time + pull * heights[receiver]) / (1f + pull);
            heights[node] = MathF.Min(worn, heights[receiver] + run * Steepest);
        }
        FillPits();
    }

    // The steepest way down, with a fixed random favour for each neighbour that hides the grid's eight directions.
    void Route(int z)
    {
        int side = height.Side;
        ReadOnlySpan<int> steps = [1, -1, side, -side, side + 1, side - 1, 1 - side, -1 - side];
        for (int x = 0, node = z * side; x < side; x++, node++)
        {
            receivers[node] = node;
            if (x == 0 || z == 0 || x == side - 1 || z == side - 1 || uplift.Values[node] <= 0f) continue;
            uint favours = Noise.Hash(x, z);
            float best = 0f;
            for (int k = 0; k < 8; k++, favours >>= 4)
            {
                float fall = (heights[node] - heights[node + steps[k]]) * (k < 4 ? Diagonal : 1f) * (12 + (favours & 15));
                if (fall > best) (best, receivers[node]) = (fall, node + steps[k]);
            }
        }
    }

    // Orders the nodes from the ridges down, adding up what each drains.
    void Gather()
    {
        Array.Fill(drained, 1f);
        int count = 0;
        for (int node = 0; node < order.Length; node++)
            if (receivers[node] != node) donors[receivers[node]]++;
        for (int node = 0; node < order.Length; node++)
            if (donors[node] == 0) order[count++] = node;
        for (int i = 0; i < count; i++)
        {
            int node = order[i], receiver = receivers[node];
            if (receiver == node) continue;
            drained[receiver] += drained[node];
            if (--donors[receiver] == 0) order[count++] = receiver;
        }
    }

    void FillPits()
    {
        for (int node = 0; node < order.Length; node++)
        {
            if (receivers[node] != node || uplift.Values[node] <= 0f) continue;
            var (z, x) = Math.DivRem(node, height.Side);
            if (x == 0 || z == 0 || x == height.Side - 1 || z == height.Side - 1) continue;
            heights[node] = (height[x - 1, z] + height[x + 1, z] + height[x, z - 1] + height[x, z + 1]) / 4f;
        }
    }
}
