namespace Vantor.Bakery.Levels;

/// <summary>The look of a road: its materials, its width and the rules of everything painted on it. Metres unless said.</summary>
public sealed partial class RoadStyle : Asset
{
    public Material asphalt, patches, antiSkid, markings;

    public float baseHalfWidth = 3.5f;
    public float uvTiling = 0.3f;
    public float shoulderColumn = 0.19f;
    public float centerColumnHalf = 0.125f;
    public float lipRun = 0.16f, lipDepth = 0.12f;
    public float shoulderWidening = 1.6f;
    public float laneWidening = 3f;                 // extra half width at which a lane line is fully shown

    public float outerLineWidth = 0.12f, outerLineInset = 0.7f;
    public float centerLineWidth = 0.18f, centerDashLength = 3f, centerDashGap = 4.5f, centerCornerBlend = 6f;
    public float laneLineWidth = 0.29f, laneDashLength = 4f, laneDashGap = 6f;

    public float cornerCurvature = 0.004f;          // radians a metre
    public float cornerMinTurn = 22f;               // degrees
    public float severityReferenceCurvature = 0.06f;
    public float curvatureSmoothing = 10f;

    public float emphasisMinSeverity = 0.5f, emphasisGap = 0.175f;

    public float antiSkidMinSeverity = 0.907f;
    public float antiSkidLeadIn = 20f, antiSkidLeadInDescent = 40f, antiSkidDescentGrade = 0.07f;
    public float antiSkidTrail = 8f, antiSkidFade = 1.5f;

    public float decelMinSeverity = 0.55f;
    public int decelMaxGroups = 2, decelBarsPerGroup = 3;
    public float decelBarLength = 0.22f, decelBarSpacing = 1.8f, decelGroupSpacing = 14f;
    public float decelStartOffset = 8f, decelLanePadding = 0.49f;
    public bool oncomingMarkings = true;

    public float guideMinSeverity = 0.62f;
    public float guideLength = 1.448f, guideGap = 4.15f, guideDepth = 0.99f, guideSlant = 0.5f;

    public float dotMinSeverity = 0.55f;
    public float dotLength = 0.6f, dotGap = 1.2f, dotWidth = 0.084f, dotInset = 0.49f, dotConvergence = 0.245f, dotZone = 60f;

    public float patchCellLength = 10f, patchDensity = 0.06f;
    public int patchSeed = 37;

    public RoadGlyphSet glyphSet;
    public RoadMarkKind[] markKinds = RoadMarkKind.Defaults();

    public float Severity(float curvature) => Math.Clamp(MathF.Abs(curvature) / MathF.Max(severityReferenceCurvature, 0.0001f), 0f, 1f);

    /// <summary>The asphalt's texture coordinate across the road: 0 and 1 at the edges of the unwidened road.</summary>
    public float U(float metresFromCentre) => metresFromCentre / (2f * MathF.Max(baseHalfWidth, 0.1f)) + 0.5f;

    public float LaneWeight(float halfWidth, float lane) =>
        Maths.SmoothStep((halfWidth - baseHalfWidth) / MathF.Max(laneWidening, 0.01f)) * Math.Clamp(lane, 0f, 1f);

    public bool DecelBarsOn(in RoadCorner c) => IsOn(c.decelBars, c.severity >= decelMinSeverity);

    public bool GuidesOn(in RoadCorner c) => IsOn(c.guides, c.severity >= guideMinSeverity);

    public bool DotsOn(in RoadCorner c) => IsOn(c.dots, c.severity >= dotMinSeverity);

    public int DecelGroups(in RoadCorner c) => Math.Clamp((int)MathF.Ceiling(c.severity * decelMaxGroups), 1, Math.Max(1, decelMaxGroups));

    /// <summary>How far before a corner its approach dots begin: where its bars end.</summary>
    public float DotStart(in RoadCorner c) => DecelBarsOn(c) ? decelStartOffset + decelGroupSpacing * DecelGroups(c) : 0f;

    public RoadMarkKind Kind(string id) => string.IsNullOrEmpty(id) ? null : markKinds?.FirstOrDefault(kind => kind?.id == id);

    /// <summary>Reads a switch that may be on, off or left to the rules.</summary>
    public static bool IsOn(int mode, bool automatic) =>
        mode == RoadSurfaceContext.ModeOn || (mode != RoadSurfaceContext.ModeOff && automatic);
}
