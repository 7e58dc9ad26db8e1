/*
 * Draws red curtains along both walls of given stretches and blue bars across the road at the two
 * ends of a drift. Show turns race distances into vertices in the shared builder, hides the
 * current Marks, swaps the pair and gives the new mesh to the other one. OnFrame ticks both, so
 * the old marks fade out while the new ones fade in. The curtains' edge points are kept in
 * curtainEdges, from which SeenArea works out the part of the screen they cover. OnCreate makes
 * the pair, so it has to run before Show or Hide.
 */
using Vantor.Track;

namespace Vantor.Story;

/// <summary>The lessons' marks on the road: red curtains on walls that must not be touched, and blue bars round a drift.</summary>
public sealed class TutorialWallMarkers : Component
{
    const float SampleStep = 2f, EndFade = 1f, StripeWidth = 0.7f, CurtainHeight = 1.4f, Lift = 0.04f, WallInset = 0.05f;
    const float PulseSpeed = 4.5f, FadeSeconds = 0.3f;

    static readonly Color Red = new(1f, 0.12f, 0.08f), Blue = new(0.1f, 0.85f, 1f, 0.95f);
    static readonly ShaderId ColorId = "_Color";

    readonly MeshBuilder builder = new();
    readonly List<Vector3> curtainEdges = [];

    // What is shown, and what it has taken the place of: the car may still stand among that.
    Marks present, past;
    (Vector2[] Zones, float Start, float End) shown = ([], -1f, -1f);

    public static TutorialWallMarkers Create() => new Node("__TutorialWallMarkers").Add<TutorialWallMarkers>();

    /// <param name="zones">From x to y, in metres from the start like the drift's ends; those are left out when negative.</param>
    public void Show(RaceTrack? road, IReadOnlyList<Vector2> zones, float driftStart = -1f, float driftEnd = -1f)
    {
        // Asking again for what is already on show changes nothing, so a repeated call does not
        // start the fade over. After Hide the same request goes through and builds the marks
        // again.
        if (present.IsShown && shown.Start == driftStart && shown.End == driftEnd && shown.Zones.SequenceEqual(zones)) return;
        shown = ([.. zones], driftStart, driftEnd);
        builder.Clear();
        curtainEdges.Clear();
        if (road != null) AddMarks(road, zones, driftStart, driftEnd);
        // The outgoing marks must be hidden before the swap: from then on present is the other
        // set, and the old one fades out as past.
        Hide();
        (present, past) = (past, present);
        // With no road or no valid stretch the builder stays empty, and the call does no more than
        // hide what was there.
        if (builder.VertexCount > 0) present.Show(builder);
    }

    public void Hide() => present.IsShown = false;

    /// <summary>What the curtains take up of the picture, in pixels from the top left. Empty while none is in sight.</summary>
    public Rect SeenArea()
    {
        // The bounds start inside out, so the first visible point sets both. If no point counts,
        // min.X stays above max.X and the result is the empty rect.
        Vector2 min = Screen.Size, max = Vector2.Zero;
        foreach (Vector3 edge in curtainEdges)
        {
            // Points behind the camera or off to the left or right are left out. Height is not
            // tested, so the area can reach past the top or bottom of the screen.
            if (Camera.Main?.WorldToScreen(edge) is not { Z: > 0f } seen || seen.X < 0f || seen.X > Screen.Width) continue;
            // Screen points count up from the bottom and the result counts down from the top: on a
            // screen 1080 high, 200 becomes 880.
            Vector2 pixel = new(seen.X, Screen.Height - seen.Y);
            (min, max) = (Vector2.Min(min, pixel), Vector2.Max(max, pixel));
        }
        return min.X < max.X ? Rect.FromMinMax(min, max) : default;
    }

    protected override void OnCreate() => (present, past) = (new Marks(Node), new Marks(Node));

    protected override void OnFrame()
    {
        present.Tick();
        past.Tick();
    }

    protected override void OnDestroy()
    {
        present.Destroy();
        past.Destroy();
    }

    void AddMarks(RaceTrack road, IReadOnlyList<Vector2> zones, float driftStart, float driftEnd)
    {
        // An empty stretch would have zero segments, and AddCurtain would divide zero by zero.
        foreach (Vector2 zone in zones.Where(zone => zone.X < zone.Y))
        {
            AddCurtain(road, zone.X, zone.Y, side: -1f);
            AddCurtain(road, zone.X, zone.Y, side: 1f);
        }
        if (driftStart < 0f || driftStart >= driftEnd) return;
        AddDriftBoundary(road, driftStart);
        AddDriftBoundary(road, driftEnd);
    }

