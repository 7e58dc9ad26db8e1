/*
 * Drives a scripted player through the store screens and reports opening and resting costs for
 * each page. Run boots the player and warms the shaders, then MeasureShops and MeasureParts open
 * pages in turn, each by way of Measure. The pages share one player and follow on from each other,
 * so their order matters.
 */
using Vantor.Car.Preview;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Stores;

namespace Vantor.Tools;

/// <summary>
/// Each page of the stores: how long its pictures take, its longest frame meanwhile, and its frames at rest. "--parts Hangers"
/// measures only that department of the parts store; "--layers" tells what each shader costs with a part tried on; "--long MS" what the
/// frames in sight that took longer waited for.
/// </summary>
public sealed class StoreBench : IBench
{
    ScriptedPlayer player;

    public string Name => "stores";

    /// <summary>
    /// Asked for at each use, so it needs the player that Run boots.
    /// </summary>
    CarShopScreenView Shop => player.View<CarShopScreenView>();

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        player = ScriptedPlayer.Boot(arguments.With("screen", "CarShop").With("save", arguments.Get("save", "mid")));
        player.Wait(1f).Picture();
        // As the title does it, behind which the stores lie.
        foreach (PipelineState state in ShaderWarmupSet.Recorded) Graphics.Warm(state, isForLater: true);
        // Lives until Run ends and so sees the frames of all pages; without the option it is null,
        // which using accepts.
        using var watch = arguments.Has("long") ? new LongFrames(arguments.Get("long", 25f)) : null;
        if (!arguments.Has("parts")) MeasureShops();
        ComingSoonNotice.Held = false;
        string only = arguments.Get("parts", "");
        // Without the option the prefix is empty, which every name starts with, so all departments
        // are measured.
        foreach (StoreIntent intent in Enum.GetValues<StoreIntent>().Where(intent => intent.ToString().StartsWith(only)))
            MeasureParts(intent, arguments.Has("layers"));
    }

    void MeasureShops()
    {
        Measure("market", Shop.SelectMarketplace);
        Measure("dealer", Shop.SelectDealer);
        Measure("detail", () => Shop.OpenDetail(Shop.BuildDealerModelItems().First(item => item.baseRequest.IsValid)));
        Measure("visit", () => player.TapNow("VISIT"));
        Measure("club", () => player.Navigator.OpenClubStore());
        Measure("catalogue", player.Navigator.OpenRimCatalog);
    }

    void MeasureParts(StoreIntent intent, bool layers)
    {
        // Each department is opened from the club store, so that its opening does not depend on
        // the one measured before.
        player.Navigator.OpenClubStore();
        player.WaitFor<ClubStoreScreenView>().Settle();
        Measure($"parts.{intent}", () => player.Navigator.OpenRetailStore(intent));
        if (intent == StoreIntent.DailyCar) return;
        var hall = MenuAreaManager.Instance.Get<RetailStoreArea>();
        // A sample is one pan and the frame drawn after it, so the shelf has moved in each.
        Bench.Report($"stores.parts.{intent}.frame_dragged", Bench.Measure(60, () =>
        {
            hall.PanShelfCamera(Vector2.Left);
            Pictures.DrawFrame();
        }).Median, "ms");
        Measure($"parts.{intent}.focused", () => hall.FocusItem(1));
        if (intent is not (StoreIntent.Rims or StoreIntent.Hangers)) return;
        Measure($"parts.{intent}.tried_on", () => player.TapNow("TRY ON"));
        if (layers) new ShaderCosts().Add().Report();
    }

    void Measure(string page, Action open)
    {
        // The opening counts as the first frame: if it takes 40 ms and the frames after it 30 and
        // 55, filled is 125 and longest 55.
        double filled = Bench.Milliseconds(open), longest = filled;
        // One frame is drawn even if no pictures are pending, as the services are asked only
        // afterwards.
        do
        {
            double frame = Bench.Milliseconds(static () => Pictures.DrawFrame());
            (filled, longest) = (filled + frame, Math.Max(longest, frame));
        }
        while (RuntimeCarPreviewService.IsBusy || PartPictures.IsBusy);

        // Lets the page come to rest first, so that the 60 frames below hold none of its opening.
        player.Settle().Wait(1f).Picture();
        Timings frames = Bench.Measure(60, static () => Pictures.DrawFrame());
        Bench.Report($"stores.{page}.pictures_filled", filled, "ms");
        Bench.Report($"stores.{page}.longest_opening_frame", longest, "ms");
        Bench.Report($"stores.{page}.frame_drawn", frames.Median, "ms");
        Bench.Report($"stores.{page}.frame_allocates", frames.BytesEach, "bytes");
    }
}
