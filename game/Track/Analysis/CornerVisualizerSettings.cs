namespace Vantor.Track;

/// <summary>The one tuning asset of corner detection, the speed bake, the racing lines and the guide on the road.</summary>
public sealed class CornerVisualizerSettings : Asset
{
    static readonly CornerVisualizerSettings fallbackSettings = new();
    static CornerVisualizerSettings? cachedDefault;

    // Corners
    public float cornerSampleStep = 3f;
    public float curvatureThreshold = 0.004f;     // radians a metre

    // Speed bake
    public float speedBakeSampleSpacing = 1f;
    public float speedCurvatureWindow = 4f;
    public float speedLineEdgeInset = 0.15f;
    public float speedVehicleHalfWidth = 0.9f;
    public float speedSafetyFactor = 0.96f;
    public float speedGradeGravity = 12f;
    public TrackSpeedVehicleModel speedVehicle = new();
    public bool drawEdgeLines = true;             // a line near each edge is baked beside the centre line

    // Racing line
    public float leadInDistance = 16.7f;
    public int lineSamplesPerCorner = 18;
    public float blendEdgeInset = 1f;
    public float entryWidth = 0.9f, apexDepth = 0.95f, exitWidth = 0.8f, lateApexBias;
    public float neighborEaseRange = 35f;
    public int blendSmoothingPasses = 2;
    public float optimizedPathSampleSpacing = 1f;
    public float optimizedPathMaximumLateralSlope = 0.22f;
    public int optimizedPathSmoothingPasses = 6;

    // Guide
    public float lineLift = 0.06f, lineWidth = 2f;
    public Vector2 uvTiling = Vector2.One, uvOffset;
    public float arrowYawGain = 2.2f, arrowMaximumYaw = 40f;
    public float playerGuideAhead = 25f, playerGuideBehind = 25f;
    public float playerGuideFadeResponse = 4f, playerGuideEndFade = 4f;
    public float playerGuideNegligibleGain = 0.03f, playerGuideDecisiveGain = 0.12f;
    public float playerGuideArrowSpacing = 3f, playerGuideArrowFill = 0.55f;
    public float playerGuideCommitWidthGain = 0.15f;
    public float playerGuideCommitWidthThreshold = 0.1f;
    public float playerGuideCommitMinimumWidthGain = 0.05f;
    public Color playerGuideLowRequestedCommitColor = new(0.12f, 1f, 0.28f, 0.64f);
    public Color playerGuideHighRequestedCommitColor = new(0.08f, 0.42f, 1f, 0.64f);
    public int playerGuideSamples = 52;

    /// <summary>Raised by whoever changes the settings, so that what was built from them is built again.</summary>
    public static int Version { get; set; }

    /// <summary>The shared asset, or the defaults when there is none.</summary>
    public static CornerVisualizerSettings InForce => LoadDefault() ?? fallbackSettings;

    public static CornerVisualizerSettings? LoadDefault() =>
        cachedDefault ??= Assets.Load<CornerVisualizerSettings>("CornerVisualizerSettings");
}
