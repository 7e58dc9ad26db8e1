/*
 * Moves, turns and scales the map's root so that the wanted part of the road fills a given area of
 * the screen. FlyToOverview, FlyTo and Drag set targets; Tick eases towards them and Arrive jumps
 * there, both through Advance. Advance measures the screen area in the world, asks Frame for the
 * scale at which the whole road fits, and multiplies it by the zoom. A focusReach above 0 tells it
 * to zoom in on a stretch. New targets show once Tick or Arrive has run.
 */
namespace Vantor.UI.Race;

/// <summary>Holds a run's map before a camera that stands still, so that it seems to fly over it: whole, or close on one stretch.</summary>
public sealed class RunMapFlight(RunMap map, Camera camera, UiRect mapArea)
{
    const float OverviewFill = 0.9f, CornerFill = 0.4f, FlySharpness = 5f, MinFocusZoom = 1.8f, MaxFocusZoom = 4f;
    const float OverviewTilt = 28f, FocusTilt = 52f, MinTilt = -10f, MaxTilt = 62f, DragYawPerPixel = 0.28f, DragTiltPerPixel = 0.12f;
    const int FitYawSteps = 36;

    Vector3 focusPoint, focusPointTarget;
    float zoomTarget = 1f, yawTarget, tiltTarget;

    /// <summary>The radius of the stretch in focus; 0 in the overview.</summary>
    float focusReach;

    /// <summary>The map's area on the screen, as it lies in the world at the depth of the map.</summary>
    readonly record struct Window(Vector3 Anchor, Vector2 HalfSize);

    public float Yaw { get; private set; }
    public float Tilt { get; private set; }
    public float Zoom { get; private set; } = 1f;
    public bool Dragging { get; private set; }

    public void FlyToOverview()
    {
        zoomTarget = 1f;
        // Tells Advance to aim at the middle of the road again, which it finds anew for each
        // angle.
        focusReach = 0f;
        tiltTarget = OverviewTilt;
        yawTarget = BestFitYaw();
        map.SetFocusRange(0f, 1f);
    }

    /// <summary>Turns the map so that the stretch runs away from the viewer.</summary>
    public void FlyTo(int firstSample, int lastSample)
    {
        // Last is held at or after first, so a reversed range shrinks to one sample and the list
        // of points is not empty.
        int end = map.SampleCount - 1, first = Math.Clamp(firstSample, 0, end), last = Math.Clamp(lastSample, first, end);
        Vector3[] points = [.. Enumerable.Range(first, last - first + 1).Select(map.SamplePoint)];
        focusPointTarget = points.Aggregate(Vector3.Add) / points.Length;
        // The floor keeps a single point from giving 0, which would mean the overview.
        focusReach = MathF.Max(points.Max(point => RunLineMeshBuilder.Flat(point - focusPointTarget)), 0.01f);
        tiltTarget = FocusTilt;
        // A stretch that ends where it began has no heading, so the map keeps the yaw it was
        // turning to.
        if ((points[^1] - points[0]).Flat is var along && along.LengthSquared() > 1e-8f) yawTarget = -Turn.Heading(along) - 180f;
        // Sample indices become shares of the run, as the ribbon's vertices carry them: sample 50
        // of 201 is 0.25.
        map.SetFocusRange(first / MathF.Max(end, 1f), last / MathF.Max(end, 1f));
    }

    /// <summary>
    /// Starts from the yaw now seen, which drops what is left of a turn still under way.
    /// </summary>
    public void BeginDrag() => (Dragging, yawTarget) = (true, Yaw);

    public void Drag(Vector2 pixels)
    {
        if (!Dragging) return;
        // 100 pixels along X take 28 degrees off the yaw; along Y they take 12 off the tilt,
        // within its limits.
        yawTarget -= DragYawPerPixel * pixels.X;
        tiltTarget = Maths.Clamp(tiltTarget - DragTiltPerPixel * pixels.Y, MinTilt, MaxTilt);
    }

    public void EndDrag() => Dragging = false;

    public void Arrive() => Advance(share: 1f);

    public void Tick(float dt) => Advance(Smooth.Factor(FlySharpness, dt));

