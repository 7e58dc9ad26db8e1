using Vantor.UI.Framework;

namespace Vantor.UI.Hud;

/// <summary>The measures and colours of the route ribbon. Widths and sizes are canvas units, lengths of road metres.</summary>
public sealed class RouteRibbonConfig : Asset
{
    public float Width = 128f, Height = 920f, BottomEdgeFromScreenCenter = -280f;
    public float TopPadding = 22f, BottomPadding = 12f, HorizontalPadding = 17f;

    /// <summary>The share of the usable half width that the line may swing.</summary>
    public float MaximumExcursion = 0.86f;

    public float SampleSpacing = 1.5f, CurvatureLookAhead = 8f;
    public int CurvatureSmoothingPasses = 2, GeometrySmoothingPasses = 4;
    public float MinimumCornerHeading = 12f, MinimumCornerLength = 5f, CornerMergeDistance = 8f;
    public float BezierControlSpacing = 8f, CurvatureForFullExcursion = 55f, CurvatureResponsePower = 0.8f;

    public float UnderStrokeWidth = 20f, RouteWidth = 10f, TunnelCasingWidth = 19f, ZoneCasingWidth = 22f;
    public Color UnderStrokeColor = new(0.025f, 0.03f, 0.04f, 0.8f), UnfinishedColor = new(0.74f, 0.77f, 0.8f, 0.58f);
    public Color ProgressColor = MenuStyle.Accent, TunnelCasingColor = new(1f, 0.76f, 0.36f, 0.72f);
    public Color ZoneColor = new(0.93f, 0.24f, 0.66f, 0.95f), ZoneMissColor = new(0.42f, 0.44f, 0.48f, 0.7f);
    public Color ZoneCloseColor = new(1f, 0.32f, 0.28f, 0.95f), ZoneGoodColor = new(1f, 0.59f, 0.16f, 0.95f);
    public Color ZoneGreatColor = new(0.31f, 0.92f, 0.47f, 0.95f);
    public float TunnelDashLength = 14f, TunnelGapLength = 9f;

    // Each stage of the warning begins at its metres or at its share of the route, whichever is less.
    public float RoadWarningMetres = 1000f, RoadWarningShare = 0.35f;
    public float RoadAlarmMetres = 500f, RoadAlarmShare = 0.18f;
    public float RoadAlarmFullMetres = 150f, RoadAlarmFullShare = 0.05f;
    public Color RoadWarningColor = new(1f, 0.6f, 0.14f, 0.95f), RoadAlarmColor = new(1f, 0.22f, 0.18f);
    public float RoadAlarmFlashSlowHz = 1.5f, RoadAlarmFlashFastHz = 4f, RoadAlarmFlashLowAlpha = 0.3f;

    public float PlayerMarkerSize = 24f, RivalMarkerSize = 21f, OpponentMarkerSize = 18f, MarkerSmoothingSpeed = 6f;
    public int PrewarmedOpponentMarkers = 7;
    public Color PlayerColor = MenuStyle.Accent, RivalColor = new(0.98f, 0.26f, 0.22f), OpponentColor = new(0.92f, 0.94f, 0.97f);
    public bool ShowRemainingDistance, DebugLogging;

    /// <summary>How far the dark edge shows on either side of the line.</summary>
    public float UnderStrokeEdge => (UnderStrokeWidth - RouteWidth) / 2f;

    public Color ZoneColorFor(int grade) =>
        grade switch { 0 => ZoneMissColor, 1 => ZoneCloseColor, 2 => ZoneGoodColor, 3 => ZoneGreatColor, _ => ZoneColor };
}
