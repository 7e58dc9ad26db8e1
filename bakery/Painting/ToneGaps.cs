namespace Vantor.Bakery.Painting;

/// <summary>Gaps between a cloud's light puffs, dark or open to the sky, which would stand in it as holes and shards.</summary>
static class ToneGaps
{
    const int LargestGap = 12000, Passes = 150;    // texels
    const float Haste = 1.9f;    // a pass goes so much further than to the mean, or wide gaps would take thousands

    // As the clouds' shader draws them: two edges of tone, and a sun at the left, behind or at the right.
    static readonly float[] tones = [0.5f, 0.7f], suns = [-1f, -0.5f, 0f, 0.5f, 1f];

    /// <summary>Lays the light round each gap smoothly over it, so that it is none wherever the sun stands.</summary>
    public static void Fill(Color32[] texels, int width)
    {
        Vector2[] lights = Array.ConvertAll(texels, texel => new Vector2(texel.R, texel.G) / 255f);
        foreach (float tone in tones)
            foreach (float sun in suns)
                foreach (List<int> gap in Gaps(width, texels.Length, at => texels[at].A < 255 || LightAt(at, sun) < tone))
                {
                    for (int pass = 0; pass < Passes; pass++)
                        foreach (int at in gap)
                            lights[at] += (MeanBeside(at) - lights[at]) * Haste;
                    foreach (int at in gap) texels[at] = new Color(lights[at].X, lights[at].Y, texels[at].B / 255f);
                }

        float LightAt(int at, float sun) => lights[at].Y + (lights[at].X - 0.5f) * sun / 2f;

        Vector2 MeanBeside(int at) => (lights[at - 1] + lights[at + 1] + lights[at - width] + lights[at + width]) / 4f;
    }

    static List<List<int>> Gaps(int width, int count, Predicate<int> isOpen)
    {
        var seen = new bool[count];
        List<List<int>> gaps = [];
        for (int start = 0; start < count; start++)
        {
            if (seen[start] || !isOpen(start)) continue;
            List<int> gap = [start];
            seen[start] = true;
            bool enclosed = true;
            for (int i = 0; i < gap.Count; i++)
                foreach (int beside in (ReadOnlySpan<int>)[gap[i] - 1, gap[i] + 1, gap[i] - width, gap[i] + width])
                {
                    if (beside < 0 || beside >= count) enclosed = false;
                    else if (!seen[beside] && isOpen(beside))
                    {
                        seen[beside] = true;
                        gap.Add(beside);
                    }
                }
            if (enclosed && gap.Count <= LargestGap) gaps.Add(gap);
        }
        return gaps;
    }
}
