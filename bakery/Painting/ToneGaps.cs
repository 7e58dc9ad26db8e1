namespace Vantor.Bakery.Painting;

/// <summary>Small dark gaps between a cloud's light puffs. Through a zooming lens they would stand in it as shards.</summary>
static class ToneGaps
{
    const int LargestGap = 400;    // texels

    // As the clouds' shader draws them: two edges of tone, and a sun at the left, behind or at the right.
    static readonly float[] tones = [0.5f, 0.7f], suns = [-1f, -0.5f, 0f, 0.5f, 1f];

    /// <summary>Fills every small gap with the lightest texel beside it.</summary>
    public static void Fill(Color32[] texels, int width)
    {
        foreach (float tone in tones)
            foreach (float sun in suns)
                Fill(texels, width, texel => texel.G / 255f + (texel.R / 255f - 0.5f) * sun / 2f, tone);
    }

    static void Fill(Color32[] texels, int width, Func<Color32, float> light, float tone)
    {
        var seen = new bool[texels.Length];
        List<int> gap = [];
        for (int start = 0; start < texels.Length; start++)
        {
            if (seen[start] || texels[start].A == 0 || light(texels[start]) >= tone) continue;
            gap.Clear();
            gap.Add(start);
            seen[start] = true;
            Color32 lightest = default;
            bool enclosed = true;
            for (int i = 0; i < gap.Count; i++)
                foreach (int beside in (ReadOnlySpan<int>)[gap[i] - 1, gap[i] + 1, gap[i] - width, gap[i] + width])
                {
                    if (beside < 0 || beside >= texels.Length || texels[beside].A == 0) enclosed = false;
                    else if (light(texels[beside]) >= tone) lightest = light(texels[beside]) > light(lightest) ? texels[beside] : lightest;
                    else if (!seen[beside])
                    {
                        seen[beside] = true;
                        gap.Add(beside);
                    }
                }
            if (!enclosed || gap.Count > LargestGap) continue;
            foreach (int at in gap) texels[at] = lightest.WithAlpha(texels[at].A);
        }
    }
}
