/*
 * Lets the player drag the front number plate over the car's surface and change its text and kana.
 * Each tick the handle turns pointer input into a ray. A move casts that ray at the car and hands
 * the hit to PlaceAt, which applies and stores an accepted pose, while the release tells the
 * garage that the car has changed. The buttons write to GarageCustomizationStore first and then
 * redraw through ShowStored. OnBind has to run before the rest, since it creates the handle, and
 * OnEnter looks up the front plate.
 */
using Vantor.Car.Look;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;
using static Vantor.Car.Look.LicensePlatePlacement;
using Refusal = Vantor.Car.Look.LicensePlatePlacement.Refusal;

namespace Vantor.UI.Garage;

/// <summary>The number plate: its text, its kana, and where the front one sits on the bumper.</summary>
public sealed class GaragePlatePanel : GaragePanel
{
    /// <summary>Metres round the finger's ray.</summary>
    public const float PickRadius = 0.02f;

    [Authored] UiRect moveGizmo;
    [Authored] Button resetButton, doneButton, textButton, kanaButton;
    [Authored] Text kanaState, hintLabel;
    [Authored] RawImage kanaIcon;
    [Authored] LicensePlatePicture platePicture;
    [Authored] Template textContent;
    [Authored] Color kanaOffTint = new(1f, 1f, 1f, 0.25f);

    CarHandleDrag handle;
    LicensePlateView? frontPlate;
    bool moved;

    static CarDefinition Car => SelectionState.SelectedCar;
    static LicensePlateCustomization Saved => GarageCustomizationStore.GetLicensePlate(Car);

    /// <summary>
    /// The pictures take this plate, so they don't depend on frontPlate, which is null on a car
    /// without a front one.
    /// </summary>
    LicensePlateView? ShownPlate => CarVisualCustomizationApplicator.AnyPlate(Stage.PreviewCar);

    public override UiRect Grip => moveGizmo;

    public override void Tick(float deltaTime)
    {
        switch (handle.UpdatePointer(Garage, Stage.AreaCamera, out Ray ray))
        {
            case CarHandleEvent.Released: EndDrag(); break;
            case CarHandleEvent.Move: DragTo(ray); break;
        }
        // This follows the event handling, so the handle aims at the pose just applied. After a
        // refused move it is given the plate's position, not the finger's.
        if (frontPlate.IsAlive()) handle.Track(Stage.AreaCamera, frontPlate.Node.Position, deltaTime);
        else handle.Hide();
    }

    /// <summary>Moves the front plate to a point of the car's surface, if it may go there.</summary>
    public void PlaceAt(Vector3 point, Vector3 normal)
    {
        if (!frontPlate.IsAlive()) return;
        var mounts = Stage.PreviewCar!.Node.FindInChildren<CarHangerMounts>();
        // A refused point changes neither the plate nor the store, so the last accepted pose stays
        // and the hint gives the reason.
        if (TryPlace(frontPlate, mounts, point, normal, out LicensePlatePose pose, out Refusal refusal))
        {
            frontPlate.ApplyPose(pose);
            moved = true;
            GarageCustomizationStore.SetFrontPlatePose(Car, pose);
        }
        SyncHint(refusal);
    }

    protected override void OnBind()
    {
        handle = new CarHandleDrag(moveGizmo);
        Wire(resetButton, ResetSpot);
        Wire(doneButton, Garage.ClosePlateEditor);
        Wire(textButton, EditText);
        Wire(kanaButton, ToggleKana);
    }

    protected override void OnEnter()
    {
        handle.Reset();
        frontPlate = CarVisualCustomizationApplicator.FrontPlate(Stage.PreviewCar);
        resetButton.Node.Active = frontPlate != null;
        SyncKana();
        SyncHint(Refusal.None);
    }

    protected override void OnExit()
    {
        handle.Reset();
        handle.Hide();
    }

    void DragTo(Ray ray)
    {
        // The thick ray still finds the surface when the finger is up to 2 cm beside it. A miss,
        // or a stage without a decal renderer, leaves the plate alone and shows the bumper hint.
        if (Stage.DecalRenderer is { } skin && skin.SphereCastAny(ray, PickRadius, out _, out var hit))
            PlaceAt(hit.WorldPoint, hit.WorldNormal);
        else SyncHint(Refusal.OffBumper);
    }

