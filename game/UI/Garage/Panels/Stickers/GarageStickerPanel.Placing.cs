using Vantor.Audio;
using Vantor.Car.Decals;
using Vantor.Places;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// Where a new sticker goes, and what it looks like there.
public sealed partial class GarageStickerPanel
{
    /// <summary>Metres round the finger's ray.</summary>
    const float PickRadius = 0.02f;

    /// <summary>How far a panel may turn away where the finger only touches its edge.</summary>
    const float EdgeOn = 0.1f;

    const float DefaultSize = 0.15f, ShareOfView = 0.09f, LowestAim = 8f;
    const string DefaultText = "VANTOR";

    /// <summary>Steps from just above the middle of the view, the nearest first.</summary>
    static readonly Vector2[] Probes =
        [new(0, 0), new(0, -1), new(-1, -1), new(1, -1), new(-1, 0), new(1, 0), new(0, -2), new(-2, -1), new(2, -1)];

    /// <summary>The sides that the view buttons show, from the car's middle, and how far from above.</summary>
    static readonly (Vector3 Direction, float Pitch)[] Views =
        [(new(-1, 0, 0), 8), (new(0, 0, 1), 8), (new(1, 0, 0), 8), (new(0, 0, -1), 8), (new(-0.6f, 0, 0.8f), 90)];

    /// <summary>From where the car is seen at first: a new sticker goes to the middle of the view, which is a door then.</summary>
    static readonly (Vector3 Direction, float Pitch) DoorView = (new(2.5f, 0, 1), 22);

    /// <summary>The colours that the player last gave each sticker.</summary>
    readonly Dictionary<string, PaintColor> tintChoices = [];

    Node CarFrame => Renderer?.Node!;

    /// <summary>For the garage's own row of stickers.</summary>
    public void ConfirmBrush(StickerDefinition sticker)
    {
        if (sticker != null && hand == null) PlaceNew(sticker);
    }

    void PlaceNew(StickerDefinition sticker)
    {
        if (Renderer is not { } renderer || Camera is not { } camera || RefusesMore()) return;
        (brushStickerId, brushFinishId) = (sticker.Id, StartingFinish(sticker));
        if (!TryCastAtCar(camera, out int surface, out var hit))
        {
            PopupService.Instance.ShowMessage("TURN THE CAR", "Turn the car so a panel faces you, then pick the sticker again.");
            return;
        }
        (sizeFraction, rotationDegrees) = (DefaultSizeForDistance(hit.WorldPoint, renderer.SurfaceWorldSize(surface)), 0);
        var placement = new DecalPlacement
        {
            StickerId = sticker.Id,
            Text = sticker.IsText ? DefaultText : null,
            SizeFraction = sizeFraction,
            Tint = TintFor(sticker),
            Finish = StickerFinishCatalog.StoredId(brushFinishId),
        };
        SetDimensions(placement, renderer.SurfaceSize(surface));
        renderer.SetPortableAnchor(placement, surface, hit);
        placement.RotationDegrees = renderer.UprightTurn(placement, camera.Node.Right);
        if (renderer.Add(placement) is not (>= 0 and var index)) return;
        UIAudio.Play(UICue.Place);
        SelectDecal(index, isNew: true);
    }

    bool RefusesMore()
    {
        if (Renderer is not { Count: >= CarDecalRenderer.MostStickers }) return false;
        PopupService.Instance.ShowMessage("NO ROOM LEFT", $"A car takes {CarDecalRenderer.MostStickers} stickers. Take one off first.");
        return true;
    }

    bool TryCastAtCar(Camera camera, out int surface, out CarDecalSurface.RayHit hit)
    {
        (surface, hit) = (None, default);
        Rect screen = camera.PixelRect;
        Quaternion tilt = Stage.BoothCamera?.ListTilt ?? Quaternion.Identity;
        foreach (Vector2 probe in Probes)
        {
            Ray sight = camera.ScreenToRay(screen.PointAt(new Vector2(0.5f, 0.55f)) + probe * (0.1f * screen.Width));
            var ray = new Ray(sight.Origin, tilt * sight.Direction);
            if (!Renderer.SphereCastAny(ray, PickRadius, out int found, out var met) || !IsInSight(met, ray)) continue;
            bool isPaint = Renderer.IsPaintSurface(found);
            if (isPaint || surface < 0) (surface, hit) = (found, met);
            if (isPaint) break;
        }
        return surface >= 0;
    }

    /// <summary>A ray that slips in between two lamps, or through a window, meets the far side of the car from within.</summary>
    bool IsInSight(in CarDecalSurface.RayHit hit, in Ray ray) =>
        Vector3.Dot(hit.WorldNormal, ray.Direction) < EdgeOn && FacesCamera(hit.WorldPoint);

    /// <summary>A new sticker takes the same share of the view wherever the camera stands.</summary>
    float DefaultSizeForDistance(Vector3 point, float surfaceWorldSize)
    {
        if (Camera is not { } camera || surfaceWorldSize <= 1e-4f) return DefaultSize;
        float distance = Math.Max(Vector3.Distance(camera.Node.Position, point), 0.1f);
        float view = 2 * distance * MathF.Tan(camera.fieldOfView / 2 * Maths.Deg2Rad);
        return Maths.Clamp(view * ShareOfView / surfaceWorldSize, MinSizeFraction, MaxSizeFraction);
    }

    static void SetDimensions(DecalPlacement placement, float surfaceSize)
    {
        Vector2 size = CarDecalRenderer.StickerSize(
            ContentRegistry.GetStickerById(placement.StickerId), placement.Text, placement.SizeFraction * surfaceSize);
        (placement.Width, placement.Height) = (size.X, size.Y);
    }

    /// <summary>The finish of which most copies lie in the drawer.</summary>
    string StartingFinish(StickerDefinition sticker)
    {
        string fallback = StickerFinishCatalog.Default.Id;
        return sticker.IsFree || !OwnedCar || ClubContentAccess.IsClubItem(sticker.Id) ? fallback
            : StickerInventory.OwnedFinishes(sticker.Id).MaxBy(finish => StickerInventory.AvailableCount(sticker.Id, finish)) ?? fallback;
    }

    Color TintFor(StickerDefinition sticker) => sticker is not { AllowPlayerTint: true } ? Color.White
        : tintChoices.TryGetValue(sticker.Id, out PaintColor chosen) ? chosen.Color
        : PaintColorCatalog.PaletteFor(null).MinBy(paint => Vector3.Dot(paint.Color.Rgb, new Vector3(0.3f, 0.59f, 0.11f))).Color;

    void ShowView(int index)
    {
        if (CarFrame is not { } car) return;
        (Stage.OrbitCamera as PaintBoothCamera)?.AimFrom(car.DirectionToWorld(Views[index].Direction), Views[index].Pitch);
        Stage.OrbitCamera?.ReleaseFocus();
        UIAudio.Play(UICue.Press);
    }

    void AimAt(Vector3 point)
    {
        if (Stage.OrbitCamera is not PaintBoothCamera booth || CarFrame is not { } car) return;
        Vector3 direction = (point - car.Position).NormalizedOr(Vector3.Zero);
        booth.AimFrom(direction, Math.Max(LowestAim, MathF.Asin(Maths.Clamp(direction.Y, -1, 1)) * Maths.Rad2Deg));
    }
}
