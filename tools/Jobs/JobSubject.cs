using Vantor.Story;

namespace Vantor.Tools;

/// <summary>
/// A row of the job table, driven up to a phase of the run (or "End", "Parking" for a customer's car) and some seconds further.
/// --manner (or --device for a beginner), --time and --weather say how; with --strip FRAMES --every SECONDS it goes on from there.
/// </summary>
public sealed class JobSubject : IPictureSubject
{
    public string Name => "job";
    public string Example => "vuzezad.collect+ReturnDrive+12 --manner Wild | vuzezad.parts_run+Departure --strip 8 --every 0.6";
    public Int2 Size => new(1080, 2160);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        string[] parts = what.Split('+');
        var visit = new JobVisit(arguments) { Manner = arguments.Get("manner", Manner.Steady), Device = DeviceOf(arguments) };
        visit.Start(parts[0], offer =>
        {
            offer.time = (int)arguments.Get("time", TimeOfDayOverride.TrackDefault);
            offer.weather = (int)arguments.Get("weather", WeatherOverride.Clear);
        });
        visit.DriveUntil(Moment(parts.ElementAtOrDefault(1) ?? "Departure"));
        if (parts.Length > 2) visit.DriveFor(float.Parse(parts[2]));
        if (arguments.Has("strip")) return visit.Player.Strip(arguments.Get("strip", 8), arguments.Get("every", 0.4f), pass: GoOn);
        if (visit.HasEnded) visit.Player.Wait(3f);
        Texture picture = visit.Player.Picture(leadInFrames: 10);
        foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{what}: {fault}");
        return picture;

        void GoOn(float seconds)
        {
            if (visit.HasEnded) visit.Player.Wait(seconds);
            else visit.DriveFor(seconds);
        }
    }

    public static InputDevice? DeviceOf(Arguments arguments) =>
        arguments.Has("device") ? arguments.Get("device", InputDevice.Keys) : null;

    static Func<bool> Moment(string name) => name switch
    {
        "Departure" => () => true,
        "Parking" => () => CarDeliveryEnds.Instance.OwnsEnding,
        "Slipping" => () => JobVisit.Director.Cargo.RiskCue is CargoRig.CueShifting or "CAR SLIPPING",
        "End" => () => false,
        _ when Enum.TryParse(name, out PartsRunPhase phase) => () => JobVisit.Director.Phase == phase,
        _ => throw new UsageException(
            $"\"{name}\" is none of: End, Parking, Slipping, {string.Join(", ", Enum.GetNames<PartsRunPhase>())}."),
    };
}
