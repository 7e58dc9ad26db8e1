namespace Vantor.Car.Look;

// From the art of a rim to the tyre that fits it. Lengths are metres in the world.
public sealed partial class CarTireVisuals
{
    // Half a millimetre inside what the mesh builder accepts.
    const float MinSectionMm = 80.5f, MaxSectionMm = 499.5f, MinOpeningMm = 50.5f, MaxOpeningMm = 1199.5f;
    const float MinBeadMm = 20.5f, MaxBeadMm = 599.5f, MaxOuterMm = 1799.5f, MinSidewallSpanMm = 20.5f;

    const float LipSliceFraction = 0.15f, DualGapFraction = 0.08f;    // of a rim's width
    const float MmPerMetre = 1000;

    /// <param name="FitScale">By how much the tyre is built too large or small, to stay within the builder's limits.</param>
    /// <param name="DualOffset">From the rim's middle to that of each twin tyre; 0 for a single one.</param>
    sealed record AxleTire(TireSpec Spec, TireFitment Fitment, float FitScale, float DualOffset);

    /// <param name="WidthScale">How much wider a stance has drawn it than its size accounts for.</param>
    sealed record RimMeasure(float Opening, float Bead, float AxialCentre, float WidthScale);

    AxleTire? FitAxle(bool front, bool dual)
    {
        var rim = slots.Where(slot => slot.Front == front).Select(MeasureRim).FirstOrDefault(measure => measure != null);
        if (rim == null) return null;

        float bead = dual ? rim.Bead * (1 - DualGapFraction) / 2 : rim.Bead;
        float section = bead * Settings.WidthScaleFor(front), aspect = Settings.AspectFor(front);
        float profileScale = definition?.TireProfileScaleFor(front) ?? 1;
        float sidewall = profileScale * rim.Bead * StanceTuning.DefaultWheelWidth / rim.WidthScale * aspect / 100;
        float outer = rim.Opening + 2 * sidewall, fitScale = ResolveFitScale(rim.Opening, outer, bead, section, sidewall);
        if (!(fitScale > 0)) return null;

        float builtMm = fitScale * MmPerMetre, shownMm = MmPerMetre / Math.Max(Node.Scale.X, 0.0001f);
        var spec = new TireSpec
        {
            SectionWidthMm = section * builtMm,
            AspectRatioPercent = Maths.Clamp(aspect, 10, 100),
            RimDiameterInches = Maths.Clamp(rim.Opening * builtMm / TireMath.MmPerInch, 8, 30),
            RimWidthInches = Maths.Clamp(bead * builtMm / TireMath.MmPerInch, 2, 18),
            OpeningDiameterOverrideMm = rim.Opening * builtMm,
            BeadWidthOverrideMm = bead * builtMm,
            OuterDiameterOverrideMm = outer * builtMm,
        };
        var fitment = new TireFitment(section * shownMm, sidewall * 100 / Math.Max(section, 0.0001f),
            rim.Opening * shownMm / TireMath.MmPerInch, outer * shownMm, rim.AxialCentre, Measured: true);
        return new AxleTire(spec, fitment, fitScale, (rim.Bead - bead) / 2);
    }

    /// <summary>The factor nearest to 1 that brings every measure within its limits, or 0 if there is none.</summary>
    static float ResolveFitScale(float opening, float outer, float bead, float section, float sidewall)
    {
        if (!(opening > 0 && bead > 0 && section > 0 && sidewall > 0)) return 0;
        float low = new[] { MinSectionMm / section, MinSidewallSpanMm / (2 * sidewall), MinBeadMm / bead, MinOpeningMm / opening }.Max();
        float high = new[] { MaxSectionMm / section, MaxBeadMm / bead, MaxOuterMm / outer, MaxOpeningMm / opening }.Min();
        return low > high ? 0 : Maths.Clamp(MmPerMetre, low, high) / MmPerMetre;
    }

    RimMeasure? MeasureRim(Slot slot)
    {
        Node anchor = slot.Wheel.Anchor;
        float radius = 0, start = float.MaxValue, end = float.MinValue;
        foreach (var art in ArtOf(slot.Wheel))
        {
            if (art.Mesh == null || !art.Enabled || !art.Node.IsActiveInTree || art.Node == slot.Tire || art.Node == slot.Twin) continue;

            // By way of the world, rounding would tell two equal axles apart.
            Matrix4x4 toAnchor = Matrix4x4.Identity;
            for (Node node = art.Node; node != anchor; node = node.Parent!) toAnchor *= node.LocalToParent;
            Bounds box = art.Mesh.Bounds.Transformed(toAnchor);
            radius = Math.Max(radius, LipRadius(art.Mesh, toAnchor, box) ?? Math.Max(box.Extents.Y, box.Extents.Z));
            (start, end) = (Math.Min(start, box.Min.X), Math.Max(end, box.Max.X));
        }
        Vector3 scale = Vector3.Abs(anchor.Scale);
        float opening = 2 * radius * scale.Y * (1 - TireTuning.RimBiteFraction), bead = (end - start) * scale.X;
        return opening > 0 && bead > 0 ? new RimMeasure(opening, bead, (start + end) / 2, MeasureRimWidthScale(slot.Wheel)) : null;
    }

    /// <summary>The smaller of a rim's two ends.</summary>
    static float? LipRadius(Mesh mesh, Matrix4x4 toAnchor, Bounds box)
    {
        float slice = box.Size.X * LipSliceFraction, inner = 0, outer = 0;
        foreach (Vector3 vertex in mesh.ReadPositions())
        {
            Vector3 point = Vector3.Transform(vertex, toAnchor);
            if (point.X <= box.Min.X + slice) inner = Math.Max(inner, point.WithX(0).Length());
            if (point.X >= box.Max.X - slice) outer = Math.Max(outer, point.WithX(0).Length());
        }
        return slice > 0 && Math.Min(inner, outer) is > 0 and var radius ? radius : null;
    }

    float MeasureRimWidthScale(WheelController wheel)
    {
        if (!Node.TryGet(out CarVisualStanceState? stance) || !stance.TryGetWheelPose(wheel, out _, out _, out Node? rim, out Vector3 rest))
            return 1;
        int wide = CarVisualCustomizationApplicator.ResolveWidthAxis(rim, wheel.Anchor);
        Vector3 growth = Vector3.Abs(rim.LocalScale / rest);
        float widening = growth[wide] / growth[(wide + 1) % 3];
        return TireMath.InRange(widening, 0.001f, 1e6f) ? widening : 1;
    }
}
