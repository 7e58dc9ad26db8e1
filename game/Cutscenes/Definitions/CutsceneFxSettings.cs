namespace Vantor.Cutscenes;

/// <summary>The pictures and the sounds of the scenes' effects. Without it they are off.</summary>
public sealed class CutsceneFxSettings : Asset
{
    const string ResourcePath = "CutsceneFx/CutsceneFxSettings";

    static CutsceneFxSettings? loaded;
    static bool tried;

    public Sprite speedLines;
    public string snow;    // large, and seen in one scene only
    public AudioClip tyreLoop;
    public float tyreLoopVolume = 0.85f;
    public AudioClip impactClip, impactWhoosh, popClip;

    static CutsceneFxSettings() => GameLoop.Resetting += () => (loaded, tried) = (null, false);

    public static CutsceneFxSettings? Instance
    {
        get
        {
            if (tried) return loaded;
            (loaded, tried) = (Assets.Load<CutsceneFxSettings>(ResourcePath), true);
            if (loaded == null) Log.Warning($"[Cutscene] No CutsceneFxSettings at {ResourcePath}; overlays and crash sounds are off.");
            return loaded;
        }
    }
}
