using Vantor.Places;
using Vantor.Vehicle;

namespace Vantor.UI.Garage;

// A pin floats over each panel that faces the camera, and one over a front wheel leads to the rims.
public sealed partial class GaragePaintPanel
{
    // Degrees; like the pins, in the order of the elements.
    static readonly float[] AimPitch = [24f, 28f, 22f, 4f, 16f, 8f, 10f];

    // So far apart, the middle of each pin can be tapped. From further aside one begins to make way, so that it glides.
    const float PinGap = 76f, PinReach = 200f;

    [Authored] PaintPin[] pins = [];
    [Authored] PaintPin rimsPin;

    readonly PaintPinAnchors anchors = new();
    WheelPinAnchor leftWheel, rightWheel;
    bool rimsOpen;
    OrbitAngles? seenFromBefore;    // the first panel was picked

    public override void Tick(float deltaTime)
    {
        if (Stage.AreaCamera is not { } boothView) return;
        Vector3 eye = boothView.Node.Position;
        for (int i = 0; i < pins.Length; i++) pins[i].Follow(boothView, anchors.InSight((PaintElement)(i + 1), eye));
        KeepAbove(PinOf(PaintElement.Spoiler), PinOf(PaintElement.Trunk));
        KeepAbove(PinOf(PaintElement.Roof), PinOf(PaintElement.Spoiler));
        WheelPinAnchor wheel = rightWheel.Faces(eye) ? rightWheel : leftWheel;
        rimsPin.Follow(boothView, rimsOpen && wheel.Faces(eye) ? wheel.Centre : null);
    }

    PaintPin PinOf(PaintElement element) => pins[(int)element - 1];

    // A small spoiler lies close to the trunk, and from behind in line with the roof, so that its pin would cover theirs.
    static void KeepAbove(PaintPin pin, PaintPin other)
    {
        UiRect rect = pin.Node.Rect();
        Vector2 place = rect.LocalPosition, below = other.Node.Rect().LocalPosition;
        float aside = Math.Min(MathF.Abs(place.X - below.X) / PinReach, 1f);
        float missing = Math.Max(below.Y + PinGap + other.LabelRoom - place.Y, 0f);
        rect.LocalPosition = place + new Vector2(0f, missing * (1f - aside * aside) * other.Presence);
    }

    void BindPins()
    {
        foreach (var (pin, element) in pins.Zip(PaintElementSet.Elements)) Wire(pin.Button, () => TapPin(element));
        Wire(rimsPin.Button, Garage.OpenRimFinish);
    }

    void CacheAnchors()
    {
        CarController_V2? car = Stage.PreviewCar;
        anchors.Measure(car);
        (leftWheel, rightWheel) = (WheelPinAnchor.Measure(car, car?.FrontLeftWheel), WheelPinAnchor.Measure(car, car?.FrontRightWheel));
        rimsOpen = Garage.CanOpenWheels;
        Tick(0f);
    }

    void TapPin(PaintElement element)
    {
        if (!CanPaint) return;
        if (selected == element)
        {
            Deselect();
            return;
        }
        selected = element;
        Cancel();
        if (Stage.BoothCamera is not { } camera || anchors.Nearer(element, camera.Node.Position) is not { } point) return;
        seenFromBefore ??= camera.SeenFrom;
        camera.FocusOn(point);
        camera.AimFrom(point - anchors.CarCenter, AimPitch[(int)element - 1]);
    }

    void Deselect()
    {
        selected = null;
        Stage.BoothCamera?.ReleaseFocus();
        if (seenFromBefore is { } before) Stage.BoothCamera?.SeenFrom = before;
        seenFromBefore = null;
        Cancel();
    }

    void SyncPins()
    {
        foreach (var (pin, element) in pins.Zip(PaintElementSet.Elements))
            pin.Show((shown.Has(element) ? shown.Get(element) : SavedColor).Color, element == selected);
        rimsPin.Show(SelectionState.SelectedRimColorForCurrentCar.Color, selected: false);
    }
}
