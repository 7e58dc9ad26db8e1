using Vantor.Track;

namespace Vantor.Car.Preview;

/// <summary>One car of a still picture for the menus.</summary>
public sealed class PreviewCarSlot
{
    public string label = "Car";
    public CarPreviewSetup setup;
    public CarDefinition fallbackCar;
    public Node anchor;
    public float presentationYaw;
    public bool headlights = true, driftSmoke;

    /// <summary>Draws a build by chance in place of the set-up.</summary>
    public bool randomize = true;
    public int randomSeed = 1;
    public CarDefinition randomCarType;
    public float randomBuildLevel = 0.85f;
}

/// <summary>A scene's plan of one still picture for the menus, for whichever tool takes it: its camera, its cars and its road.</summary>
public sealed class PreviewStudioRig : Component
{
    const int LeastSide = 256;

    [Authored] public PreviewArtworkId artworkId;
    [Authored] public string outputName = "preview";
    [Authored] public int templateVersion;
    [Authored(Optional = true)] public Camera captureCamera;
    [Authored] public int width = 1092, height = 1456, antiAliasing = 4;
    [Authored] public bool transparentBackground;
    [Authored] public List<PreviewCarSlot> cars = [];
    [Authored] public TrackDefinition backgroundTrack;
    [Authored(Optional = true)] public Node trackAnchor;
    [Authored] public bool useFullScaleTrackSegment = true;
    [Authored] public float trackSegment = 0.12f, fittedTrackWidth = 34f;
    [Authored] public Vector3 trackRotation;

    [Authored(Optional = true)] public HologramRaceGate finishGate;
    [Authored] public float finishGateDistance = 28f;

    public IReadOnlyList<Node> StagedCars { get; private set; } = [];
    public Node StagedTrack { get; private set; }

    /// <summary>The nearest size that a picture may have.</summary>
    public static int Snap4(int pixels) => Math.Max(4 * (int)Math.Round(pixels / 4.0), LeastSide);

    public void SetStagedCars(List<Node> staged) => StagedCars = staged ?? [];

    public void SetStagedTrack(Node staged) => StagedTrack = staged;

    protected override void OnCreate() => (width, height) = (Snap4(width), Snap4(height));
}
