/*
 * Resolves a front's profile into bands measured outward from the road's edge, then picks surfaces
 * and heights on them. Shape reduces the profile to the gutter width and paved end that KindAt
 * compares a lateral distance with, while Band fetches a whole band, whose mix PavedSurface can
 * draw from. Surface choices rest on noise over plan position and front id, so asking again gives
 * the same answer; YardSurface also reads the level's footprints.
 */
namespace Vantor.Bakery.Levels;

// What a style makes of a front: its bands, and the surface and height of each point.
public static partial class FrontageSpans
{
    const float DefaultPavedScale = 0.09f;

    /// <summary>False when the profile lays nothing.</summary>
    public static bool Shape(
        FrontageStyle style, int profile, out float gutter, out float pavedEnd, out int columns, out bool yards, out float profileBare)
    {
        gutter = 0f;
        pavedEnd = 0f;
        columns = 1;
        yards = false;
        profileBare = 0f;
        if (style == null || !style.Profile(profile, out FrontageProfile found)) return false;

        profileBare = found.yardBare;
        float reach = 0f;
        foreach (FrontageBand band in found.bands)
        {
            yards |= band.kind == FrontageBandKind.Yard;
            // A gutter of 0.5 and then a paved band of 2 give a gutter of 0.5 and a pavedEnd of
            // 2.5.
            if (band.kind == FrontageBandKind.Gutter) reach += gutter = MathF.Max(band.width, 0f);
            if (band.kind != FrontageBandKind.Paved) continue;
            columns = Math.Max(band.columns, 1);
            pavedEnd = band.width > 0f ? reach += band.width : float.MaxValue;
            // Paving without a width has no outer end, so the walk stops and a yard band listed
            // after it does not count.
            if (band.width <= 0f) return true;
        }
        // Without paving this is the gutter's end, so KindAt goes straight from gutter to yard.
        if (pavedEnd <= 0f) pavedEnd = reach;
        return pavedEnd > 0f || yards;
    }

    public static bool Band(FrontageStyle style, in Front f, FrontageBandKind kind, out FrontageBand band)
    {
        FrontageBand[] bands = style != null && style.Profile(f.profile, out FrontageProfile profile) ? profile.bands : [];
        int index = Array.FindIndex(bands, candidate => candidate.kind == kind);
        // An index of -1 yields a default band.
        band = bands.ElementAtOrDefault(index);
        return index >= 0;
    }

    /// <summary>
    /// The id's low half shifts x and its high half y, so fronts differ; each caller's own salt
    /// keeps its pattern apart from the others.
    /// </summary>
    public static float Noise(Vector2 p, float scale, uint id, float salt) =>
        Engine.Noise.Perlin(p.X * scale + (id & 0xFFFF) * 0.0137f + salt, p.Y * scale + salt * 0.37f + (id >> 16) * 0.0131f);

    public static int YardSurface(FrontageStyle st, in Front f, Vector2 plan)
    {
        // A pick of -1 leaves the ring to the broad pattern below.
        int ring = InsideAny(plan, st.ringWidth) >= 0 ? FrontageStyle.Pick(st.ringMix, Noise(plan, st.ringScale, f.id, 7f)) : -1;
        if (ring != -1) return ring;

        float broad = Noise(plan, st.broadScale, f.id, 1f), bare = Maths.Clamp01(f.yardBare);
        // Bare is tested before gravel, so it wins where both thresholds exceed the noise.
        if (broad < st.bareBase + bare * st.bareSlope) return st.bareSurface;
        if (broad < st.gravelBase + bare * st.gravelSlope) return st.gravelSurface;
        int grass = FrontageStyle.Pick(st.grassMix, Noise(plan, st.grassScale, f.id, 13f));
        return grass == -1 ? st.gravelSurface : grass;
    }

    public static int PavedSurface(in FrontageBand band, in Front f, Vector2 plan) =>
        FrontageStyle.Pick(band.mix, Noise(plan, band.noiseScale > 0f ? band.noiseScale : DefaultPavedScale, f.id, 3f));

    /// <summary>Paving blends from the road's edge to the yard, and always stays below that edge.</summary>
    public static float PavedY(float lateral, float gutter, float pavedEnd, float edgeY, float yardY, float drop) =>
        MathF.Min(Maths.SmoothStep(edgeY - drop, yardY, (lateral - gutter) / MathF.Max(pavedEnd - gutter, 0.01f)), edgeY - 0.8f * drop);
}
