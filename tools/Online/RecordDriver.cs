using System.Globalization;
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// A game that drives one stage for the record boards. The first to do so notes where its car was; the next races against its ghost,
/// and compares.
/// </summary>
public sealed class RecordDriver(Arguments arguments)
{
    const float PictureAfterSeconds = 12f;

    // What a fast car drives in a frame.
    const float TrueWithinMetres = 1.2f;

    readonly string name = arguments.Get("as", ""), notes = arguments.Get("notes", "");
    readonly List<(double Time, Vector3 Place)> own = [], ghost = [];
    ScriptedPlayer player;

    public int Run()
    {
        Log.ConsoleLevel = LogLevel.Warning;
        string address = Console.ReadLine();
        player = ScriptedPlayer.Boot(new Arguments(["--screen", "RecordsModeSelection", "--save", "mid", "--open-held", "--server", address]));
        LocalPlayerProfile.TrySetDisplayName(name, out _);
        player.WaitUntil(() => OnlineStatus.IsOnline && !SupabaseBootstrap.Instance.IsSyncing && LocalPlayerProfile.Tag > 0, "the server");
        player.WaitUntil(() => RecordsRaceContext.TargetRow != null || player.Sees("NO TIMES YET"), "the board").Settle();
        string rival = RecordsRaceContext.TargetRow?.username;

        player.TapNow("raceButton");
        Drive();
        player.WaitFor<PostRaceScreenView>().WaitUntil(() => !SupabaseBootstrap.Instance.IsSyncing, "the upload").Wait(1f);
        Console.WriteLine(FormattableString.Invariant($"{LocalPlayerProfile.Handle} drives {own[^1].Time:F3} s")
            + (rival == null ? "" : $" against the ghost of {rival}"));
        return rival == null ? Remember() : Compare();
    }

    void Drive()
    {
        player.WaitUntil(() => GameManager.Instance is { CurrentState: GameState.Racing, PlayerCar: not null }, "the start");
        CarController_V2 car = GameManager.Instance.PlayerCar;
        car.Node.Add(new SimpleDriver { cornerBias = name == "Ann" ? 0.5f : 0f });
        bool pictured = !arguments.Has("pictures");
        while (GameManager.Instance.CurrentState == GameState.Racing && !GameManager.Instance.FinishPresentationActive)
        {
            player.Frame();
            float time = FinishLineTrigger.Instance.RunElapsed;
            own.Add((time, car.Node.Position));
            if (GhostCar.Instance?.TryGetPosition(out Vector3 place) == true) ghost.Add((time, place));
            if (pictured || time < PictureAfterSeconds) continue;
            pictured = true;
            Directory.CreateDirectory(arguments.Get("pictures", ""));
            player.SavePicture(Path.Combine(arguments.Get("pictures", ""), $"{name}.png"));
        }
    }

    int Remember()
    {
        File.WriteAllLines(notes, own.Select(moment =>
            FormattableString.Invariant($"{moment.Time:F4} {moment.Place.X:F3} {moment.Place.Y:F3} {moment.Place.Z:F3}")));
        return 0;
    }

    int Compare()
    {
        (double Time, Vector3 Place)[] truth = [.. File.ReadLines(notes).Select(line =>
        {
            float[] numbers = Array.ConvertAll(line.Split(' '), text => float.Parse(text, CultureInfo.InvariantCulture));
            return ((double)numbers[0], new Vector3(numbers[1], numbers[2], numbers[3]));
        })];
        List<float> errors = [];
        int next = 1;
        foreach ((double time, Vector3 place) in ghost)
        {
            while (next < truth.Length && truth[next].Time < time) next++;
            if (next == truth.Length) break;
            float share = (float)((time - truth[next - 1].Time) / Math.Max(truth[next].Time - truth[next - 1].Time, 1e-6));
            errors.Add(Vector3.Distance(place, Vector3.Lerp(truth[next - 1].Place, truth[next].Place, share)));
        }
        if (errors.Count == 0)
        {
            Console.WriteLine("No ghost was seen.");
            return 1;
        }
        errors.Sort();
        Console.WriteLine(FormattableString.Invariant(
            $"The ghost was where the car had been, within {errors[errors.Count / 2]:F3} m (median) and {errors[^1]:F3} m (worst)."));
        return errors[^1] < TrueWithinMetres ? 0 : 1;
    }
}
