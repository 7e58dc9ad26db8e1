/*
 * Keeps the authored parts of the tutorial overlay and fits its card and caption to their text.
 * TutorialHighlighter checks a new copy with FindBreach and then calls Prepare, which records the
 * authored sizes and switches the pieces off. ShowMessage and ShowCaption work from those recorded
 * sizes, not from the present ones, so repeated calls don't add up. Place and FitsAbove work in
 * the local space of the spotlight mask, so they need points in that space.
 */
namespace Vantor.UI.Tutorial;

/// <summary>The pieces of the tutorial overlay, and the fitting of its card and caption to their words.</summary>
public sealed class TutorialHighlightOverlayView : Component
{
    // A call is a few words; a sentence in the same size would shout.
    const int LongestCall = 34;
    const float CallFontSize = 40f, SentenceFontSize = 31f;

    /// <summary>
    /// Place and FitsAbove share this margin. A box that FitsAbove accepts is therefore not pushed
    /// back up by Place.
    /// </summary>
    const float EdgeMargin = 12f;
    const string PromptMark = "   <color=#05B8FF>▼</color>";

    [Authored] Canvas rootCanvas;
    [Authored] OpacityGroup fadeGroup;
    [Authored] TutorialSpotlightGraphic spotlightMask;
    [Authored] Button outsideBlocker;
    [Authored] UiRect captionBox, messagePanel;
    [Authored] Text captionLabel, messageTitle, messageBody, messagePrompt;
    [Authored] TutorialGestureGraphic gestureHint;
    [Authored] TutorialKeys drivingKeys;
    [Authored] Graphic screenFade;

    Vector2 captionBaseSize, messagePanelPlace;
    float messagePanelBaseHeight, messageBodyBaseHeight;

    public OpacityGroup FadeGroup => fadeGroup;
    public TutorialSpotlightGraphic SpotlightMask => spotlightMask;
    public Button OutsideBlocker => outsideBlocker;
    public UiRect CaptionBox => captionBox;
    public UiRect MessagePanel => messagePanel;
    public Text MessageTitle => messageTitle;
    public Text MessagePrompt => messagePrompt;
    public TutorialGestureGraphic GestureHint => gestureHint;
    public TutorialKeys DrivingKeys => drivingKeys;
    public Graphic ScreenFade => screenFade;

    /// <summary>The first thing that is wrong with the template.</summary>
    public string? FindBreach()
    {
        (string Name, Component Piece)[] bindings =
        [
            (nameof(rootCanvas), rootCanvas), (nameof(fadeGroup), fadeGroup), (nameof(spotlightMask), spotlightMask),
            (nameof(outsideBlocker), outsideBlocker), (nameof(captionBox), captionBox), (nameof(captionLabel), captionLabel),
            (nameof(messagePanel), messagePanel), (nameof(messageTitle), messageTitle), (nameof(messageBody), messageBody),
            (nameof(messagePrompt), messagePrompt), (nameof(gestureHint), gestureHint), (nameof(drivingKeys), drivingKeys), (nameof(screenFade), screenFade),
        ];
        // With no match Find answers the default tuple, whose Name is null, so a null name means
        // that the pieces are all set. The checks below read those pieces and must come after this
        // one.
        if (Array.Find(bindings, binding => binding.Piece == null).Name is { } unset)
            return $"TutorialHighlightOverlayView.{unset} is not assigned.";
        if (rootCanvas.SortingOrder != CanvasOrder.Tutorial) return $"Overlay canvas sorting order must be {CanvasOrder.Tutorial}.";
        if (rootCanvas.ReferenceSize != CanvasReference.Size || rootCanvas.Scaling != CanvasScaling.Expand)
            return "The overlay's canvas must expand from the reference size.";
        if (fadeGroup is not { Interactable: true, BlocksRaycasts: true }) return "The overlay's fade group must take touches.";
        return outsideBlocker.Node != spotlightMask.Node || outsideBlocker.Tinted != null
            ? "The outside blocker must be an untinted button on the spotlight."
            : null;
    }

    /// <summary>
    /// Must run once on a fresh copy, before the first ShowMessage or ShowCaption, or those would
    /// calculate from sizes of zero. It also switches off the overlay's own node, which the
    /// highlighter's Wake turns on again.
    /// </summary>
    public void Prepare()
    {
        (captionBaseSize, messagePanelPlace) = (captionBox.Size, messagePanel.Position);
        (messagePanelBaseHeight, messageBodyBaseHeight) = (messagePanel.Height, messageBody.Rect.Height);
        fadeGroup.Alpha = 0f;
        foreach (Component piece in (Component[])[this, spotlightMask, messagePanel, gestureHint, screenFade, captionBox]) piece.Node.Active = false;
    }

    public void ShowMessage(string title, string body, string prompt, float lower)
    {
        // Counted from the recorded place, so showing one card after another doesn't let the panel
        // creep down.
        messagePanel.Position = messagePanelPlace - lower * Vector2.UnitY;
        (messageTitle.Value, messageBody.Value, messagePrompt.Value) = (title ?? "", body ?? "", prompt + PromptMark);
        (messageTitle.Node.Active, messagePrompt.Node.Active) = (!string.IsNullOrEmpty(title), !string.IsNullOrEmpty(prompt));
        // The preferred height is that of the text just set, so the values have to be assigned
        // first. A body that needs 140 where 100 was authored adds 40 to itself and to the panel;
        // a shorter one leaves both at their authored height.
        float extra = Math.Max(0f, messageBody.PreferredHeight - messageBodyBaseHeight);
        (messageBody.Rect.Height, messagePanel.Height) = (messageBodyBaseHeight + extra, messagePanelBaseHeight + extra);
        // A card without a prompt gives up the prompt's row.
        if (!messagePrompt.Node.Active) messagePanel.Height -= messagePrompt.Rect.Height;
    }

    /// <summary>The box is as wide as its words, up to its authored width.</summary>
    public void ShowCaption(string caption)
    {
        captionLabel.Value = caption;
        captionLabel.FontSize = captionLabel.Value.Length > LongestCall ? SentenceFontSize : CallFontSize;
        float margins = -captionLabel.Rect.SizeOffset.X;
        // With an authored width of 600 and margins of 40, words that measure 300.2 get 301 + 2 =
        // 303 and a box of 343, while long ones stop at 560 and wrap.
        float width = Math.Min(MathF.Ceiling(captionLabel.PreferredWidth) + 2f, captionBaseSize.X - margins);
        // What the authored height leaves beside one line. A single line thus keeps the authored
        // height and further lines add only their own. It is measured after the font size is
        // chosen, since it depends on it.
        float padding = Math.Max(0f, captionBaseSize.Y - captionLabel.Measure("A").Y);
        captionBox.Size = new Vector2(width + margins, Math.Max(captionBaseSize.Y, captionLabel.PreferredHeightAt(width) + padding));
    }

    /// <summary>Puts a piece at a point of the mask, as near as the screen's edges allow, and answers where.</summary>
    public Vector2 Place(UiRect piece, Vector2 point)
    {
        Rect room = spotlightMask.Rect.Local.Grown(-EdgeMargin);
        // Keeps the piece's centre half its size away from the edges. The lower bound is applied
        // last, so a piece too large for the room lines up with its left or bottom edge.
        point = Vector2.Max(Vector2.Min(point, room.Max - piece.Size / 2f), room.Min + piece.Size / 2f);
        return piece.Position = point;
    }

    public bool FitsAbove(float y) => y >= spotlightMask.Rect.Local.YMin + EdgeMargin;
}
