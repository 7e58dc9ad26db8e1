namespace Vantor.Car.Effects;

/// <summary>The lamp animations and colours on offer, and what they are drawn with.</summary>
public sealed class LightWeaveLibrary : Asset
{
    public struct Swatch
    {
        public string id;
        public Color color;
        public float intensity;
    }

    /// <summary>The bottom left texel of each keyframe of one animation.</summary>
    public struct AtlasEntry
    {
        public int[] keyframeX, keyframeY;
    }

    public LightWeaveBitAnimation[] animations = [];
    public Swatch[] palette = [];
    public Texture atlas;
    public AtlasEntry[] atlasEntries = [];
    public Material lensMaterial;

    /// <summary>How bright a cell is that is off, and the lattice round the picture at the rear and at the front.</summary>
    public float unlitLevel = 0.02f, passiveLevel = 0.05f, frontPassiveLevel = 0.06f;

    public static LightWeaveLibrary? Shared => Assets.Load<LightWeaveLibrary>("LightWeave/LightWeaveLibrary");

    public IReadOnlyList<LightWeaveBitAnimation> Animations => animations;
    public IReadOnlyList<Swatch> Palette => palette;
    public Texture Atlas => atlas;
    public Material LensMaterial => lensMaterial;
    public float UnlitLevel => unlitLevel;
    public float PassiveLevel => passiveLevel;
    public float FrontPassiveLevel => frontPassiveLevel;

    public bool IsReady => atlas != null && lensMaterial != null && atlasEntries.Length == animations.Length
        && animations.Zip(atlasEntries).All(pair =>
            pair.First != null && pair.First.Validate() == null && pair.Second.keyframeX?.Length == pair.First.KeyframeCount);

    public static string DefaultColor(bool headlights) => headlights ? "white" : "red";

    public int FindAnimation(string id) => Array.FindIndex(animations, animation => animation != null && animation.contentId == id);

    public bool TryGetSwatch(string id, out Swatch swatch) => (swatch = Array.Find(palette, entry => entry.id == id)).id != null;

    public Int2 KeyframeOrigin(int animation, int keyframe) =>
        new(atlasEntries[animation].keyframeX[keyframe], atlasEntries[animation].keyframeY[keyframe]);
}
