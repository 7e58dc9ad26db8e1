/*
 * Draws a frame over the sticker in hand and decides which knob a press takes. UpdateFrame
 * projects the sticker's anchor to the screen, lets the frame glide after it, sizes it from the
 * sticker's dimensions and then places the bar of tools, which needs the finished frame.
 * TryBeginKnob turns a press into a gesture and stores the size, turn and vector it started from.
 * FacesCamera also serves the pins and the selection, which ask whether the car hides a point.
 */
using Vantor.Audio;

namespace Vantor.UI.Garage;

// The frame that follows the sticker in hand over the screen, with its knobs and a bar of tools.
public sealed partial class GarageStickerPanel
{
    const float FrameSmoothTime = 0.05f, ShortestStep = 0.001f, CornerReachShare = 0.4f, SmallestKnob = 64f, KnobReach = 0.75f;
    const float LeastReach = 44f;    // pixels, for a fingertip on a small screen

    /// <summary>How far behind the skin a point of it may seem to lie.</summary>
    const float SkinDepth = 0.035f;

    [Authored] UiRect selectionFrame, rotateKnob, scaleKnob, moveKnob, flipKnob, handleBar;
    [Authored] UiRect[] cornerKnobs = [];
    [Authored] float handleBarGap = 26f, minFrame = 170f, framePadding = 15f;

    Vector2 framePosition, frameVelocity;
    /// <summary>
    /// False until the frame has a first position; it then jumps to its target instead of gliding
    /// in from where the last sticker was.
    /// </summary>
    bool framePositioned;

    void UpdateFrame(float deltaTime)
    {
        Vector3 anchor = default;
        bool shown = view == View.Edit && !TintOpen && Camera != null && Renderer?.TryGetPlacementWorldAnchor(hand.Selected, out anchor) == true;
        if (!shown || handleLayer.WorldToLocal(Camera!, anchor) is not { } target)
        {
            HideFrame();
            return;
        }
        if (framePositioned)
            framePosition = Smooth.Damp(framePosition, target, ref frameVelocity, FrameSmoothTime, Math.Max(deltaTime, ShortestStep));
        else (framePosition, frameVelocity, framePositioned) = (target, Vector2.Zero, true);

        float scale = CarFrame.Scale.X, padding = 2 * framePadding;
        // A projected size of 200 by 60 with a padding of 15 on each side makes 230 by 90, and the
        // least frame of 170 raises that to 230 by 170. Small stickers thus leave room for the
        // knobs.
        selectionFrame.Size = Vector2.Max(
            new Vector2(ProjectedLength(anchor, Edited!.Width * scale), ProjectedLength(anchor, Edited.Height * scale)) + new Vector2(padding),
            new Vector2(minFrame));
        selectionFrame.LocalPosition = framePosition;
        selectionFrame.Node.LocalRotation = Turn.AboutForward(-rotationDegrees);
        selectionFrame.Node.Active = true;
        PlaceHandleBar();
    }

    void HideFrame()
    {
        framePositioned = false;
        selectionFrame.Node.Active = handleBar.Node.Active = false;
    }

    /// <summary>Below the frame and its knob for turning, or above them where the panel would cover the bar.</summary>
    void PlaceHandleBar()
    {
        UiRect space = handleBar.Parent!;
        Rect frame = selectionFrame.BoundsIn(space), knob = rotateKnob.BoundsIn(space);
        // The bar is placed by its centre, so half its height belongs to the reach. With a gap of
        // 26 and a height of 60 the centre lies 56 below the lower of frame and knob.
        float reach = handleBarGap + handleBar.Height / 2, below = Math.Min(frame.YMin, knob.YMin) - reach;
        float panelTop = editGroup.Active ? editGroup.Rect().BoundsIn(space).YMax : float.MinValue;
        // Up is positive here, so the bar is covered when the panel's top lies above the bar's
        // lower edge. Without an active panel the top is float.MinValue and nothing is covered.
        bool covered = panelTop > below - handleBar.Height / 2;
        handleBar.LocalPosition = framePosition.WithY(covered ? Math.Max(frame.YMax, knob.YMax) + reach : below);
        handleBar.Node.Active = true;
    }

