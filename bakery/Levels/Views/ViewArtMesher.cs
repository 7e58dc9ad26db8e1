namespace Vantor.Bakery.Levels;

/// <summary>
/// Builds one painted layer of a view. Where a repeat ends the picture is mirrored, and near the road the layer fades out.
/// </summary>
public static class ViewArtMesher
{
    const int Rows = 8;
    const float RoadClear = 10f, RoadFade = 12f;

    /// <param name="Top">The height of the view's wall there.</param>
    /// <param name="Azimuth">Degrees to the right of the viewing direction.</param>
    readonly record struct Column(Vector3 Point, float Top, float Azimuth);

    /// <returns>By how much the picture's top edge rises above the wall, at most; minus infinity when nothing of it shows.</returns>
    public static float Build(ViewShape shape, ViewArt art, Mesh mesh)
    {
        var builder = new MeshBuilder();
        float clearance = 0f;
        if (art.aspect > 0f && art.width > 0.01f && Columns(shape, art) is { Count: > 0 } columns)
        {
            clearance = float.NegativeInfinity;
            foreach (Column column in columns)
            {
                float fade = FadeAt(shape, art, columns, column);
                if (fade > 0f) clearance = MathF.Max(clearance, TopRay(shape, art, column) - column.Top);
                AddColumn(shape, art, column, fade, builder);
            }
            ViewMesher.Panels(builder, columns.Count, submesh: 0);
        }
        builder.WriteTo(mesh);
        return clearance;
    }

    /// <summary>The picture's angular height: its angles across shrink with the cosine of its elevation.</summary>
    public static float Span(float width, float top, float aspect)
    {
        float span = aspect * width;
        for (int i = 0; i < 6; i++) span = aspect * width * MathF.Cos((top - span / 2f) * Maths.Deg2Rad);
        return span;
    }

    /// <summary>The width that gives a picture between two elevations.</summary>
    public static float WidthFor(float top, float bottom, float aspect) => aspect <= 0f
        ? 0f
        : MathF.Max(top - bottom, 0f) / (MathF.Max(MathF.Cos((top + bottom) / 2f * Maths.Deg2Rad), 0.2f) * aspect);

    /// <summary>0 on the road and close to it, 1 from a little further away.</summary>
    public static float RoadFadeAt(LevelGeometry road, Vector3 point) => road is not { SampleCount: > 0 }
        ? 1f
        : Maths.Clamp01((Vector2.Distance(road.Sample(road.NearestSample(point.XZ)).Plan, point.XZ) - RoadClear) / RoadFade);

    /// <summary>The far curve's points as seen from the eye, and one more wherever the picture turns.</summary>
    static List<Column> Columns(ViewShape shape, ViewArt art)
    {
        float Repeats(float azimuth) => (azimuth - art.offset) / art.width + 0.5f;

        List<Column> columns = [];
        var (curve, heights) = ViewMesher.Columns(shape);
        foreach (var (curved, height) in curve.Zip(heights))
        {
            Vector3 view = (curved - shape.eye).Flat;
            float away = view.Length(), inset = Math.Clamp(art.inset, 0f, MathF.Max(away - 1f, 0f));
            Vector3 f = shape.forward;
            var next = new Column(curved - view * (inset / MathF.Max(away, 0.01f)), shape.floorY + height,
                MathF.Atan2(f.Z * view.X - f.X * view.Z, f.X * view.X + f.Z * view.Z) * Maths.Rad2Deg);
            if (columns is [.., var last])
            {
                next = next with { Azimuth = last.Azimuth + Maths.DeltaAngle(last.Azimuth, next.Azimuth) };
                AddTurns(columns, last, next, Repeats(last.Azimuth), Repeats(next.Azimuth));
            }
            columns.Add(next);
        }
        return columns;
    }

    static void AddTurns(List<Column> columns, Column from, Column to, float u0, float u1)
    {
        if (MathF.Abs(u1 - u0) <= 1e-6f * MathF.Max(1f, MathF.Abs(u0))) return;
        int way = u1 > u0 ? 1 : -1;
        for (float turn = way > 0 ? MathF.Floor(u0) + 1f : MathF.Ceiling(u0) - 1f; (u1 - turn) * way > 0f; turn += way)
        {
            float t = Maths.Clamp01((turn - u0) / (u1 - u0));
            columns.Add(new Column(Vector3.Lerp(from.Point, to.Point, t), Maths.Lerp(from.Top, to.Top, t), Maths.Lerp(from.Azimuth, to.Azimuth, t)));
        }
    }

    static float FadeAt(ViewShape shape, ViewArt art, List<Column> columns, Column column)
    {
        float toSide = MathF.Min(MathF.Abs(column.Azimuth - columns[0].Azimuth), MathF.Abs(columns[^1].Azimuth - column.Azimuth));
        return MathF.Min(art.fadeSides > 0f ? toSide / art.fadeSides : 1f, RoadFadeAt(shape.road, column.Point));
    }

    static float AwayFrom(ViewShape shape, Column column) => MathF.Max(0.01f, (column.Point - shape.eye).Flat.Length());

    static float TopRay(ViewShape shape, ViewArt art, Column column) =>
        shape.eye.Y + MathF.Tan(art.top * Maths.Deg2Rad) * AwayFrom(shape, column);

    static void AddColumn(ViewShape shape, ViewArt art, Column column, float fade, MeshBuilder builder)
    {
        float span = Span(art.width, art.top, art.aspect), bottom = art.top - span, away = AwayFrom(shape, column);
        float low = MathF.Max(shape.floorY, shape.eye.Y + MathF.Tan(bottom * Maths.Deg2Rad) * away);
        float high = MathF.Max(low, MathF.Min(column.Top, TopRay(shape, art, column)));
        float u = 1f - MathF.Abs(Maths.Repeat((column.Azimuth - art.offset) / art.width + 0.5f, 2f) - 1f);
        Color32 colour = art.tint.WithAlpha(Maths.Clamp01(art.haze));
        for (int j = 0; j <= Rows; j++)
        {
            float y = Maths.Lerp(low, high, (float)j / Rows);
            float v = (MathF.Atan2(y - shape.eye.Y, away) * Maths.Rad2Deg - bottom) / span;
            float alpha = Maths.Clamp01(art.fadeTop > 0f ? MathF.Min(fade, (1f - v) / art.fadeTop) : fade);
            int vertex = builder.AddVertex(column.Point.WithY(y), null, new Vector2(u, v), colour);
            builder.SetUv(1, vertex, new Vector2(0f, alpha));
            builder.SetUv(2, vertex, new Vector4(0f, 0f, 0f, Maths.Clamp01(art.nightLights)));
        }
    }
}
