/*
 * Turns each view read from a level's text into stored level data, and that data into the
 * world-space shape its meshes are built from. Add converts the far curve from angles and
 * distances into offsets from the eye, and for water appends a lake to the level. ShapeOf works
 * from the stored view alone, so it can be called again later. Lake, near shore and mesh all take
 * the far curve from ViewMesher.Densify, which keeps them on the same line.
 */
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
        // point.X is an angle in degrees off straight ahead and point.Y a distance: (30, 200)
        // becomes lateral 100 and along about 173.
        view.points = [.. read.Far.Select(point =>
        {
            var (outwards, ahead) = MathF.SinCos(point.X * Maths.Deg2Rad);
            return new ViewPoint { along = ahead * point.Y, lateral = outwards * point.Y, height = read.Height };
        })];
        view.layers = [.. read.Layers];
        if (read.Water is { } kind)
        {
            ViewShape shape = ShapeOf(layout, view);
            // The near line runs forwards and the far curve backwards, so that together they close
            // into one ring.
            data.waters.Add(new WaterBody
            {
                name = view.name,
                kind = kind,
                level = view.floor,
                outline = [.. shape.wallLine.Select(point => point.XZ), .. ViewMesher.Densify(shape).Points.Select(point => point.XZ).Reverse()],
                distant = true,
            });
            // Read after the lake is added, so it is the lake's index plus one, and 0 is left to
            // mean no water; ShapeOf takes the one off again.
            view.floorWater = data.waters.Count;
        }
        data.views.Add(view);
    }

    public static ViewShape ShapeOf(LevelLayout layout, LevelView view)
    {
        RoadSample road = layout.Geometry.Sample(layout.SampleAt(view.eyeAlong));
        Vector3 outward = road.right.Flat * view.side, eye = layout.Point(view.eyeAlong) + outward * view.eyeLateral + Vector3.Up * view.eyeHeight;
        Vector3[] control = [.. view.points.Select(point => eye + road.forward.Flat * point.along + outward * point.lateral)];
        var shape = new ViewShape
        {
            control = control,
            heights = [.. view.points.Select(point => point.height)],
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
        // Comes last because NearShore densifies the shape, which needs its control points,
        // heights and eye.
        shape.wallLine = view.near > 0f ? NearShore(shape, view.near) : RoadsideLine(layout, view);
        return shape;
    }

    /// <summary>A wavy line before the far curve, which it meets at both ends.</summary>
    static Vector3[] NearShore(ViewShape shape, float near)
    {
        const float waveLength = 90f, waves = 0.3f, leastDepth = 0.05f;
        Vector3[] far = ViewMesher.Densify(shape).Points;
        return [.. far.Select((point, i) =>
        {
            float t = 2f * i / (far.Length - 1f) - 1f, away = Vector3.Distance(shape.eye.Flat, point);
            float wave = 1f + waves * (Noise.Perlin(point.X / waveLength, point.Z / waveLength) - 0.5f);
            // The share of the way from the far point to the eye. With near 100 and away 400 it is
            // 0.75 in the middle of the curve, before the wave, and the root brings it to 0 at
            // both ends; there, and where near exceeds away, leastDepth still leaves a twentieth.
            float depth = MathF.Max(0f, 1f - near / away) * MathF.Sqrt(1f - t * t) * wave;
            return Vector3.Lerp(point, shape.eye.Flat, MathF.Max(leastDepth, depth));
        })];
    }

    /// <summary>
    /// Only the two ends of the view's range, each at the road's edge on the view's side;
    /// ViewMesher.Floor spreads more points between them.
    /// </summary>
    static Vector3[] RoadsideLine(LevelLayout layout, LevelView view)
    {
        var (start, end) = layout.Range(view.startNode, view.startOffset, view.endNode, view.endOffset);
        return [.. new[] { start, end }.Select(along =>
        {
            int sample = layout.SampleAt(along);
            return layout.Point(along) + layout.Geometry.Sample(sample).right * (view.side * layout.Geometry.Edge(sample, view.side));
        })];
    }

    static ViewArt ArtOf(ViewLayer layer)
    {
        // Without a material or picture the aspect becomes 0. A texture 1024 wide and 512 high
        // gives 512 / 2 / 1024 = 0.25.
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
