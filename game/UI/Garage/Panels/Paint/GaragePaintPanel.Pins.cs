using Vantor.Places;
using Vantor.Vehicle;

namespace Vantor.UI.Garage;

// A pin floats over each panel that faces the camera, and one over a front wheel leads to the rims.
public sealed partial class GaragePaintPanel
{
    // Degrees; like the pins, in the order of the elements.
    static readonly float[] AimPitch = [24f, 28f, 22f, 4f, 16f, 8f, 10f];

    // So far apart, the middle of each pin can be tapped.
    const float PinGap = 76f;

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
        WheelPinAnchor wheel = rightWheel.Faces(eye) ? rightWheel : leftWheel;
        rimsPin.Follow(boothView, rimsOpen && wheel.Faces(eye) ? wheel.Centre : null);
    }

    UiRect PinOf(PaintElement element) => pins[(int)element - 1].Node.Rect();

    // A small spoiler lies so close to the trunk that its pin would cover the other.
    static void KeepAbove(UiRect pin, UiRect other)
    {
        Vector2 place = pin.LocalPosition, below = other.LocalPosition;
        float aside = Math.Min(MathF.Abs(place.X - below.X) / PinGap, 1f);
        pin.LocalPosition = place.WithY(Math.Max(place.Y, below.Y + PinGap * (1f - aside * aside)));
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