    void AddCurtain(RaceTrack road, float from, float to, float side)
    {
        // Rounded up, so samples lie at most 2 m apart: a stretch of 5 m gets 3 segments and 4
        // samples, the last exactly on its end.
        int segments = Maths.CeilToInt((to - from) / SampleStep);
        for (int i = 0; i <= segments; i++)
        {
            // distance counts from the start of the race; raw is the same place in the road's own
            // distance, which its queries take.
            float distance = Maths.Lerp(from, to, (float)i / segments), raw = road.AdvanceRaceDistance(road.RaceStartDistance, distance);
            road.GetPointAtDistance(raw, out Vector3 centre, out _, out Vector3 right);
            Vector3 outwards = RaceTrack.SurfaceRight(right, road.GetCrossSlopeAtDistance(raw)) * side;
            // The foot stands 5 cm inside the wall on this side and 4 cm above the surface,
            // following the road's cross slope.
            Vector3 foot = centre + outwards * (road.GetHalfWidthAtDistance(raw, side) + road.BoundaryWallOffset - WallInset) + Vector3.Up * Lift;
            curtainEdges.Add(foot);
            curtainEdges.Add(foot + Vector3.Up * CurtainHeight);
            // Runs from 0 at either end of the stretch to 1 a metre in, so the alpha at the foot
            // rises from 0.54 to 0.9.
            float inside = Maths.Clamp01(Math.Min(distance - from, to - distance) / EndFade);
            // Each sample adds three vertices in a fixed order: inner edge of the stripe, foot,
            // top. Only the foot has any alpha, so the red fades out both across the road and up
            // the wall.
            int inner = Add(foot - outwards * StripeWidth, Red.WithAlpha(0f));
            Add(foot, Red.WithAlpha(0.9f * (0.6f + 0.4f * inside)));
            Add(foot + Vector3.Up * CurtainHeight, Red.WithAlpha(0f));
            if (i == 0) continue;
            // The previous sample's vertices are inner - 3 to inner - 1, so the order of the Add
            // calls above must not change. One quad lies on the road, the other stands on the
            // wall.
            builder.AddQuad(inner - 3, inner - 2, inner + 1, inner);
            builder.AddQuad(inner - 2, inner - 1, inner + 2, inner + 1);
        }
    }

    void AddDriftBoundary(RaceTrack road, float distance)
    {
        float raw = road.AdvanceRaceDistance(road.RaceStartDistance, distance);
        road.GetPointAtDistance(raw, out Vector3 centre, out Vector3 tangent, out Vector3 right);
        road.GetHalfWidthsAtDistance(raw, out float toLeft, out float toRight);
        // Half the tangent to either side makes the bar one metre deep along the road, given a
        // tangent of unit length.
        Vector3 across = RaceTrack.SurfaceRight(right, road.GetCrossSlopeAtDistance(raw)), half = tangent / 2f;
        Vector3 leftEnd = centre - across * toLeft + Vector3.Up * Lift, rightEnd = centre + across * toRight + Vector3.Up * Lift;
        builder.AddQuad(Add(leftEnd - half, Blue), Add(rightEnd - half, Blue), Add(rightEnd + half, Blue), Add(leftEnd + half, Blue));
    }

    int Add(Vector3 point, Color color) => builder.AddVertex(point, color: color);

    /// <summary>
    /// One set of marks with its own mesh, material and opacity, so that two sets can fade in
    /// opposite directions at once.
    /// </summary>
    sealed class Marks
    {
        readonly Mesh mesh = new() { Name = nameof(TutorialWallMarkers) };
        readonly Material material = new(Assets.Load<Shader>("Shaders/Basic/Sprite")) { Name = nameof(TutorialWallMarkers) };
        readonly MeshRenderer renderer;
        float opacity;

        public Marks(Node owner) => renderer = new Node("Marks", owner).Add(new MeshRenderer { Mesh = mesh, Material = material, Enabled = false });

        public bool IsShown { get; set; }

        public void Show(MeshBuilder marks)
        {
            marks.WriteTo(mesh);
            (IsShown, opacity) = (true, 0f);
            Tick();
        }

        public void Tick()
        {
            // The renderer stays enabled until the fade out has reached zero, so hidden marks go
            // on ticking until then and cost nothing afterwards.
            if (!IsShown && !renderer.Enabled) return;
            // Unscaled time lets the marks fade and pulse while a lesson has the race frozen.
            opacity = Maths.MoveTowards(opacity, IsShown ? 1f : 0f, Time.UnscaledFrame / FadeSeconds);
            renderer.Enabled = opacity > 0f;
            // Swings between 0.4 and 1, so the marks never pulse away entirely.
            float pulse = 0.7f + 0.3f * MathF.Sin(PulseSpeed * Time.UnscaledNow);
            material.Properties.Set(ColorId, Color.White.WithAlpha(pulse * opacity));
        }

        public void Destroy()
        {
            mesh.Destroy();
            material.Destroy();
        }
    }
}
