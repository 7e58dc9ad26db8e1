/*
 * Boots a scripted player into the garage and times the frames that follow. Without --view, trips
 * to the main menu and back come first. Then each view is pushed onto the same garage screen,
 * timed while it opens and again once it is settled. The suspension, paint and sticker views get a
 * further test that works one of their widgets through MeasureChanges. The one player is used
 * throughout, so each view starts from the state that the views before it left.
 */
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Widgets;

namespace Vantor.Tools;

/// <summary>
/// Coming into the garage, and each of its views: the longest frame while it opens, and its frames at rest. Options: --view NAME,
/// --save NAME, --layers (what each shader costs), --long MS (what happened in the frames that took longer).
/// </summary>
public sealed class GarageBench : IBench
{
    const int OpeningFrames = 70, Visits = 5, RestFrames = 30;

    /// <summary>
    /// The order in which they are pushed. The sticker test taps its way into an editor, so Body
    /// and Fabrication open after that.
    /// </summary>
    static readonly GarageView[] Views =
    [
        GarageView.CarList, GarageView.SideMenu, GarageView.Performance, GarageView.WheelsMenu, GarageView.Suspension,
        GarageView.ExhaustMenu, GarageView.Spoiler, GarageView.Tires, GarageView.PaintMenu, GarageView.Paint, GarageView.RimFinish,
        GarageView.Stickers, GarageView.Body, GarageView.Fabrication,
    ];

    public string Name => "garage";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        var player = ScriptedPlayer.Boot(arguments.With("screen", "Garage").With("open-held", "")
            .With("save", arguments.Get("save", "late")));
        player.Wait(1f).Picture();
        // Made only after the boot and the first picture, so their frames are not told of. Without
        // --long it is null, which using accepts.
        using var watch = arguments.Has("long") ? new LongFrames(arguments.Get("long", 25f)) : null;
        if (!arguments.Has("view")) MeasureArrivals(player);
        // The name has to be spelled as in GarageView, capitals included, or Enum.Parse throws.
        foreach (GarageView view in arguments.Has("view") ? [Enum.Parse<GarageView>(arguments.Get("view", ""))] : Views)
        {
            // The push and the first frame are timed as one, since a player waits for both
            // together.
            double longest = Bench.Milliseconds(() =>
            {
                player.View<GarageScreenView>().Push(view);
                Pictures.DrawFrame();
            });
            for (int i = 0; i < OpeningFrames; i++) longest = Math.Max(longest, Bench.Milliseconds(static () => Pictures.DrawFrame()));
            player.Settle();
            Timings frames = Bench.Measure(60, static () => Pictures.DrawFrame());
            Bench.Report($"garage.{view}.longest_opening_frame", longest, "ms");
            Bench.Report($"garage.{view}.frame_drawn", frames.Median, "ms");
            Bench.Report($"garage.{view}.frame_allocates", frames.BytesEach, "bytes");
            if (arguments.Has("layers")) new ShaderCosts().Add().Report();
            if (view == GarageView.Suspension) MeasureSliderDrag(player.View<GarageScreenView>().Node);
            if (view == GarageView.Paint) MeasureColourPicks(player.View<GarageScreenView>().Node);
            if (view == GarageView.Stickers) MeasureStickerSizes(player);
        }
    }

    // The first pays for what is loaded and compiled once, the others are what a player meets all day.
    static void MeasureArrivals(ScriptedPlayer player)
    {
        for (int visit = 1; visit <= Visits; visit++)
        {
            double away = LongestFrameUntil(player, MenuNavigator.MainMenu, player.Navigator.GoToMainMenu);
            double back = LongestFrameUntil(player, MenuNavigator.Garage, player.Navigator.OpenGarage);
            Bench.Report($"garage.visit_{visit}.longest_frame", back, $"ms; {away:0.0} on the way to the menu");
        }
    }

    static double LongestFrameUntil(ScriptedPlayer player, Type screen, Action go)
    {
        double longest = Bench.Milliseconds(go);
        // Counts settled frames in a row on the wanted screen: one that is not settled after 12
        // that were sets the count back to 0, and 30 more are needed. There is no limit on frames,
        // so the action must lead to that screen.
        for (int rest = 0; rest < RestFrames; rest = player.CurrentScreen == screen && player.IsSettled ? rest + 1 : 0)
            longest = Math.Max(longest, Bench.Milliseconds(static () => Pictures.DrawFrame()));
        return longest;
    }

    static void MeasureSliderDrag(Node garage)
    {
        var slider = garage.FindInChildren<Slider>(Search.ActiveOnly);
        // Runs from 0.3 to 0.585 in 20 steps and starts over, so each step sets a value other than
        // the last.
        MeasureChanges("slider_dragged", step => slider.Normalized = 0.3f + step % 20 * 0.015f);
    }

    static void MeasureColourPicks(Node garage)
    {
        var picker = garage.FindInChildren<ColorPicker>(Search.ActiveOnly);
        MeasureChanges("colour_picked", step => picker.SetSelectedId($"pc-{step % PaintColorCatalog.GridColumns}-5", notify: true));
    }

    static void MeasureStickerSizes(ScriptedPlayer player)
    {
        // The slider is looked up only after these taps and waits, which add a sticker to edit.
        // The texts must match those on the screen.
        player.Tap("rightView").Wait(1f).Tap("ADD").Wait(0.5f).Tap("FIVE POINTS").Wait(1f);
        var slider = player.View<GarageScreenView>().Node.FindDescendant("editGroup").FindInChildren<Slider>();
        MeasureChanges("sticker_sized", step => slider.Normalized = 0.1f + step % 20 * 0.01f);
    }

    /// <summary>
    /// Times the change by itself, then the change with the frame after it, so that the two figures
    /// show what drawing adds. Both runs share one step counter, so the second carries on where the
    /// first stopped. The callers wrap it with a remainder and can take any count.
    /// </summary>
    static void MeasureChanges(string name, Action<int> change)
    {
        int step = 0;
        Bench.Report($"garage.{name}.change", Bench.Measure(40, () => change(step++)).Median, "ms");
        Timings frames = Bench.Measure(40, () =>
        {
            change(step++);
            Pictures.DrawFrame();
        });
        Bench.Report($"garage.{name}.frame_drawn", frames.Median, "ms");
    }
}
