using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Car.Look;

/// <summary>On an exhaust design's art: its tips, the ports that smoke and flames leave by, and its muffler can.</summary>
public sealed class ExhaustTipSet : Component
{
    public const string MufflerName = "Muffler";

    [Authored] public string designKey = "", designName = "";
    [Authored] public Tip[] tips = [];
    [Authored(Optional = true)] public Node[] tipAnchors = [];
    [Authored(Optional = true)] public MeshRenderer muffler;
    [Authored] public Mesh?[] mufflerMeshes = [];    // by muffler variant

    public string DesignKey => designKey;
    public string DesignName => designName;
    public Tip[] Tips => tips;
    public Node[] TipAnchors => tipAnchors;
    public MeshRenderer Muffler => muffler;
    public int TipCount => tips?.Length ?? 0;
    public float LargestRadius => TipCount == 0 ? 0f : tips.Max(tip => tip.radius);
    public float TotalBoreArea => tips?.Sum(tip => Maths.Pi * tip.radius * tip.radius) ?? 0f;

    public void Apply(string key, string displayName, Tip[] outlets, Node[] anchors)
    {
        designKey = key;
        designName = displayName;
        tips = outlets ?? [];
        tipAnchors = anchors ?? [];
    }

    public void ApplyMuffler(MeshRenderer holder, Mesh?[] meshes) => (muffler, mufflerMeshes) = (holder, meshes ?? []);

    /// <summary>A variant without a mesh hides the can.</summary>
    public void ShowMuffler(MufflerVariant variant)
    {
        if (!muffler.IsAlive()) return;
        muffler.Mesh = mufflerMeshes.ElementAtOrDefault((int)variant);
        muffler.Node.Active = muffler.Mesh != null;
        if (muffler.Mesh is { } can) muffler.Node.FindInParents<CarDetail>()?.Add(muffler, [can, can, null, null]);
    }

    /// <summary>One outlet, in the design's frame.</summary>
    public struct Tip
    {
        public Vector3 localPosition, localDirection;
        public float radius, outerRadius;
        public string shape;    // the engine's sound knows SLASH, OVAL and HEART

        /// <summary>From its middle to its outside.</summary>
        public readonly float Reach => Math.Max(radius, outerRadius);
    }
}
