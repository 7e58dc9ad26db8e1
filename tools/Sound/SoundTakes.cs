/*
 * Turns a subject such as "race:STAGE+40s" into recorded channels. Record picks the method by the
 * word before the colon, and a text of no known shape ends in a usage error. Most methods open an
 * AudioRecording, set a scene going and step the game loop for the length wanted; the engine on
 * its stand is calculated without the loop. SetOff and Isolate are shared with the mix bench.
 */
using Vantor.Audio;
using Vantor.Audio.Synth;
using Vantor.Bakery.Sound;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>What can be recorded. All but an engine on its stand comes through the game's own sources and mixer.</summary>
public static class SoundTakes
{
    public const string Usage = """

            engine:v8 [--muffler Straight] [--induction TurboFlutter] [--stage 4]
            clip:RaceGo    song:ninth-hairpin    garage:20s    prize:4s
            race:vuzezad-s1+40s [--car ID] [--rivals N] [--drift] [--nitro SECOND] [--before tunnel|gallery] [--only music|cars|world]
        """;

    /// <summary>
    /// The run-up is where a car is put down before a roof, and how fast it goes there.
    /// </summary>
    const float FrameSeconds = 1f / 60f, RunUpMetres = 80f, RunUpSpeed = 22f;

    /// <summary>One or two channels.</summary>
    public static float[][] Record(string subject, Arguments arguments) => subject.Split(':', 2) switch
    {
        ["engine", var pack] => [EngineLap(pack, arguments)],
        ["clip", var name] => Play("Sounds/" + name),
        ["song", var name] => Play(Assets.Exists("Music/" + name) ? "Music/" + name : "Music/Stings/" + name),
        ["garage", var seconds] => Garage(SecondsIn(seconds)),
        ["prize", var seconds] => PrizeCar(SecondsIn(seconds), arguments),
        ["race", var what] when what.Split('+') is [var stage, var seconds] => Race(stage, SecondsIn(seconds), arguments),
        _ => throw new UsageException("A sound is one of:" + Usage),
    };

    /// <summary>
    /// The "s" may be left out: "40s" and "40" are both 40. A text that is no number, or one
    /// outside 1 to 600, is refused.
    /// </summary>
    static float SecondsIn(string text) =>
        float.TryParse(text.TrimEnd('s'), out float seconds) && seconds is >= 1f and <= 600f ? seconds : throw new UsageException(Usage);

    static float[] EngineLap(string name, Arguments arguments)
    {
        // Checked first, so that a wrong name is answered with the list of packs.
        if (!TestStand.PackNames.Contains(name)) throw new UsageException($"Choose one of {string.Join(", ", TestStand.PackNames)}.");
        var pack = new EnginePack(TestStand.PackText(name));
        // What is not asked for stays as the pack has it from the factory, with stage 0 and the
        // stock muffler.
        var parts = new CarParts(arguments.Get("induction", TestStand.Factory(name).Induction),
            Stage: arguments.Get("stage", 0), Muffler: arguments.Get("muffler", Muffler.Stock));
        return TestStand.Render(TestStand.Voice(pack, parts), TestStand.LapSeconds, TestStand.Lap(pack));
    }

    static float[][] Play(string path)
    {
        AudioClip clip = Assets.Load<AudioClip>(path) ?? throw new UsageException($"There is no {path}.");
        // Keeps the radio out of the take, which would otherwise be mixed with the clip.
        RadioController.Instance.SetMuted(true);
        using var recording = new AudioRecording();
        // The source plays as soon as it is enabled, so the recording must already be open.
        new Node("Clip").Add(new AudioSource { Clip = clip, PlayOnEnable = true });
        // A little longer than the clip, so that its end is not cut off.
        GameLoop.AdvanceFor(clip.Length + 0.05f);
        return recording.Channels();
    }

