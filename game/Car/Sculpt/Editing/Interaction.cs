namespace Vantor.BodySculpt;

/// <summary>What a player can take hold of at the place that they have picked: the arrows to the side, up and ahead.</summary>
public enum SculptHandle { None = -1, Free, Tangent, Normal, Across, Rotate }

/// <summary>The fingers on the screen in one frame, in pixels from its lower left.</summary>
public struct PointerFrame
{
    public int count, firstId, secondId;
    public Vector2 first, second;

    /// <summary>It lies on a control and not on the car's stage.</summary>
    public bool firstBlockedByUI, secondBlockedByUI;
}

/// <summary>What moves the camera when a finger does not pull at the body.</summary>
public interface ICameraBridge
{
    void BeginOrbit(Vector2 point);

    void Orbit(Vector2 delta);

    void EndOrbit();

    void Pinch(Vector2 center, float distanceDelta, Vector2 centerDelta);
}

/// <summary>
/// Makes sense of the fingers on a body that is being shaped: a tap picks a line, a drag of an arrow pulls it, and any other drag turns
/// the camera. Lengths in dp are the same on every screen.
/// </summary>
public sealed partial class Interaction
{
    const float DragThresholdDp = 14, FeaturePickRadiusDp = 56, DpiOfOneDp = 160, WidthInDp = 360;

    readonly Camera camera;
    readonly Node rigRoot;
    readonly ICameraBridge cameraBridge;
    readonly FeaturePicker picker;
    readonly float dpiScale;

    Gesture gesture;
    FeatureHit selection, pendingPick;
    int owner;
    Vector2 press, last, pinchCenter;
    float pinchDistance;

    /// <param name="screenDpi">0 where it is not known; the screen's width then counts as that of a phone.</param>
    public Interaction(EditSession session, Camera camera, Node rigRoot, ICameraBridge cameraBridge, float screenDpi)
    {
        ArgumentNullException.ThrowIfNull(session);
        ArgumentNullException.ThrowIfNull(camera);
        ArgumentNullException.ThrowIfNull(rigRoot);
        ArgumentNullException.ThrowIfNull(cameraBridge);
        Session = session;
        this.camera = camera;
        this.rigRoot = rigRoot;
        this.cameraBridge = cameraBridge;
        picker = new FeaturePicker(session);
        dpiScale = Maths.Clamp(screenDpi > 0 ? screenDpi / DpiOfOneDp : Screen.Width / WidthInDp, .8f, 3.5f);
    }

    enum Gesture { None, Pending, Orbit, Sculpt, Pinch, Blocked }

    public event Action SelectionChanged;

    /// <summary>A pull has come to the end of its way.</summary>
    public event Action LimitReached;

    public EditSession Session { get; }
    public int SelectedFeature { get; private set; } = -1;
    public float SelectedPathCoordinate => selection.PathCoordinate;
    public SculptHandle ActiveHandle { get; private set; } = SculptHandle.None;

    /// <summary>How much of the line goes along: from 0 for the place alone to 1 for all of it.</summary>
    public float SelectionStrength { get; set; } = 1;

    public float SelectionRadius => SelectedFeature < 0 ? 0
        : Maths.Lerp(SelectedLine.minimumRadius, SelectedLine.Length, Maths.Clamp01(SelectionStrength));

    Feature SelectedLine => Session.Asset.features[SelectedFeature];

    public void Process(in PointerFrame pointers)
    {
        if (pointers.count == 0) Release();
        else if (gesture == Gesture.Blocked) return;
        else if (gesture == Gesture.Sculpt) GoOnPulling(pointers);
        else if (pointers.count == 1) ProcessOne(pointers);
        else ProcessTwo(pointers);
    }

    /// <summary>Lets go of everything; a pull that has not ended is taken back. Fingers that are still down begin nothing new.</summary>
    public void Cancel()
    {
        if (gesture == Gesture.Sculpt) Session.Cancel();
        else EndOrbit();
        (gesture, ActiveHandle) = (Gesture.Blocked, SculptHandle.None);
    }

    public void Select(in FeatureHit hit)
    {
        (selection, SelectedFeature, SelectionStrength) = (hit, hit.Feature, 1);
        SelectionChanged?.Invoke();
    }

    public void ClearSelection()
    {
        if (gesture == Gesture.Sculpt || SelectedFeature < 0) return;
        (SelectedFeature, ActiveHandle) = (-1, SculptHandle.None);
        SelectionChanged?.Invoke();
    }

    void Release()
    {
        if (gesture == Gesture.Pending) Select(pendingPick);
        EndOrbit();
        if (gesture == Gesture.Sculpt) Session.End();
        (gesture, ActiveHandle) = (Gesture.None, SculptHandle.None);
    }

    void EndOrbit()
    {
        if (gesture == Gesture.Orbit) cameraBridge.EndOrbit();
    }

    void ProcessOne(in PointerFrame pointers)
    {
        switch (gesture)
        {
            case Gesture.None when pointers.firstBlockedByUI:
            case Gesture.Pinch:
                gesture = Gesture.Blocked;
                break;
            case Gesture.None:
                Touch(pointers);
                break;
            case Gesture.Pending or Gesture.Orbit when pointers.firstId != owner:
                Cancel();
                break;
            default:
                Move(pointers.first);
                break;
        }
    }

    void Touch(in PointerFrame pointers)
    {
        (owner, press, last) = (pointers.firstId, pointers.first, pointers.first);
        GizmoPose pose = Pose();
        ActiveHandle = HitHandle(pose, press);
        if (ActiveHandle != SculptHandle.None)
        {
            BeginDrag(pose);
            return;
        }
        picker.Pick(camera, rigRoot, press, FeaturePickRadiusDp * dpiScale, out pendingPick);
        gesture = Gesture.Pending;
    }

    void Move(Vector2 point)
    {
        if (gesture == Gesture.Pending && Vector2.Distance(point, press) > DragThresholdDp * dpiScale)
        {
            (gesture, last) = (Gesture.Orbit, press);
            cameraBridge.BeginOrbit(press);
        }
        if (gesture == Gesture.Orbit) cameraBridge.Orbit(point - last);
        last = point;
    }

    void ProcessTwo(in PointerFrame pointers)
    {
        if (gesture != Gesture.Pinch && (pointers.firstBlockedByUI || pointers.secondBlockedByUI))
        {
            EndOrbit();
            gesture = Gesture.Blocked;
            return;
        }
        Vector2 center = (pointers.first + pointers.second) / 2;
        float distance = Vector2.Distance(pointers.first, pointers.second);
        if (gesture == Gesture.Pinch) cameraBridge.Pinch(center, distance - pinchDistance, center - pinchCenter);
        else EndOrbit();
        (gesture, pinchCenter, pinchDistance) = (Gesture.Pinch, center, distance);
    }
}
