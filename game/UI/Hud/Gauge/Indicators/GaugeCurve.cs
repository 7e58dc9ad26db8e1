namespace Vantor.UI.Hud;

/// <summary>Reads a curve and carries it on straight beyond its ends, for needles that may overshoot.</summary>
public static class GaugeCurve
{
    const float ProbeShare = 0.02f;

    public static Curve Linear() => Curve.Linear(0f, 0f, 1f, 1f);

    public static float Evaluate(Curve curve, float t)
    {
        if (curve == null || curve.IsEmpty) return t;
        (CurveKey first, CurveKey last) = (curve.keys[0], curve.keys[^1]);
        if (t > last.time) return last.value + (t - last.time) * Slope(curve, last.outTangent, atStart: false);
        if (t < first.time) return first.value - (first.time - t) * Slope(curve, first.inTangent, atStart: true);
        return curve.Evaluate(t);
    }

    /// <summary>The tangent, or for a stepped key the curve's own slope just inside that end.</summary>
    public static float Slope(Curve curve, float tangent, bool atStart)
    {
        if (float.IsFinite(tangent)) return tangent;
        (CurveKey first, CurveKey last) = (curve.keys[0], curve.keys[^1]);
        if (MathF.Abs(last.time - first.time) < 1e-5f) return 0f;
        float step = ProbeShare * (last.time - first.time);
        return (atStart ? curve.Evaluate(first.time + step) - first.value : last.value - curve.Evaluate(last.time - step)) / step;
    }
}