    static float[][] Garage(float seconds)
    {
        using var recording = new AudioRecording();
        AmbienceController.SetGarageActive(true);
        new Node("Engine").Add<ProceduralEngineAudio>().PlayIdlePreview(900f, 7600f);
        GameLoop.AdvanceFor(seconds);
        return recording.Channels();
    }

    static float[][] PrizeCar(float seconds, Arguments arguments)
    {
        RewardScenes.Play("prize Car", arguments);
        // Comes after the scene has been set up and before the recording opens, so the take holds
        // only the part that was kept.
        Isolate(arguments.Get<string>("only", null));
        using var recording = new AudioRecording();
        GameLoop.AdvanceFor(seconds, FrameSeconds);
        return recording.Channels();
    }

    static float[][] Race(string stage, float seconds, Arguments arguments)
    {
        // Opened before the race, but emptied once the car is under way, so loading and setting
        // off are not heard.
        using var recording = new AudioRecording();
        TestDrive drive = TestDrive.Open(DriveSetup.From(stage, arguments));
        Isolate(arguments.Get<string>("only", null));
        GameLoop.AdvanceFor(1f);
        SetOff(drive, cornerBias: arguments.Has("drift") ? 1f : 0f);
        // Puts the car 80 m before the roof at speed, so that the open road is heard first and
        // then the change.
        if (arguments.Has("before"))
            drive.Car.TeleportToDistance(RoofAhead(drive.Road, arguments.Get("before", "")) - RunUpMetres, RunUpSpeed);
        recording.Clear();

        // Without --nitro this is the whole length, and no nitro is fired. With --nitro 5 in a
        // take of 40 s it is fired after 5 s and 35 s follow; a value past the end is cut to the
        // end and fires none.
        float nitroAt = Maths.Clamp(arguments.Get("nitro", seconds), 0f, seconds);
        GameLoop.AdvanceFor(nitroAt, FrameSeconds);
        if (nitroAt < seconds) drive.Car.TryActivateNitro();
        GameLoop.AdvanceFor(seconds - nitroAt, FrameSeconds);
        return recording.Channels();
    }

    /// <summary>With a player's foot, which is down all the time: an engine sounds otherwise under a careful one.</summary>
    public static void SetOff(TestDrive drive, float cornerBias)
    {
        // Has to come first, because the next line changes the driver found on the car.
        drive.StartAutopilot(cornerBias);
        drive.Car.Node.Get<SimpleDriver>().pace = SimpleDriver.FlatOut;
    }

    static float RoofAhead(RaceTrack road, string kind)
    {
        // The ends of a tunnel's span may stand in either order, so the lower one is its start. A
        // road without galleries gives an empty list, which ends in the usage error below.
        IEnumerable<float> roofs = kind switch
        {
            "tunnel" => road.BuiltTunnelSpans.Select(span => Math.Min(span.X, span.Y)),
            "gallery" => road.Node.FindInChildren<RockShedGalleries>()?.Galleries.Select(gallery => gallery.startDistance) ?? [],
            _ => throw new UsageException("Expected --before tunnel or --before gallery."),
        };
        // The first roof between start and finish: with starts at 900, 120 and 400 on a race from
        // 200 to 2000, it is 400.
        float[] ahead = [.. roofs.Where(start => start > road.RaceStartDistance && start < road.RaceEndDistance).Order()];
        return ahead.Length > 0 ? ahead[0] : throw new UsageException($"This stage has no {kind}.");
    }

    /// <summary>Silences all but the music, the cars, the world or the cues. With null all is left as it is.</summary>
    public static void Isolate(string kept)
    {
        if (kept == null) return;
        // All four are set on each call, so one part can follow another without a reset in
        // between. They stay so after the take, and a later null does not bring the others back.
        RadioController.Instance.SetMuted(kept != "music");
        CarAudioDuck.Target = kept == "cars" ? 1f : 0f;
        AmbienceSettings.LoadDefault().muted = kept != "world";
        Assets.Load<UIAudioLibrary>(UIAudioLibrary.ResourcePath).masterVolume = kept == "cues" ? 1f : 0f;
    }
}
