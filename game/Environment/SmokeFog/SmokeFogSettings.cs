namespace Vantor.Environment;

/// <summary>How the banks of mist round the camera look and move. Metres and seconds.</summary>
public sealed class SmokeFogSettings : Asset
{
    static SmokeFogSettings? cachedDefault;

    /// <summary>The share of the puffs that exist.</summary>
    public float intensity = 1f;

    public float opacity = 1f, densityBoost = 1f, sizeScale = 1f;

    /// <summary>The puffs lie in a ring round a point that runs this far ahead of the camera.</summary>
    public float radius = 160f, innerRadius = 4f, velocityLeadTime;

    public float bandHeightAboveGround = 3f, bandThickness = 14f;

    public int bankPuffCount = 100;
    public Vector2 bankSize = new(55f, 130f);
    public Color bankColorA = new(0.84f, 0.87f, 0.91f, 0.3f), bankColorB = new(0.7f, 0.75f, 0.83f, 0.22f);

    public bool wispsEnabled = true;
    public int wispCount = 60;
    public float wispRadius = 60f;
    public Vector2 wispSize = new(14f, 42f);
    public Color wispColor = new(0.88f, 0.9f, 0.94f, 0.22f);
    public float wispWindMultiplier = 1.8f;

    public float motionScale = 1f;
    public Vector2 wind = new(0.7f, 0.25f);
    public float windJitter = 0.35f, riseSpeed = 0.05f, swirlStrength = 0.18f, spinSpeed = 0.8f;

    /// <summary>How softly a puff meets ground, walls and trees, with a graphics card; at 0 it needs no depth picture.</summary>
    public float softFadeDistance = 14f;

    public float cameraFadeNear = 1.5f, cameraFadeFar = 22f;

    /// <summary>Shares of the ring's radius.</summary>
    public float distanceFadeStart = 0.55f, distanceFadeEnd = 0.93f;

    public bool followGround = true;
    public float groundSampleInterval = 0.25f, fallbackGroundDistance = 5f;

    /// <summary>Each puff is seated on its own ground, unless that lies this far above the band.</summary>
    public bool conformPuffsToGround = true;
    public float conformWindow = 30f;

    public int groundMask = Layers.AllMask;

    /// <summary>None for the built-in one.</summary>
    public Material fogMaterial;

    static SmokeFogSettings() => GameLoop.Resetting += () => (cachedDefault, Version) = (null, 0);

    /// <summary>Rises when any settings are edited; every controller then takes them over anew.</summary>
    public static int Version { get; private set; }

    public static SmokeFogSettings? LoadDefault() => cachedDefault ??= Assets.Load<SmokeFogSettings>("SmokeFogSettings");

    public static void MarkChanged() => Version++;

    /// <summary>Changes with whatever decides where puffs lie.</summary>
    internal int LayoutHash() => HashCode.Combine(
        HashCode.Combine(radius, innerRadius, bandThickness, bankSize, wispRadius), wispSize, wispsEnabled, sizeScale, conformPuffsToGround,
        conformWindow);
}