    void EndDrag()
    {
        SyncHint(Refusal.None);
        // The pose was stored during the drag, but the garage is told once, on release, and not at
        // all if no point was accepted.
        if (moved) Garage.NotifyCustomizationChanged();
        moved = false;
    }

    void ResetSpot()
    {
        GarageCustomizationStore.SetFrontPlatePose(Car, default);
        ShowStored();
        handle.Snap();
        SyncHint(Refusal.None);
    }

    void ToggleKana()
    {
        GarageCustomizationStore.SetLicensePlateKana(Car, !Saved.HideKana);
        ShowStored();
    }

    void EditText()
    {
        if (PopupService.Instance is not { IsOpen: false } popups) return;
        // Both are captured now because the popup's callbacks run later: SAVE must write to the
        // car for which the popup was opened, whatever is selected by then.
        var (car, saved) = (Car, Saved);
        int limit = LicensePlateText.MaxLength(saved.HideKana);
        // The filter and the map both pass through DashFor, so a typed '_' is judged as '-' and
        // entered as the field's form of '-'. Each change is cleaned and drawn on the car without
        // being stored.
        var input = new PopupInputDefinition(
            $"UP TO {limit} CHARACTERS", string.Concat(saved.Text.Select(LicensePlateText.ToField)), limit,
            characterFilter: static typed => LicensePlateText.Allowed(DashFor(typed)),
            changed: text => Preview(saved.WithText(LicensePlateText.Clean(text, saved.HideKana))), characterMap: static typed => LicensePlateText.ToField(DashFor(typed)));
        PopupButtonDefinition[] buttons =
        [
            new("SAVE", typed => GarageCustomizationStore.SetLicensePlateText(car, typed.InputValue), style: PopupButtonStyle.Act),
            new("CANCEL", validatesInput: false),
        ];
        // ShowStored runs on closing by either button, so after CANCEL the previewed text does not
        // count as the car's look.
        popups.Show(new PopupRequest(
            "Plate Text", "Leave it empty to use the car's number.", buttons, input, contentPrefab: textContent, closed: _ => ShowStored(),
            payload: new PlateTextPreview(ShownPlate, saved)));
    }

    /// <summary>The letters that a gamepad brings up have an underscore, and no dash.</summary>
    static char DashFor(char typed) => typed == '_' ? '-' : typed;

    void Preview(LicensePlateCustomization plate)
    {
        if (Stage?.PreviewCar is { } car) CarVisualCustomizationApplicator.ApplyLicensePlates(car, plate);
    }

    void ShowStored()
    {
        // The popup can close when the stage or its car is gone, and then there is nothing to
        // redraw.
        if (Stage?.PreviewCar == null) return;
        Garage.NotifyCustomizationChanged();
        SyncKana();
    }

    void SyncKana()
    {
        kanaState.Value = Saved.HideKana ? "OFF" : "ON";
        // The icon below asks for the region texture with its kana even when they are off, and is
        // then faded to a quarter of its opacity instead of disappearing.
        platePicture.Show(ShownPlate, Saved);
        (kanaIcon.Picture, kanaIcon.Tint) = (ShownPlate?.RegionTexture(hideKana: false), Saved.HideKana ? kanaOffTint : Color.White);
    }

    /// <summary>
    /// A refusal outranks the missing front plate, so "ONLY AT THE REAR" appears just when no
    /// listed refusal applies.
    /// </summary>
    void SyncHint(Refusal refusal) => hintLabel.Value = refusal switch
    {
        Refusal.NoBumper or Refusal.OffBumper => "KEEP IT ON THE BUMPER",
        Refusal.WrongFacing => "HAS TO FACE FORWARD",
        Refusal.OnTop => "NOT ON THE BONNET",
        _ when frontPlate == null => "ONLY AT THE REAR",
        _ => "DRAG THE HANDLE TO MOVE THE PLATE",
    };
}
