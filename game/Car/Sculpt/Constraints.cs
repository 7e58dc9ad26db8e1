/*
 * Holds the limits of a shape in two forms: tests that only answer yes or no, and a solver that
 * pushes offsets back within them. The values are offsets from each control's rest position,
 * indexed like the rig's controls. Codec uses the tests on writing and reading, while Project
 * repeats clamping and pairwise corrections in place.
 */
namespace Vantor.BodySculpt;

/// <summary>What keeps a shape whole: each control stays in its box, and neighbours stay together.</summary>
public static class Constraints
{
    const float Slack = 1e-12f, Settled = 1e-14f, EvenMobility = 1e-6f;

    /// <summary>
    /// Both radii are distances from rest, so a negative radius of 0.1 turns an offset of -0.2 into
    /// -0.1 on that axis. A value that isn't finite becomes no offset at all.
    /// </summary>
    public static Vector3 Clamp(in Control control, Vector3 delta) =>
        delta.IsFinite() ? Vector3.Min(Vector3.Max(delta, -control.negativeRadius), control.positiveRadius) : Vector3.Zero;

    /// <summary>
    /// Measures the straight distance to the box: 0.0008 outside on two axes is 0.00113 away, and
    /// fails a tolerance of 0.001.
    /// </summary>
    public static bool InEnvelope(in Control control, Vector3 delta, float tolerance) =>
        delta.IsFinite() && Vector3.DistanceSquared(delta, Clamp(control, delta)) <= tolerance * tolerance + Slack;

    /// <summary>
    /// Expects finite values, which InEnvelope ensures in Codec beforehand, since comparisons with
    /// NaN are false and would report no breach.
    /// </summary>
    public static bool ValidNeighbors(RigAsset rig, ReadOnlySpan<Vector4> values, float tolerance)
    {
        foreach (ref readonly Neighbor pair in rig.neighbors.AsSpan())
        {
            Vector3 stretch = (values[pair.b] - values[pair.a]).AsVector3();
            Vector3 gap = rig.controls[pair.b].position - rig.controls[pair.a].position + stretch;
            if (Vector3.Dot(pair.restDirection, gap) < pair.minProjection - tolerance
                || gap.Length() > pair.maxLength + tolerance || stretch.Length() > pair.maxRelativeOffset + tolerance)
                return false;
        }
        return true;
    }

    /// <summary>Moves controls until neighbours hold together again.</summary>
    /// <param name="mobility">How readily each control gives way; if empty, all alike.</param>
    public static void Project(
        Control[] controls, Neighbor[] neighbors, Span<Vector4> values, ReadOnlySpan<float> mobility, int iterations, bool clamp)
    {
        for (int i = 0; i < iterations; i++)
        {
            if (clamp) ClampAll(controls, values);
            // Each pair sees what earlier pairs have already moved, so the order of the neighbours
            // affects the result.
            foreach (ref readonly Neighbor pair in neighbors.AsSpan())
            {
                Vector3 correction = Correction(pair, controls, values);
                if (correction.LengthSquared() < Settled) continue;
                float a = mobility.IsEmpty ? 1 : mobility[pair.a], b = mobility.IsEmpty ? 1 : mobility[pair.b];
                // Mobilities of 3 and 1 give a 0.75 of the correction and b 0.25. Two that are
                // nearly 0 share evenly, which avoids dividing by zero.
                float share = a + b <= EvenMobility ? .5f : a / (a + b);
                values[pair.a] -= new Vector4(correction * share, 0);
                values[pair.b] += new Vector4(correction * (1 - share), 0);
            }
        }
        // The box has the last word, even if that pulls neighbours slightly past their limits
        // again.
        if (clamp) ClampAll(controls, values);
    }

    /// <summary>
    /// The result is how far b should move relative to a. All three limits are measured on the same
    /// gap and summed, so a pair may need several rounds.
    /// </summary>
    static Vector3 Correction(in Neighbor pair, Control[] controls, ReadOnlySpan<Vector4> values)
    {
        Vector3 stretch = (values[pair.b] - values[pair.a]).AsVector3(), correction = Vector3.Zero;
        Vector3 gap = controls[pair.b].position - controls[pair.a].position + stretch;
        float ahead = Vector3.Dot(pair.restDirection, gap), length = gap.Length(), offset = stretch.Length();
        if (ahead < pair.minProjection) correction += pair.restDirection * (pair.minProjection - ahead);
        if (length > pair.maxLength) correction -= gap.Normalized() * (length - pair.maxLength);
        if (offset > pair.maxRelativeOffset) correction -= stretch.Normalized() * (offset - pair.maxRelativeOffset);
        return correction;
    }

    static void ClampAll(Control[] controls, Span<Vector4> values)
    {
        for (int i = 0; i < controls.Length; i++) values[i] = new Vector4(Clamp(controls[i], values[i].AsVector3()), 0);
    }
}
