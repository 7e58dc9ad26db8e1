namespace Vantor.Bakery.Levels;

// Towards an opening in the forest its layers gather at the edge, so that none of them ends in plain sight.
public sealed partial class LevelGeometry
{
    /// <summary>Metres between fully gathered layers.</summary>
    public const float GatheredGap = 0.4f;

    float[] gatherLeft = [], gatherRight = [];
    int[] gatherSegmentStart = [];

    public static float EndEase(float d, float reach) => 1f - Maths.SmoothStep(d / reach);

    public float Gather(int i, int side) => side < 0 ? gatherLeft[i] : gatherRight[i];

    /// <summary>Where a ribbon layer stands: layer 1 is nearest to the road, the last one on the edge.</summary>
    public float RibbonLateral(int i, int side, int layer)
    {
        float edge = Edge(i, side);
        return edge - Settings.ribbonInnerSpread * (edge - Clear(i, side)) * (Settings.ribbonLayers - layer) / Settings.ribbonLayers;
    }

    public float RibbonFootLateral(int i, int side, int layer)
    {
        float gathered = Edge(i, side) - (Settings.ribbonLayers - layer) * GatheredGap;
        return float.Lerp(RibbonLateral(i, side, layer), gathered, Gather(i, side));
    }

    /// <summary>The gather that nearby openings cause at a sample, without the authored share.</summary>
    public float EndGather(int i, int side)
    {
        float reach = Settings.ribbonEndGather;
        if (reach <= 0f || SampleCount == 0) return 0f;
        return EndEase(MathF.Min(RouteToOpening(i, side, -1, reach), RouteToOpening(i, side, 1, reach)), reach);
    }

    /// <summary>Works out all gathers and adds the sectors in which they changed to the set, when one is given.</summary>
    public void GatherEnds(ISet<int> dirtySectors)
    {
        float[] left = GatherSide(Sides.Left), right = GatherSide(Sides.Right);
        if (dirtySectors != null && gatherSegmentStart.Length == SegmentCount)
        {
            for (int s = 0; s < SegmentCount; s++) MarkChangedGathers(s, left, right, dirtySectors);
        }
        (gatherLeft, gatherRight, gatherSegmentStart) = (left, right, segmentStart);
    }

    float[] GatherSide(int side)
    {
        var gathers = new float[SampleCount];
        for (int i = 0; i < gathers.Length; i++)
            gathers[i] = Math.Clamp(EndGather(i, side) + (side < 0 ? samples[i].gatherLeft : samples[i].gatherRight), 0f, 1f);
        return gathers;
    }

    float RouteToOpening(int i, int side, int direction, float reach)
    {
        float walked = 0f;
        for (int taken = 0; taken < SampleCount && walked < reach; taken++)
        {
            if (samples[i].Shrink(side) >= 1f) return walked;
            int next = Wrap(i + direction);
            if (next == i) break;

            // Measured on the spot: differences of running distances would round anew after every edit further up the road.
            walked += Vector3.Distance(samples[i].position, samples[next].position);
            i = next;
        }
        return reach;
    }

    void MarkChangedGathers(int s, float[] left, float[] right, ISet<int> dirtySectors)
    {
        int oldStart = gatherSegmentStart[s], oldEnd = s + 1 < SegmentCount ? gatherSegmentStart[s + 1] : gatherLeft.Length;
        if (oldEnd - oldStart != SegmentSampleCount(s)) return;
        for (int k = 0; k < oldEnd - oldStart; k++)
        {
            int now = segmentStart[s] + k;
            if (left[now] == gatherLeft[oldStart + k] && right[now] == gatherRight[oldStart + k]) continue;
            if (k == 0) MarkWithSeam(s, dirtySectors);
            dirtySectors.Add(sectorOfSegment[s]);
            return;
        }
    }
}
