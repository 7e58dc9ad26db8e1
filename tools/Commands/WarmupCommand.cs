using System.Text.Encodings.Web;
using System.Text.Json;
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Stores;

namespace Vantor.Tools;

/// <summary>
/// Records the pipeline states that the title makes ready, by playing a new player's first minutes, opening the garage's views, visiting the
/// car shop and photographing cars in all paints; and those that a race's cover adds, by racing at every hour. Run it again when cars, roads or the HUD are drawn in another way.
/// </summary>
public sealed class WarmupCommand : ICommand
{
    const float FrameSeconds = 1f / 15f, RaceSeconds = 40f;

    static readonly JsonSerializerOptions format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    static readonly (string Stage, string Time, string Weather, string Car)[] races =
        [("vuzezad-s1", "day", "clear", "Citizen"), ("dadoruri-s2", "sunset", "clear", "GT4R"), ("akebi-s1", "night", "rain", "TR86")];

    public string Name => "warmup";
    public string Usage => "";

    public int Run(Arguments arguments)
    {
        if (!ContentCommand.BuildStale()) return 1;
        Log.ConsoleLevel = LogLevel.Warning;
        string[] deviceStates = Record(PlayFirstMinutes, LookRoundGarage, VisitCarShop, PhotoSubject.TakeAllPaints);
        string[] lateStates = Record(() => Array.ForEach(races, race => Drive(race.Stage, race.Time, race.Weather, race.Car)));
        lateStates = [.. lateStates.Select(PipelineState.Parse).Where(ShaderWarmup.ComesLate).Select(ShaderWarmup.WithoutLook)
            .Select(state => state.ToString()).Distinct()];
        File.WriteAllText(Path.Combine(Folders.Content, ShaderWarmupSet.Path + ".json"),
            JsonSerializer.Serialize(new { deviceStates, lateStates }, format) + "\n");
        Console.WriteLine($"{deviceStates.Length} pipeline states, and {lateStates.Length} that come late in a race");
        return 0;
    }

    static string[] Record(params Action[] plays)
    {
        Graphics.StatesDrawn = [];
        foreach (Action play in plays)
        {
            play();
            GameLoop.Reset();
        }
        return [.. Graphics.StatesDrawn.Select(state => state.ToString()).Order(StringComparer.Ordinal)];
    }

    static void PlayFirstMinutes()
    {
        using var season = new Playthrough();
        (season.Newcomer.Player.Draws, season.Newcomer.Player.FrameSeconds) = (true, FrameSeconds);
        season.Enter().PlayNextStep();
    }

    static void LookRoundGarage()
    {
        var player = ScriptedPlayer.Boot("--save mid --screen Garage");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        foreach (GarageView view in GarageSubject.Views.Where(view => !GarageScreenView.IsHeldView(view)))
        {
            player.View<GarageScreenView>().Push(view);
            player.Settle().Wait(1f);
        }
    }

    static void VisitCarShop()
    {
        var player = ScriptedPlayer.Boot("--save mid --screen MainMenu");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        foreach (ShopTab tab in (ShopTab[])[ShopTab.Home, ShopTab.Dealer, ShopTab.Marketplace])
        {
            player.Navigator.OpenCarShop(tab);
            player.Settle().Wait(2f).WaitUntil(() => !RuntimeCarPreviewService.IsBusy, "the cars' pictures");
        }
    }

    static void Drive(string stage, string time, string weather, string car)
    {
        var player = ScriptedPlayer.Boot("--save late --screen MainMenu");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        var options = new Arguments("--time", time, "--weather", weather, "--car", car, "--rivals", "3");
        player.StartRace(DriveSetup.From(stage, options)).Drive(RaceSeconds, cornerBias: 1f);
        GameLoop.Reset();
    }
}
