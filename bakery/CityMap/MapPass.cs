namespace Vantor.Bakery.CityMap;

/// <summary>A track's true centre line, point for point, scaled and turned into plan space.</summary>
public sealed class MapPass
{
    public MapPass(MapPlan.Pass plan, TrackDefinition track)
    {
        (Plan, Track) = (plan, track);
        var box = Bounds.Around([.. track.racedCenterline]);
        Vector3 origin = box.Center.WithY(box.Min.Y), stretch = new(plan.scale, plan.rise, plan.scale);
        Quaternion turn = Turn.AboutUp(plan.turn);
        Vector3 foot = plan.at.AtHeight(plan.foot);
        Line = [.. track.racedCenterline.Select(point => foot + Vector3.Transform((point - origin) * stretch, turn))];
    }

    public MapPlan.Pass Plan { get; }
    public TrackDefinition Track { get; }
    public Vector3[] Line { get; }

    /// <summary>A place beside the road at the track's garage, on the side away from the camera.</summary>
    public Vector3 BehindGarage(float metres)
    {
        int at = Math.Max(Track.garageControlPointIndex, 1);
        Vector2 aside = (Line[at + 1] - Line[at - 1]).XZ.Normalized().Perpendicular;
        return Line[at] + (aside * Maths.Sign(aside.Y) * metres).AtHeight(0f);
    }
}
