/*
 * Builds a fan of soft rays round a faint core, and moves it by changing only the alpha and the
 * node's rotation. Show stores the colour and start time, from which OnFrame works out the fade-in
 * and the turn. Add places all vertices by angle and radius from the rect's centre.
 */
namespace Vantor.UI.Widgets;

/// <summary>Soft rays that turn and breathe behind a reward.</summary>
public sealed class UiSoftRays : Graphic
{
    const int CoreSegments = 24;
    const float CoreRadius = 0.55f;
    /// <summary>
    /// One entry for each ring along a ray: share of its length, share of its width, and alpha. The
    /// alpha is zero at both ends, so a ray has no hard edge. The arrays must keep equal lengths.
    /// </summary>
    static readonly float[] RingRadius = [0.3f, 0.45f, 0.7f, 1f], RingWidth = [0.35f, 0.55f, 0.8f, 1f], RingAlpha = [0f, 1f, 0.4f, 0f];
    static readonly float[] AcrossOffset = [-1f, -0.66f, -0.33f, 0f, 0.33f, 0.66f, 1f];
    static readonly float[] AcrossWeight = [0f, 0.27f, 0.75f, 1f, 0.75f, 0.27f, 0f];

    [Authored] int rayCount = 12;
    [Authored] float halfWidthDegrees = 6f, peakAlpha = 0.2f, coreAlpha = 0.18f;
    [Authored] float degreesPerSecond = 9f, breathe = 0.16f, breatheSpeed = 1.1f, fadeInSeconds = 0.35f;

    float shownAt;

    public void Show(Color tint)
    {
        (Color, shownAt) = (tint, Time.UnscaledNow);
        Node.Active = true;
        // Sets alpha and rotation for age zero at once, so those of the last showing are not left
        // over.
        OnFrame();
    }

    public void Hide() => Node.Active = false;

    protected override void OnFrame()
    {
        // Runs from 0 to 1 and back; at a speed of 1.1 one breath takes about 1.8 seconds.
        float age = Time.UnscaledNow - shownAt, breath = 0.5f + 0.5f * MathF.Sin(Time.UnscaledNow * breatheSpeed * Maths.Pi);
        // With breathe at 0.16 the alpha swings between 0.84 and 1 once the fade-in is over.
        Alpha = Maths.Clamp01(age / Math.Max(fadeInSeconds, 0.001f)) * (1f - breathe + breathe * breath);
        Node.LocalRotation = Turn.AboutForward(-degreesPerSecond * age);
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        float radius = Math.Min(Rect.Width, Rect.Height) / 2f;
        if (radius <= 1f) return;

        // The centre must be vertex 0, since the core's triangles name it by that index.
        Add(mesh, 0f, 0f, coreAlpha);
        for (int i = 1; i <= CoreSegments; i++)
        {
            Add(mesh, (i - 1) * 360f / CoreSegments, CoreRadius * radius, 0f);
            // The last segment wraps round to vertex 1: 24 % 24 + 1. The others name a vertex that
            // the next pass adds.
            mesh.AddTriangle(0, i, i % CoreSegments + 1);
        }

        int count = Math.Clamp(rayCount, 6, 24);
        for (int ray = 0; ray < count; ray++)
        {
            bool minor = ray % 2 == 1;
            AddRay(mesh, ray * 360f / count, minor ? radius * 0.8f : radius, minor ? halfWidthDegrees * 0.75f : halfWidthDegrees);
        }
    }

    void AddRay(UiMesh mesh, float degrees, float length, float halfWidth)
    {
        int row = AcrossOffset.Length;
        for (int ring = 0; ring < RingRadius.Length; ring++)
        {
            for (int across = 0; across < row; across++)
            {
                float angle = degrees + halfWidth * AcrossOffset[across] * RingWidth[ring];
                int at = Add(mesh, angle, length * RingRadius[ring], peakAlpha * RingAlpha[ring] * AcrossWeight[across]);
                // A row is one ring's seven vertices, so at + row is the same place on the next
                // ring. The last ring and the last column have no neighbour to join.
                if (ring + 1 < RingRadius.Length && across + 1 < row) mesh.AddQuad(at, at + row, at + row + 1, at + 1);
            }
        }
    }

    int Add(UiMesh mesh, float degrees, float radius, float alpha) =>
        mesh.Add(Rect.Local.Center + Vector2.FromAngle(degrees) * radius, Color.Faded(Maths.Clamp01(alpha)));
}