    void Advance(float share)
    {
        // While dragging the full share is used, so the map follows the pointer without lag.
        Yaw = Maths.Repeat(Maths.LerpAngle(Yaw, yawTarget, Dragging ? 1f : share), 360f);
        Tilt = Maths.Lerp(Tilt, tiltTarget, Dragging ? 1f : share);
        // Without a window the angles still move on, but zoom and pose wait for a later call.
        if (MeasureWindow() is not { } window) return;

        Quaternion rotation = ModelRotation(Yaw, Tilt);
        float fit = Frame(rotation, window, out Vector3 middle), room = MathF.Min(window.HalfSize.X, window.HalfSize.Y) * CornerFill;
        // Chooses the zoom at which the stretch's radius fills the room. With a room of 0.2 and a
        // fit of 1, a radius of 0.08 gives 2.5, while 0.2 would give 1 and is raised to 1.8.
        if (focusReach > 0f) zoomTarget = Maths.Clamp(room / (fit * focusReach), MinFocusZoom, MaxFocusZoom);
        else focusPointTarget = middle;
        // Eases by ratio and not by difference, so zooming in and out feel alike: half the way
        // from 1 to 4 is 2.
        Zoom *= MathF.Pow(zoomTarget / Zoom, share);
        focusPoint = Vector3.Lerp(focusPoint, focusPointTarget, share);

        float scale = fit * Zoom;
        // The scale is meant for the world, so the parent's own is divided out. Reading X alone
        // takes the parent to be scaled evenly.
        map.Root.LocalScale = new Vector3(scale / MathF.Max(map.Root.Parent!.Scale.X, 0.0001f));
        // Sets the root back by the turned and scaled focus point, which puts that point on the
        // window's anchor.
        map.Root.SetPose(window.Anchor - rotation * (focusPoint * scale), rotation);
        map.SetZoom(Zoom);
    }

    /// <summary>
    /// Yaw turns the model about its upright axis first, counted from the camera's heading; the
    /// tilt then leans it about the camera's right.
    /// </summary>
    Quaternion ModelRotation(float yaw, float tilt) =>
        Turn.About(camera.Node.Right, -tilt) * Turn.AboutUp(Turn.Heading(camera.Node.Forward) + 180f + yaw);

    Window? MeasureWindow()
    {
        (Rect area, Rect pixels, Node lens) = (mapArea.ScreenRect, camera.PixelRect, camera.Node);
        if (area.Width < 1f || area.Height < 1f || pixels.Width < 1f) return null;
        float depth = MathF.Max(Vector3.Dot(map.Root.Parent!.Position - lens.Position, lens.Forward), 0.1f);
        // At this depth the picture is 2 * depth * tan(half the angle) high. With 60 degrees, a
        // depth of 2 and 1000 pixels, one pixel is about 0.0023 units.
        float unitsPerPixel = 2f * depth * MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad) / pixels.Height;
        Vector2 offCentre = (area.Center - pixels.Center) * unitsPerPixel;
        return new(lens.Position + lens.DirectionToWorld(new Vector3(offCentre, depth)), area.Size / 2f * unitsPerPixel);
    }

    /// <returns>The scale at which the whole road fits the window.</returns>
    /// <param name="middle">The point of the model that then lies in the window's middle.</param>
    float Frame(Quaternion rotation, Window window, out Vector3 middle)
    {
        // Measures the outline along the camera's own axes and drops the depth, so perspective
        // within the model is not counted.
        Quaternion toView = camera.Node.Rotation.Inverted() * rotation;
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (Vector3 point in map.Outline)
        {
            Vector2 seen = (toView * point).XY;
            (min, max) = (Vector2.Min(min, seen), Vector2.Max(max, seen));
        }
        middle = toView.Inverted() * new Vector3((min + max) / 2f, 0f);
        // The outline follows the middle of the road, so a line width is added on each side for
        // the road itself. OverviewFill then leaves a margin.
        Vector2 scales = window.HalfSize / ((max - min) / 2f + new Vector2(TrackPreviewMeshBuilder.DefaultLineWidth));
        return MathF.Min(scales.X, scales.Y) * OverviewFill;
    }

    /// <summary>
    /// Tries 36 headings, 10 degrees apart, at the overview's tilt, and takes the one that allows
    /// the largest scale. Without a window the present yaw stays.
    /// </summary>
    float BestFitYaw()
    {
        if (MeasureWindow() is not { } window) return Yaw;
        (float best, float largest) = (Yaw, 0f);
        for (int step = 0; step < FitYawSteps; step++)
        {
            float yaw = 360f * step / FitYawSteps, scale = Frame(ModelRotation(yaw, OverviewTilt), window, out _);
            // A heading must be better by more than 0.1%, so among near equals the first one stays
            // and rounding does not decide.
            if (scale > largest * 1.001f) (best, largest) = (yaw, scale);
        }
        return best;
    }
}
