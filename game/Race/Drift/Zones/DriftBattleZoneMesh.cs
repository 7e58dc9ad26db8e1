/*
 * Draws a course's zones as one mesh and recolours the vertices of those that are live or
 * flashing. Build fills the mesh and gives each zone its vertex range; Flash and SetLive just
 * record what happened. Tick, called once a frame, eases those records towards their goal and has
 * Paint write the blended colours. The animating flag lets Tick return early while nothing
 * changes.
 */
using Vantor.Track;

namespace Vantor.Race;

/// <summary>The zones as they are painted on the road. A box lights up in its grade's colour while a car holds it, and when it is left.</summary>
public sealed partial class DriftBattleZoneMesh
{
    const string PaintPath = "DriftBattle/DriftBattleZonePaint", ObjectName = "DriftBattleZones";
    const float FlashHold = 0.35f, FlashFade = 0.6f, LiveRate = 10f, LiveStaleSeconds = 0.12f, LiveGone = 0.01f;

    struct ZoneState
    {
        public int First, Count;
        public float FlashLeft, LiveAmount;
        public Vector4 FlashColour, LiveColour;
    }

    readonly Node node;
    readonly MeshRenderer renderer;
    readonly Mesh mesh;
    ZoneState[] states = [];
    int liveZone = -1, liveGrade;
    float liveStamp;
    bool animating, visible;

    DriftBattleZoneMesh(Node parent, Material paint)
    {
        node = new Node(ObjectName, parent);
        mesh = new Mesh { Name = ObjectName };
        renderer = node.Add(new MeshRenderer { Mesh = mesh, Material = paint, Enabled = false });
    }

    /// <returns>Null without its paint; the zones count all the same.</returns>
    public static DriftBattleZoneMesh? Create(Node parent)
    {
        if (Assets.Load<Material>(PaintPath) is { } paint) return new DriftBattleZoneMesh(parent, paint);
        Log.Warning("[DriftBattle] Zone paint material missing; clipping zones are not drawn.");
        return null;
    }

    public void Build(RaceTrack road, DriftBattleZoneLayout layout)
    {
        states = new ZoneState[layout?.Count ?? 0];
        (liveZone, animating) = (-1, false);
        Clear();
        if (road.IsAlive())
        {
            for (int i = 0; i < states.Length; i++) AddZone(road, layout!, i);
        }
        WriteMesh();
        renderer.Enabled = visible && vertices.Count > 0;
    }

    public void SetVisible(bool show)
    {
        if (show == visible) return;
        visible = show;
        renderer.Enabled = visible && vertices.Count > 0;
    }

    public void Flash(int zone, int grade)
    {
        // A miss gets no flash, nor does a zone outside the built ones.
        if (grade < 1 || zone < 0 || zone >= states.Length) return;
        states[zone].FlashLeft = FlashHold + FlashFade;
        states[zone].FlashColour = GradeColour(grade);
        animating = true;
    }

    /// <summary>Says in each step which zone the car is in, or -1. A report grows stale by itself.</summary>
    public void SetLive(int zone, int grade)
    {
        liveZone = zone;
        liveGrade = grade;
        liveStamp = Time.Now;
        // This may start the animation but does not stop it, as a zone just left still has to fade
        // out in Tick.
        animating |= zone >= 0;
    }

    public void Tick(float dt)
    {
        // Without a report for 0.12 s the zone counts as left, so its light fades even if the
        // caller falls silent.
        if (Time.Now - liveStamp > LiveStaleSeconds) liveZone = -1;
        if (!animating) return;
        animating = liveZone >= 0;
        float eased = Smooth.Factor(LiveRate, dt);
        for (int i = 0; i < states.Length; i++)
        {
            ref ZoneState state = ref states[i];
            bool live = i == liveZone && liveGrade > 0;
            // Zones at rest already carry their unlit colours, since the tick that brought both
            // values to 0 painted them too.
            if (!live && state is { LiveAmount: <= 0f, FlashLeft: <= 0f }) continue;
            // A zone that was dark takes the grade's colour at once; one already lit blends to it
            // from its present colour.
            if (live) state.LiveColour = Vector4.Lerp(state.LiveColour, GradeColour(liveGrade), state.LiveAmount > 0f ? eased : 1f);
            state.LiveAmount = Maths.Lerp(state.LiveAmount, live ? 1f : 0f, eased);
            // Easing covers a share of the remaining gap each time and might never reach 0, which
            // would keep animating set.
            if (!live && state.LiveAmount < LiveGone) state.LiveAmount = 0f;
            state.FlashLeft = MathF.Max(0f, state.FlashLeft - dt);
            Paint(state);
            animating |= state.LiveAmount > 0f || state.FlashLeft > 0f;
        }
    }

    public void Destroy()
    {
        node.OrNull()?.Destroy();
        mesh.Destroy();
    }

    void Paint(in ZoneState state)
    {
        // FlashLeft starts at 0.95, so the ratio stays clamped to 1 for the first 0.35 s and then
        // falls over 0.6 s: 0.3 s left gives 0.5.
        float flash = Maths.Clamp01(state.FlashLeft / FlashFade);
        Span<Vertex> working = mesh.EditVertices<Vertex>(state.First, state.Count);
        for (int i = 0; i < working.Length; i++)
        {
            // Blending starts from the stored colour and not the mesh's current one, or tints
            // would build up from frame to frame.
            Color32 painted = vertices[state.First + i].Color;
            Vector4 colour = Vector4.Lerp(Vector4.Lerp((Color)painted, state.LiveColour, state.LiveAmount), state.FlashColour, flash);
            // The original alpha is put back so that the glow keeps its fade.
            working[i].Color = ((Color32)(Color)colour).WithAlpha(painted.A);
        }
    }

    static Vector4 GradeColour(int grade) => (Color)DriftBattleZones.GradeColours[Math.Clamp(grade, 1, 3)];
}
