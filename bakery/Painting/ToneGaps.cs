namespace Vantor.Bakery.Painting;

/// <summary>
/// Gaps between a cloud's light puffs, dark or open to the sky, which would stand in it as holes and shards; and lone light puffs, which would
/// be discs like small moons.
/// </summary>
static class ToneGaps
{
    const int LargestGap = 12000, LargestDisc = 1500, Passes = 150;    // texels
    const float Haste = 1.9f;    // a pass goes so much further than to the mean, or wide gaps would take thousands

    // As the clouds' shader draws them: two edges of tone, and a sun at the left, behind or at the right.
    static readonly float[] tones = [0.5f, 0.7f], suns = [-1f, -0.75f, -0.5f, -0.25f, 0f, 0.25f, 0.5f, 0.75f, 1f];

    /// <summary>Lays the light round each gap and disc smoothly over it, so that it is none wherever the sun stands.</summary>
    public static void Fill(Color32[] texels, int width)
    {
        Vector2[] lights = Array.ConvertAll(texels, texel => new Vector2(texel.R, texel.G) / 255f);
        foreach (float tone in tones)
            foreach (float sun in suns)
            {
                Smooth(Enclosed(width, texels.Length, LargestGap, at => texels[at].A < 255 || LightAt(at, sun) < tone));
                Smooth(Enclosed(width, texels.Length, LargestDisc, at => texels[at].A < 255 || LightAt(at, sun) >= tone));
            }

        void Smooth(List<List<int>> spots)
        {
            foreach (List<int> spot in spots)
            {
                for (int pass = 0; pass < Passes; pass++)
                    foreach (int at in spot)
                        lights[at] += (MeanBeside(at) - lights[at]) * Haste;
                foreach (int at in spot) texels[at] = new Color(lights[at].X, lights[at].Y, texels[at].B / 255f);
            }
        }

        float LightAt(int at, float sun) => lights[at].Y + (lights[at].X - 0.5f) * sun / 2f;

        Vector2 MeanBeside(int at) => (lights[at - 1] + lights[at + 1] + lights[at - width] + lights[at + width]) / 4f;
    }

    /// <summary>The areas of such texels that others surround.</summary>
    static List<List<int>> Enclosed(int width, int count, int largest, Predicate<int> isPart)
    {
        var seen = new bool[count];
        List<List<int>> areas = [];
        for (int start = 0; start < count; start++)
        {
            if (seen[start] || !isPart(start)) continue;
            List<int> area = [start];
            seen[start] = true;
            bool enclosed = true;
            for (int i = 0; i < area.Count; i++)
                foreach (int beside in (ReadOnlySpan<int>)[area[i] - 1, area[i] + 1, area[i] - width, area[i] + width])
                {
                    if (beside < 0 || beside >= count) enclosed = false;
                    else if (!seen[beside] && isPart(beside))
                    {
                        seen[beside] = true;
                        area.Add(beside);
                    }
                }
            if (enclosed && area.Count <= largest) areas.Add(area);
        }
        return areas;
    }
}
