using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>One map for all windows of a car, whose sides share it: how far each place on the glass is from the nearest frame.</summary>
static class Glazing
{
    const int WidthToHeight = 4;

    /// <summary>From the middle of the windscreen to that of the rear window, and from the cabin's foot up to the roof.</summary>
    public static ChartFrame FrameOf(CabinShape cabin)
    {
        var chart = Chart.Cabin(cabin);
        return new ChartFrame(chart, Vector2.Zero, chart.FromText(3, 1));
    }

    /// <summary>0 on a frame, 1 where its shade ends.</summary>
    public static Texture PaintDistances(CarMesh shell, ChartFrame frame, WindowEdgeShadeSettings settings)
    {
        int width = settings.MapResolution, height = width / WidthToHeight;
        var edges = Edges(shell).Select(edge => (From: edge.From * frame.Size, To: edge.To * frame.Size)).ToArray();
        var map = new Texture(width, height, TextureFormat.R8) { Wrap = TextureWrap.Clamp };
        var texels = map.Edit<byte>();
        for (int i = 0; i < texels.Length; i++)
        {
            Vector2 place = frame.Size * new Vector2((i % width + .5f) / width, (i / width + .5f) / height);
            float distance = edges.Min(edge => CarLightGlowShapeUtility.PointSegmentDistance(place, edge.From, edge.To));
            texels[i] = Color32.ToByte(distance / settings.EdgeWidth);
        }
        return map;
    }

    /// <summary>Where the right half's panes end, except at the middle, where they run on to the left.</summary>
    static IEnumerable<(Vector2 From, Vector2 To)> Edges(CarMesh shell)
    {
        const float middle = .001f;
        var sides = new HashSet<(Vector2 From, Vector2 To)>();
        foreach (var triangle in shell[Layer.Glass].Chunk(3))
        {
            if (triangle[0].Uv.Z != 1 || triangle.Any(corner => corner.Position.X < -middle)) continue;
            for (int i = 0; i < 3; i++)
            {
                CarVertex from = triangle[i], to = triangle[(i + 1) % 3];
                if (Math.Max(from.Position.X, to.Position.X) > middle) sides.Add((from.Uv.AsVector2(), to.Uv.AsVector2()));
            }
        }
        return sides.Where(side => !sides.Contains((side.To, side.From)));
    }
}
