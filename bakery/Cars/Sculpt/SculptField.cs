using Vantor.BodySculpt;
using Control = Vantor.BodySculpt.Control;

namespace Vantor.Bakery.Cars;

/// <summary>
/// How strongly each control pulls at any place in space. It depends on the place alone and changes smoothly with it, so whatever
/// touches before a pull touches after it, in every version of the car.
/// </summary>
public sealed class SculptField(Control[] controls, Vector3[] around)
{
    const int Most = 4;
    const float FullPull = 1.1f, GradientStep = .003f;

    /// <summary>
    /// For the normals, a pull's growth is evened out over so many metres to each side. It has kinks, and a shade would end in a zigzag there.
    /// </summary>
    const float ShadingStep = .12f;

    public readonly record struct Pull(Influence Influence, Vector4 Along, Vector4 Across);

    public Influence At(Vector3 place)
    {
        Span<float> weights = stackalloc float[RigAsset.Capacity];
        return Strongest(place, weights);
    }

    /// <summary>The pull, and how it grows along the two directions of a surface.</summary>
    public Pull At(Vector3 place, Vector3 normal)
    {
        var influence = At(place);
        if (influence.weights == Vector4.Zero) return default;
        var (along, across) = SurfaceFrame.Of(normal);
        return new Pull(influence, Growth(influence, place, along, ShadingStep), Growth(influence, place, across, ShadingStep));
    }

    public Vector4 Growth(in Influence influence, Vector3 place, Vector3 direction, float step = GradientStep)
    {
        Span<float> ahead = stackalloc float[RigAsset.Capacity], behind = stackalloc float[RigAsset.Capacity];
        Strongest(place + direction * step, ahead);
        Strongest(place - direction * step, behind);
        Vector4 growth = default;
        for (int slot = 0; slot < Most; slot++)
        {
            int id = influence.Id(slot);
            if (influence.weights[slot] > 0) growth[slot] = (ahead[id] - behind[id]) / (2 * step);
        }
        return growth;
    }

    /// <summary>
    /// The four strongest, each less by what the fifth has: where two change places both are at nothing, so nothing jumps.
    /// </summary>
    /// <param name="all">Receives the weight of every control.</param>
    Influence Strongest(Vector3 place, Span<float> all)
    {
        all.Clear();
        Span<int> best = stackalloc int[Most + 1];
        int found = 0;
        for (int i = 0; i < controls.Length; i++)
        {
            float squared = ((place - controls[i].position) / around[i]).LengthSquared();
            if (squared >= 1) continue;
            float kernel = (1 - squared) * (1 - squared);
            all[i] = kernel;
            int at = found;
            while (at > 0 && all[best[at - 1]] < kernel) at--;
            if (at == best.Length) continue;
            found = Math.Min(found + 1, best.Length);
            for (int next = found - 1; next > at; next--) best[next] = best[next - 1];
            best[at] = i;
        }

        float rest = found > Most ? all[best[Most]] : 0, sum = 0;
        for (int slot = 0; slot < Math.Min(found, Most); slot++) sum += all[best[slot]] - rest;
        float share = sum <= 0 ? 0 : Maths.SmoothStep(Maths.Clamp01(sum / FullPull)) / sum;
        Influence influence = default;
        for (int slot = 0; slot < Math.Min(found, Most); slot++)
        {
            influence.ids[slot] = best[slot];
            influence.weights[slot] = (all[best[slot]] - rest) * share;
        }
        all.Clear();
        for (int slot = 0; slot < Most; slot++) all[influence.Id(slot)] += influence.weights[slot];
        return influence;
    }
}
