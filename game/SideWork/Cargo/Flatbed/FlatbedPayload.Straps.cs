/*
 * Runs the four straps: checks them and cuts them to length at bind, pulls with them each time the
 * load is applied, and shows them on the truck and in the HUD. The straps array holds what is
 * authored and states what changes, matched by index. The forces act on the proxy body against
 * rig.Node, while DrawStraps uses the visible mount and this payload's own node. StrapBroke is
 * raised once for each break, whether by wear or by DebugBreak.
 */
namespace Vantor.Story;

public sealed partial class FlatbedPayload
{
    public const string Snapped = "SNAPPED";

    const int StrapsNeeded = 4;
    const float StrapWidth = 0.05f, StrapThickness = 0.015f, HangingDrop = 0.02f, HangingLength = 0.2f;

    [Authored] Strap[] straps = [];
    [Authored] float slackMetres = 0.02f;
    [Authored] bool wearEnabled = true;

    StrapState[] states = [];

    public event Action<int> StrapBroke;

    public bool WearEnabled { get => wearEnabled; set => wearEnabled = value; }
    public int StrapCount => straps?.Length ?? 0;
    public override int BarCount => StrapCount;
    public override float BarScale => 1f;

    public int IntactCount
    {
        get
        {
            int intact = 0;
            foreach (StrapState state in states) intact += state.Broken ? 0 : 1;
            return intact;
        }
    }

    bool AnyStrapStrains => Array.Exists(states, static state => state.StrainHold > 0f);

    public string StrapLabel(int index) => straps[index].Label;

    public StrapState StrapStateAt(int index) => states[index];

    public float StrapRating(int index) => straps[index].Definition.RatedTension;

    public Vector3 StrapAttachmentWorld(int index) => carMount.PointToWorld(straps[index].Definition.CargoAttachment);

    public override CargoBarState BarState(int index) => new(states[index].Health, states[index].Broken, states[index].StrainHold > 0f);

    public override Vector3 BarAnchorWorld(int index) => StrapAttachmentWorld(index);

    public override Vector2 BarOffset(int index) => straps[index].BarOffset;

    public override string GoneLabel(int index) => Snapped;

    public bool DebugBreak(int index)
    {
        // The cast turns a negative index into a huge one, so one comparison covers both ends.
        if (!Loaded || (uint)index >= states.Length || states[index].Broken) return false;
        states[index].Snap();
        StrapBroke.Raise(index);
        return true;
    }

    protected override void OnLoadApplied(float dt)
    {
        for (int i = 0; i < straps.Length; i++)
        {
            // With wear off the straps still pull and show stress, but Tick does not snap them.
            if (FlatbedCableMath.Tick(straps[i].Definition, ref states[i], links[0].Proxy, rig.Node, dt, wearEnabled)) StrapBroke.Raise(i);
        }
    }

    // A strap strains by jerks. Without this its bar would flicker.
    void HoldStrain(float dt)
    {
        // Stress above 1 refills the hold to 0.8 s. The ref is needed because a copy of the struct
        // would lose the change.
        foreach (ref StrapState state in states.AsSpan())
            state.StrainHold = state.Stress > 1f ? WarnSeconds : MathF.Max(state.StrainHold - dt, 0f);
    }

    bool CheckStraps()
    {
        for (int i = 0; i < straps.Length; i++)
        {
            if (straps[i] is not { Visual: not null, Definition: { Damping: >= 0f } strap } || !FlatbedCableMath.IsSound(strap))
                return Refuse($"Strap {i} is not authored.");
            // Anchors within 1 cm of each other count as the same.
            if (straps[..i].Any(earlier => Vector3.DistanceSquared(earlier.Definition.BedAnchor, strap.BedAnchor) <= 1e-4f))
                return Refuse("Strap anchors must be unique.");
        }
        return true;
    }

    /// <summary>
    /// Rest length is the distance at bind plus the slack, so the link must be bound first; 1.2 m
    /// between the ends gives 1.22 m. The new states have no health until ResetLoad fills them.
    /// </summary>
    void CutStrapsToLength()
    {
        Node body = links[0].Proxy.Node;
        foreach (StrapDefinition strap in straps.Select(strap => strap.Definition))
            strap.RestLength = slackMetres
                + Vector3.Distance(rig.Node.PointToWorld(strap.BedAnchor), body.PointToWorld(strap.CargoAttachment));
        states = new StrapState[straps.Length];
    }

    void DrawStraps()
    {
        for (int i = 0; i < straps.Length; i++)
        {
            Vector3 anchor = Node.PointToWorld(straps[i].Definition.BedAnchor);
            // A broken strap hangs from its anchor: a little down along the deck's up axis, then
            // 0.2 m straight down in the world.
            Vector3 end = states[i].Broken ? anchor - Node.Up * HangingDrop + Vector3.Down * HangingLength : StrapAttachmentWorld(i);
            float length = Vector3.Distance(anchor, end);
            // Ends that meet give no direction to look along.
            if (length < 0.001f) continue;
            straps[i].Visual.SetPose((anchor + end) / 2f, Turn.Look(end - anchor, Node.Up));
            straps[i].Visual.LocalScale = new Vector3(StrapWidth, StrapThickness, length);
        }
    }

    public sealed class Strap
    {
        public string Label = "FL";
        public StrapDefinition Definition = new();
        public Node Visual;    // one metre long, along z
        public Vector2 BarOffset;
    }
}
