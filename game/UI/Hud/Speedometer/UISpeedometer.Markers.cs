/*
 * Builds the strokes and figures along the rev bar, one pair per thousand revs from 0 to
 * displayMaxRpm. EnsureRevSetup calls BuildRevMarkers after it has set the redline start and the
 * maximum, which decide the places and the colours. Everything hangs under one generated node, so
 * a new redline replaces the whole set.
 */
namespace Vantor.UI.Hud;

// A stroke across the bar and a figure above it for every thousand revs.
public sealed partial class UISpeedometer
{
    const string GeneratedMarkersName = "__GeneratedRevMarkers";

    static readonly Vector2 LabelSize = new(34f, 28f);

    [Authored] Color separatorColor = new(1f, 1f, 1f, 0.72f), labelColor = new(1f, 1f, 1f, 0.88f);
    [Authored] Color redlineColor = new(1f, 0.12f, 0.08f, 0.95f);
    [Authored] float separatorWidth = 2.5f, redlineSeparatorWidth = 4f, separatorHeightPadding = 2f, labelGap = 8f, labelFontSize = 22f;

    Node generatedMarkersRoot;

    void BuildRevMarkers()
    {
        // Gone at once, so that old and new markers never stand together.
        generatedMarkersRoot?.DestroyNow();
        generatedMarkersRoot = new Node(GeneratedMarkersName, revBarGraphic.Node.Parent);
        UiRect bar = revBarGraphic.Rect, root = generatedMarkersRoot.Rect();
        (root.Pivot, root.Node.LocalRotation, root.Node.LocalScale) = (bar.Pivot, bar.Node.LocalRotation, bar.Node.LocalScale);
        // The root lies beside the bar in the tree and copies its placement, so that points local
        // to the bar serve as local positions here.
        root.Set(bar.AnchorMin, bar.AnchorMax, bar.Position, bar.SizeOffset);
        // The maximum is a whole number of thousands, so the last marker falls on the bar's end:
        // 9000 gives ten markers, 0 to 9.
        for (int thousands = 0; thousands * RpmStep <= displayMaxRpm; thousands++)
        {
            float share = thousands * RpmStep / displayMaxRpm, thickness = MathF.Max(1f, revBarGraphic.GetThickness(share));
            Vector2 point = revBarGraphic.GetPoint(share);
            CreateSeparator(thousands, point, thickness);
            CreateLabel(thousands, point + Vector2.Up * (thickness / 2f + labelGap));
        }
    }

    /// <summary>
    /// With a redline of 8500 the red starts at 8000, so 8 and 9 are red.
    /// </summary>
    bool IsRed(int thousands) => thousands * RpmStep >= configuredRedlineStartRpm;

    void CreateSeparator(int thousands, Vector2 point, float thickness)
    {
        // Exact comparison works, as both sides are whole multiples of RpmStep.
        string name = thousands * RpmStep == configuredRedlineStartRpm ? "RedlineSeparator" : $"RevSeparator_{thousands}";
        Image stroke = new Node(name, generatedMarkersRoot).Add(new Image { Color = IsRed(thousands) ? redlineColor : separatorColor });
        // The stroke stays upright, because the band's thickness is also measured straight up.
        stroke.Rect.Size = new Vector2(IsRed(thousands) ? redlineSeparatorWidth : separatorWidth, thickness + separatorHeightPadding);
        stroke.Rect.LocalPosition = point;
    }

    void CreateLabel(int thousands, Vector2 foot)
    {
        Text label = new Node($"RevLabel_{thousands}", generatedMarkersRoot).Add(new Text
        {
            Value = HudText.SmallInt(thousands),
            Color = IsRed(thousands) ? redlineColor : labelColor,
            Font = speedText.Font,
            FontSize = labelFontSize,
            Bold = true,
        });
        (label.Rect.Pivot, label.Rect.Size) = (new Vector2(0.5f, 0f), LabelSize);
        // The pivot is at the middle of the lower edge, so the figure grows upwards from this
        // point.
        label.Rect.LocalPosition = foot;
    }
}