    bool InsideFrame(Vector2 point) => selectionFrame.Node.IsActiveInTree && selectionFrame.Contains(point);

    bool TryBeginKnob(Vector2 point)
    {
        if (!selectionFrame.Node.IsActiveInTree) return false;
        Span<Vector2> corners = stackalloc Vector2[4];
        selectionFrame.GetScreenCorners(corners);
        frameCenterScreen = (corners[0] + corners[2]) / 2;
        float shortSide = Math.Min(Vector2.Distance(corners[0], corners[1]), Vector2.Distance(corners[1], corners[2]));
        // Flipping is done at once and starts no gesture, so it returns before any start values
        // are stored.
        if (Takes(flipKnob, point))
        {
            ToggleFlip();
            UIAudio.Play(UICue.Press);
            return true;
        }
        // Where the reach of two knobs overlaps, the first one asked wins: flip, move, rotate,
        // then scale and the corners. The offset keeps the sticker from jumping to the fingertip.
        if (Takes(moveKnob, point)) (gesture, moveGrabOffset) = (Gesture.MoveSticker, frameCenterScreen - point);
        else if (Takes(rotateKnob, point)) gesture = Gesture.RotateSticker;
        else if (Takes(scaleKnob, point) || Array.Exists(cornerKnobs, knob => Takes(knob, point, shortSide * CornerReachShare)))
            gesture = Gesture.ResizeSticker;
        else return false;
        (gizmoStartSize, gizmoStartRotation, gizmoStartVector) = (sizeFraction, rotationDegrees, point - frameCenterScreen);
        return true;
    }

    static bool Takes(UiRect knob, Vector2 point, float limit = float.MaxValue)
    {
        // A knob 40 wide counts as 64; at a scale of 0.5 its reach is 24, which LeastReach lifts
        // to 44. A corner of a frame whose short side is 100 pixels is then limited to 40, so that
        // the middle stays free.
        float reach = Math.Max(Math.Max(knob.Width, SmallestKnob) * knob.Node.Scale.X * KnobReach, LeastReach);
        return knob.Node.IsActiveInTree && Vector2.Distance(knob.LocalToScreen(knob.Local.Center), point) <= Math.Min(reach, limit);
    }

    /// <summary>Nothing of the car stands before the point.</summary>
    /// <param name="quickly">Leaves out the frames of the windows, for the many pins that ask in every frame.</param>
    bool FacesCamera(Vector3 point, bool quickly = false)
    {
        if (Camera is not { } camera || Renderer is not { } renderer) return false;
        Vector3 way = point - camera.Node.Position;
        float distance = way.Length();
        if (distance < 1e-4f) return false;
        var sight = new Ray(camera.Node.Position, way / distance);
        bool met = quickly ? renderer.RaycastAny(sight, out _, out var hit)
            : renderer.SphereCastAny(sight, radius: 0, Stage.FabricationRuntime?.AnchorSurfaces, out _, out hit);
        // The ray may meet the skin just before the point itself. With the point at 5 and a hit at
        // 4.97 it is seen; a hit at 4.9 hides it.
        return !met || hit.Distance >= distance - SkinDepth;
    }

    /// <summary>In the frame's units.</summary>
    float ProjectedLength(Vector3 point, float length)
    {
        float depth = Math.Max(Vector3.Dot(point - Camera.Node.Position, Camera.Node.Forward), 0.05f);
        // The length is taken as a share of the height the camera sees at that depth. With a field
        // of view of 60 degrees and a depth of 2 that height is about 2.31, so a length of 0.5 on
        // a screen 1080 pixels high covers about 234.
        float pixels = length / (2 * depth * MathF.Tan(Camera.fieldOfView / 2 * Maths.Deg2Rad)) * Camera.PixelRect.Height;
        return pixels / Math.Max(handleLayer.Node.Scale.X, 1e-4f);
    }
}
