namespace Vantor.Bakery.Painting;

/// <summary>
/// Gives each spot of a cloud one of three tones, under a sun at its left (red) and at its right (green), and has no single puff stand out.
/// Puffs that take their light one by one would be discs and crescents in the cloud, like small moons; and gaps between them holes.
/// </summary>
static class CloudTones
{
    const int None = 0, Shade = 1, Body = 2, Lit = 3;
    const float BodyFrom = 0.5f, LitFrom = 0.72f;

    public static void Settle(Color32[] dabs, int width, int smallest)
    {
        byte[] left = Tones(dabs, -1f), right = Tones(dabs, 1f);
        foreach (byte[] tones in (byte[][])[left, right])
            while (Absorb(tones, width, smallest)) { }
        for (int i = 0; i < dabs.Length; i++)
            if (left[i] != None) dabs[i] = new Color((left[i] - Shade) / 2f, (right[i] - Shade) / 2f, 0f);
    }

    static byte[] Tones(Color32[] dabs, float sun) => Array.ConvertAll(dabs, dab =>
    {
        float light = (dab.G + (dab.R - 127.5f) * sun / 2f) / 255f;
        return (byte)(dab.A == 0 ? None : light < BodyFrom ? Shade : light < LitFrom ? Body : Lit);
    });

    /// <summary>Gives small areas of one tone, and small holes, the tone that most of their edge lies at. Tells whether there were any.</summary>
    static bool Absorb(byte[] tones, int width, int smallest)
    {
        var seen = new bool[tones.Length];
        List<int> area = [];
        bool any = false;
        for (int start = 0; start < tones.Length; start++)
        {
            if (seen[start]) continue;
            byte tone = tones[start];
            var edge = new int[Lit + 1];
            bool enclosed = true;
            area.Clear();
            area.Add(start);
            seen[start] = true;
            for (int i = 0; i < area.Count; i++)
                foreach (int beside in (ReadOnlySpan<int>)[area[i] - 1, area[i] + 1, area[i] - width, area[i] + width])
                {
                    if (beside < 0 || beside >= tones.Length) enclosed = false;
                    else if (tones[beside] != tone) edge[tones[beside]]++;
                    else if (!seen[beside])
                    {
                        seen[beside] = true;
                        area.Add(beside);
                    }
                }
            edge[None] = 0;
            if (!enclosed || area.Count >= smallest || edge.Max() == 0) continue;
            byte around = (byte)edge.IndexOf(edge.Max());
            foreach (int at in area) tones[at] = around;
            any = true;
        }
        return any;
    }
}
