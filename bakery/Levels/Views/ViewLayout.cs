namespace Vantor.Bakery.Levels;

/// <summary>Lays the views of a level text into its land, and prepares them for their meshers.</summary>
public static class ViewLayout
{
    /// <summary>A texture holds a picture above its lights.</summary>
    const float PicturesInTexture = 2f;

    public const float EyeHeight = 2.2f;

    /// <summary>Adds the view, and for one with water the lake in whose hollow it lies.</summary>
    public static void Add(LevelLayout layout, LevelSource.View read)
    {
        LevelData data = layout.Data;
        LevelView view = read.Data;
        Vector3 eye = layout.Point(layout.Along(read.Eye));
        (view.eyeAlong, view.eyeHeight, view.floor) = (layout.Along(read.Eye), EyeHeight, eye.Y - read.Below);
        view.points = [.. read.Far.Select(point =>
        {
            var (outwards, ahead) = MathF.SinCos(point.X * Maths.Deg2Rad);
            return new ViewPoint { along = ahead * point.Y, lateral = outwards * point.Y, height = read.Height };
        })];
        view.layers = [.. read.Layers];
        if (read.Water is { } kind)
        {
            ViewShape shape = ShapeOf(layout, view);
            data.waters.Add(new WaterBody
            {
                name = view.name,
                kind = kind,
                level = view.floor,
                outline = [.. shape.wallLine.Select(point => point.XZ), .. ViewMesher.Densify(shape).Points.Select(point => point.XZ).Reverse()],
                distant = true,
            });
            view.floorWater = data.waters.Count;
        }
        data.views.Add(view);
    }

    public static ViewShape ShapeOf(LevelLayout layout, LevelView view)
    {
        RoadSample road = layout.Geometry.Sample(layout.SampleAt(view.eyeAlong));
        Vector3 outward = road.right.Flat * view.side, eye = layout.Point(view.eyeAlong) + outward * view.eyeLateral + Vector3.Up * view.eyeHeight;
        Vector3[] control = [.. view.points.Select(point => eye + road.forward.Flat * point.along + outward * point.lateral)];
        return new ViewShape
        {
            control = control,
            heights = [.. view.points.Select(point => point.height)],
            wallLine = NearLine(layout, view, control, eye),
            floorY = view.floor,
            floorWater = view.floorWater > 0,
            floorKind = view.floorWater > 0 ? layout.Data.waters[view.floorWater - 1].kind : 0,
            wall = view.wallColor,
            floor = view.floorColor,
            road = view.roadFade ? layout.Geometry : null,
            eye = eye,
            forward = (control[control.Length / 2] - eye).Flat.Normalized(),
            layers = [.. (view.layers ?? []).Select(ArtOf)],
        };
    }

    /// <summary>Where the floor begins: before the far curve's own points, or at the roadside's edge.</summary>
    static Vector3[] NearLine(LevelLayout layout, LevelView view, Vector3[] control, Vector3 eye)
    {
        const float leastDepth = 0.4f;
        if (view.near > 0f)
            return [.. control.Select(point => Vector3.Lerp(eye, point, MathF.Min(view.near / Vector3.Distance(eye, point), 1f - leastDepth)))];
        var (start, end) = layout.Range(view.startNode, view.startOffset, view.endNode, view.endOffset);
        return [.. new[] { start, end }.Select(along =>
        {
            int sample = layout.SampleAt(along);
            return layout.Point(along) + layout.Geometry.Sample(sample).right * (view.side * layout.Geometry.Edge(sample, view.side));
        })];
    }

    static ViewArt ArtOf(ViewLayer layer)
    {
        var picture = layer.material?.Properties.GetTexture("_Picture");
        return new ViewArt
        {
            top = layer.top,
            width = layer.width,
            offset = layer.offset,
            inset = layer.inset,
            fadeSides = layer.fadeSides,
            fadeTop = layer.fadeTop,
            haze = layer.haze,
            aspect = picture == null ? 0f : picture.Height / PicturesInTexture / picture.Width,
            tint = layer.tint,
            nightLights = layer.nightLights,
        };
    }
}
