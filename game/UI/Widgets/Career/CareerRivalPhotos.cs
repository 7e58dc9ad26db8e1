/*
 * Turns the rivals of a race into car preview requests and hands those, with the image slots and
 * the caller's handle list, to CarPreviewCards. BindSolo asks for one hero view; the first
 * BindPack makes a request for each rival and its view, and the second pairs requests with slots.
 */
using Vantor.Car.Preview;
using Vantor.Rendering;
using CareerRival = Vantor.Story.RaceConfigFactory.CareerRival;

namespace Vantor.UI.Widgets;

/// <summary>
/// Hero must stay first: as the zero value it is what ElementAtOrDefault gives a rival that has no
/// view listed.
/// </summary>
public enum RivalCarView { Hero, HeadOn, Mirrored }

/// <summary>Pictures the rivals of a career race: one alone, or several side by side, each seen its own way.</summary>
public static class CareerRivalPhotos
{
    const float FacingCamera = 180f;
    const string StrangerHolograms = "Y2KHologram/Strangers/";

    public static CarPreviewRequest Request(BotDriverDefinition? driver, CarDefinition? car, RivalCarView view)
    {
        if (car == null) return default;
        var request = driver != null ? CarPreviewRequest.ForBotDriver(driver, car) : CarPreviewRequest.ForStockCar(car);
        return view == RivalCarView.Hero ? request : request.WithAngle(Angle(view));
    }

    public static CarPreviewAngle Angle(RivalCarView view)
    {
        // The turn from the preview's own yaw to 180. From a yaw of 150 that is 30; Mirrored
        // doubles it to 60, for 210, as far past 180 as 150 falls short.
        float toHeadOn = Maths.DeltaAngle(RuntimeCarPreviewService.Settings.carEuler.Y, FacingCamera);
        return view == RivalCarView.HeadOn ? new("career_headon", toHeadOn) : new("career_mirror", 2f * toHeadOn);
    }

    public static void BindSolo(Image? slot, CareerRival rival, List<CarPreviewHandle> handles)
    {
        slot?.PreserveAspect = true;
        CarPreviewCards.BindImage(slot, Request(rival.Driver, rival.Car, RivalCarView.Hero), handles, cropToCar: true);
    }

    public static void BindPack(
        IReadOnlyList<Image> slots, IReadOnlyList<RivalCarView> views, IReadOnlyList<CareerRival> rivals, List<CarPreviewHandle> handles) =>
        BindPack(slots, [.. rivals.Select((rival, i) => Request(rival.Driver, rival.Car, (views ?? []).ElementAtOrDefault(i)))], handles);

    /// <summary>The group is rendered from left to right as the slots stand.</summary>
    public static void BindPack(IReadOnlyList<Image> slots, IReadOnlyList<CarPreviewRequest> requests, List<CarPreviewHandle> handles)
    {
        // All slots are cleared first, as one without a valid request drops out below and would
        // keep its old picture.
        foreach (var slot in slots)
        {
            slot?.PreserveAspect = true;
            CarPreviewCards.Clear(slot);
        }

        // Pairing by index comes before sorting, so each rival keeps its slot: with slots at x 300
        // and 100, the second pair is rendered first.
        var pairs = slots.Zip(requests).Where(pair => pair.First != null && pair.Second.IsValid)
            .OrderBy(pair => pair.First.Rect.ScreenPosition.X).ToList();
        CarPreviewCards.BindGroupImages(pairs.ConvertAll(pair => pair.First), pairs.ConvertAll(pair => pair.Second), handles);
    }

    /// <summary>The shadow of a stranger's figure.</summary>
    public static Y2KHologramSource? FindHologramSource(Sprite? sprite) =>
        sprite == null ? null : Assets.Load<Y2KHologramSource>(StrangerHolograms + sprite.Name);
}
