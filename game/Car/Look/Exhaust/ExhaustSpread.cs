using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Draws a design's outer tips inwards, until they are on the flat of the bumper and clear of the tyres.</summary>
public static class ExhaustSpread
{
    public const float CornerMinX = 0.3f, SideMargin = 0.05f, FlatDepth = 0.06f, MaxSlide = 0.15f, TyreHalfWidthPerRadius = 0.6f;

    const float SmallestSlide = 0.005f;

    /// <summary>Each outlet moves whole, so that round pipes stay round. Answers by how much the outer ones did.</summary>
    public static float Apply(CarController_V2 car, ExhaustMount mount, Node instance, ExhaustTipSet? tipSet)
    {
        float slide = instance == null ? 0 : Slide(car, mount, tipSet);
        if (slide == 0) return 0;

        Node[] outlets = [.. instance!.Children.ToArray().Where(child => child.Get<MeshRenderer>() != null)];
        Vector3 ShiftOf(Node outlet) => Vector3.Right * (Map(outlet.LocalPosition.X, slide) - outlet.LocalPosition.X);
        for (int i = 0; i < tipSet!.TipCount && outlets.Length > 0; i++)
        {
            float x = tipSet.Tips[i].localPosition.X;
            Vector3 shift = ShiftOf(outlets.MinBy(outlet => Math.Abs(outlet.LocalPosition.X - x))!);
            tipSet.Tips[i].localPosition += shift;
            tipSet.TipAnchors.ElementAtOrDefault(i)?.LocalPosition += shift;
        }
        foreach (Node outlet in outlets) outlet.LocalPosition += ShiftOf(outlet);
        return slide;
    }

    /// <summary>In whole millimetres, and never outwards.</summary>
    public static float Slide(CarController_V2 car, ExhaustMount mount, ExhaustTipSet? tipSet)
    {
        if (car == null || mount is not { HasRearProfile: true } || tipSet is not { TipCount: > 0 }) return 0;
        Quaternion turn = Turn.Euler(mount.LocalEulerAngles);
        float? extent = tipSet.Tips
            .Where(tip => ExhaustSeat.IsLevel(turn * tip.localDirection) && Math.Abs(tip.localPosition.X) >= CornerMinX)
            .Max(tip => (float?)(Math.Abs(tip.localPosition.X) + tip.Reach));
        float slide = UsableHalfWidth(car, mount) - SideMargin - extent ?? 0;
        return slide > -SmallestSlide ? 0 : MathF.Round(Math.Max(slide, -MaxSlide), 3);
    }

    public static float UsableHalfWidth(CarController_V2 car, ExhaustMount mount)
    {
        float flat = mount.FlatRearHalfWidth(FlatDepth);
        return ExhaustMount.RearWheelOf(car) is var (hub, radius)
            ? Math.Min(flat, Math.Abs(hub.X) - TyreHalfWidthPerRadius * radius)
            : flat;
    }

    /// <summary>The corners slide, and the middle shrinks to make room for them.</summary>
    public static float Map(float x, float slide) => Math.Abs(x) >= CornerMinX ? x + slide * Math.Sign(x) : x * (slide / CornerMinX + 1);
}
