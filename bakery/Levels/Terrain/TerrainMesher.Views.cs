namespace Vantor.Bakery.Levels;

// View windows: where the forest is shrunk away, the ground falls so that the valley shows.
public sealed partial class TerrainMesher
{
    const int ViewWeightVersion = 3;

    // Per station; none while no station of the sector has a window.
    float[] viewFL, viewFR;

    /// <summary>How far out the ground needs to fall by a window's whole depth at the steepest bank.</summary>
    public static float ViewReach(TerrainStyle style) => MathF.Max(style.viewDrop, 1) / SlopeOf(style.maxSlope);

    /// <summary>By how much a window may open per metre of road.</summary>
    float ViewRate => 1 / (1.5f * ViewReach(look));

    void ViewFactors() => (viewFL, viewFR) = (ViewFactors(-1), ViewFactors(1));

    float[] ViewFactors(int side)
    {
        if (!stations.Any(s => s.Shrink(side) > 0)) return null;

        float[] envelope = ViewEnvelope(side);
        float[] factors = [.. stations.Select(s => s.Shrink(side) > 0 ? envelope[s.sample] * Maths.Clamp01(1 - Modes(s, side).up) : 0)];
        LimitRate(factors, run.Along, lap: 0);
        return factors;
    }

    float ViewFactorAt(float along, int side)
    {
        float[] factors = side < 0 ? viewFL : viewFR;
        if (factors == null) return 0;

        var (index, share) = run.Locate(along);
        return share == 0 ? factors[index] : Maths.Lerp(factors[index], factors[index + 1], share);
    }

    /// <summary>How far the window may be open at each sample of the whole road, so that neighbouring sectors agree.</summary>
    float[] ViewEnvelope(int side)
    {
        var envelope = new float[geo.SampleCount];
        for (int i = 0; i < envelope.Length; i++) envelope[i] = Maths.SmoothStep(geo.Sample(i).Shrink(side));
        LimitRate(envelope, context.along, geo.Loop ? context.total : 0);
        return envelope;
    }

    /// <summary>Lowers values until none rises too fast either way. A loop is walked twice, for the sake of its seam.</summary>
    void LimitRate(float[] values, float[] along, float lap)
    {
        int count = values.Length, steps = lap > 0 ? 2 * count : count - 1;
        float rate = ViewRate;
        for (int step = 0; step < steps; step++) Limit((step + 1) % count, step % count, GapAfter(step % count));
        for (int step = steps - 1; step >= 0; step--) Limit(step % count, (step + 1) % count, GapAfter(step % count));

        float GapAfter(int i) => (i + 1 < count ? along[i + 1] : along[0] + lap) - along[i];

        void Limit(int i, int neighbour, float gap) => values[i] = MathF.Min(values[i], values[neighbour] + rate * gap);
    }
}
