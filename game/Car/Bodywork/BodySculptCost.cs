/*
 * Turns a body shape into a share from 0 to 1 and that share into a price. Deviation01 compares
 * how far the controls have moved with how far they can reach, weighting each by the surface it
 * drives; Charge then prices the step from one share to another. SurfaceDrive keeps its result for
 * the last asset, and a game reset clears it.
 */
using Vantor.BodySculpt;
using Control = Vantor.BodySculpt.Control;

namespace Vantor.Car;

/// <summary>Measures how far a body has been taken from stock, and what going further costs.</summary>
public static class BodySculptCost
{
    /// <summary>Silver for the whole way.</summary>
    public const int FullPrice = 17500;
    public const int PriceStep = 50;

    /// <summary>Of the measure. A car that was measured by another is not charged for the shape that it has.</summary>
    public const int MeasureVersion = 2;

    const float LeastReach = 1e-6f;

    static EditAsset? weightedAsset;
    static float[]? weights;

    static BodySculptCost() => GameLoop.Resetting += static () => (weightedAsset, weights) = (null, null);

    /// <summary>
    /// A single control with a reach of 0.1 that moved 0.05 along one axis gives 0.5. The three
    /// axes are summed but reach is counted once per control, so the ratio can pass 1 and is
    /// clamped. Without a usable surface every control weighs 1.
    /// </summary>
    public static float Deviation01(State state, EditAsset asset)
    {
        if (state?.Rig?.controls is not { Length: > 0 } controls) return 0;
        float[]? drive = SurfaceDrive(asset, state.Rig);
        float sum = 0, total = 0;
        for (int i = 0; i < controls.Length; i++)
        {
            float weight = drive?[i] ?? 1;
            Vector3 moved = state.Get(i), negative = controls[i].negativeRadius, positive = controls[i].positiveRadius;
            for (int axis = 0; axis < 3; axis++) sum += weight * AxisShare(moved[axis], negative[axis], positive[axis]);
            total += weight * Reach(controls[i]);
        }
        return total <= LeastReach ? 0 : Maths.Clamp01(sum / total);
    }

    /// <summary>How much surface each control moves.</summary>
    public static float[]? SurfaceDrive(EditAsset asset, RigAsset rig)
    {
        if (asset is not { vertices.Length: > 0, triangles.Length: > 0 }) return null;
        // The stored array itself is handed out, so callers must only read it. It is matched by
        // asset alone, whatever rig is passed.
        if (asset == weightedAsset && weights != null) return weights;

        float[] areas = new float[asset.vertices.Length], drive = new float[RigAsset.Capacity];
        foreach (ref readonly ProxyTriangle triangle in asset.triangles.AsSpan())
        {
            Vector3 a = asset.vertices[triangle.a].position;
            Vector3 b = asset.vertices[triangle.b].position, c = asset.vertices[triangle.c].position;
            // The cross product's length is twice the triangle's area, so a sixth of it gives each
            // corner a third of the area.
            float third = Vector3.Cross(b - a, c - a).Length() / 6;
            areas[triangle.a] += third;
            areas[triangle.b] += third;
            areas[triangle.c] += third;
        }
        for (int i = 0; i < areas.Length; i++)
        {
            ref readonly Influence influence = ref asset.vertices[i].influence;
            // A vertex shares its area among its controls by influence weight, and the sums are
            // indexed by control id.
            for (int slot = 0; slot < (int)rig.influences; slot++) drive[influence.Id(slot)] += areas[i] * influence.weights[slot];
        }
        (weightedAsset, weights) = (asset, drive);
        return drive;
    }

    public static float Reach(in Control control) => Math.Max(control.negativeRadius.Largest, control.positiveRadius.Largest);

    /// <summary>
    /// Movement past the radius on its own side earns nothing more: -0.3 against a negative radius
    /// of 0.2 counts as 0.2.
    /// </summary>
    public static float AxisShare(float moved, float negativeRadius, float positiveRadius) =>
        Math.Min(Math.Abs(moved), Math.Abs(moved < 0 ? negativeRadius : positiveRadius));

    /// <summary>In Silver. What was paid for once stays paid.</summary>
    public static int Charge(float paidUpTo01, float target01)
    {
        float further = Maths.Clamp01(target01) - Maths.Clamp01(paidUpTo01);
        // Going from 0.2 to 0.5 costs 0.3 * 17500 = 5250. A step of 0.001 would round to 0, so
        // PriceStep is the least charge, and going back towards stock is free.
        return further <= 0 ? 0 : Math.Max(PriceStep, Maths.RoundToInt(further * FullPrice / PriceStep) * PriceStep);
    }
}
