/*
 * Turns a prize into a texture and UV rectangle: the rendered photo for a car once it has arrived,
 * else a fixed drawing, else the prize's own icon. KeepCars orders the renders and holds their
 * leases; each callback files its photo and raises CarArrived, after which TryResolve gives the
 * photo in place of the drawing. The state is static, so a KeepCars call replaces the set of the
 * one before, and ReleaseCars or a game loop reset empties it.
 */
using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>Pictures of prizes that bear being shown large. Cars are rendered, and kept for as long as a reel may show them.</summary>
public static class PrizePictures
{
    const int TileDetail = 384;

    static readonly Dictionary<string, (Texture Texture, Rect Uv)> CarPhotos = [];
    static readonly List<CarPreviewHandle> Leases = [];

    static PrizePictures() => GameLoop.Resetting += ReleaseCars;

    public static event Action CarArrived;

    /// <summary>The car as its winner gets it. Not valid for any other prize.</summary>
    public static CarPreviewRequest PhotoOf(WheelSpinPrize prize)
    {
        // The default request stands for no photo; KeepCars drops it by its IsValid.
        if (prize.Kind != WheelSpinPrizeKind.Car || ContentRegistry.GetCarById(prize.DefinitionId) is not { } car) return default;
        var stock = CarPreviewRequest.ForStockCar(car);
        var (rimFinish, rimColor, _) = RimInventory.NewSetLook(stock.Wheel);
        return stock.Wearing(stock.Wheel, stock.Customization with { RimFinish = rimFinish, RimColor = rimColor });
    }

    /// <summary>A car whose photo is not at hand is shown as a drawing.</summary>
    public static bool TryResolve(WheelSpinPrize prize, out Texture texture, out Rect uv)
    {
        if (prize.Kind == WheelSpinPrizeKind.Car && CarPhotos.TryGetValue(prize.DefinitionId, out var photo))
        {
            (texture, uv) = photo;
            return true;
        }
        if (DrawingOf(prize) is not { } path) return prize.TryResolveIcon(out texture!, out uv);

        Sprite? sprite = Assets.Load<Sprite>(path);
        (texture, uv) = (sprite!.Texture, sprite.Uv);
        return true;
    }

    public static void KeepCars(IEnumerable<WheelSpinPrize> prizes)
    {
        ReleaseCars();
        // The same prize may stand in the list more than once; one lease for each definition is
        // enough.
        foreach (WheelSpinPrize prize in prizes.DistinctBy(prize => prize.DefinitionId).Where(prize => PhotoOf(prize).IsValid))
        {
            CarPreviewRequest request = PhotoOf(prize).WithDetail(TileDetail);
            Leases.Add(RuntimeCarPreviewService.Acquire(request, texture =>
            {
                // A null texture files nothing, so the drawing stays, yet CarArrived is raised all
                // the same.
                if (texture != null) CarPhotos[prize.DefinitionId] = (texture, RuntimeCarPreviewService.GetCropUV(request.CacheKey));
                CarArrived.Raise();
            })!);
        }
    }

    public static void ReleaseCars()
    {
        // Photos go together with their leases, and TryResolve falls back to the drawing.
        CarPhotos.Clear();
        CarPreviewCards.ReleaseAll(Leases);
    }

    /// <summary>
    /// An amount equal to the threshold already gets the heap. Null sends TryResolve on to the
    /// prize's icon.
    /// </summary>
    static string? DrawingOf(WheelSpinPrize prize) => prize.Kind switch
    {
        WheelSpinPrizeKind.Silver => prize.Amount < CurrencyIcons.SilverPileFrom ? "UI/Prizes/silver_few" : "UI/Prizes/silver_heap",
        WheelSpinPrizeKind.Gold => prize.Amount < CurrencyIcons.GoldPileFrom ? "UI/Prizes/gold_few" : "UI/Prizes/gold_heap",
        WheelSpinPrizeKind.Car => "UI/Garage/front",
        _ => null,
    };
}
