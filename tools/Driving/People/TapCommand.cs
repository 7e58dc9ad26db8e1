/*
 * Measures how a car answers a steer to the right while it drives on, and prints a row for each
 * pairing of speed, input device and touch length, 24 in all. Run spawns one straight road that
 * the trials share. For each row Try seats a fresh car on it, sends the touch through Input and
 * samples the car after every 0.01 s of GameLoop.
 */
using Vantor.App;
using Vantor.Track;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

public sealed class TapCommand : ICommand
{
    /// <summary>
    /// Settled is degrees of body slip, VisibleTurn degrees of heading, and Afterwards the seconds
    /// still sampled once the touch ends.
    /// </summary>
    const float Settled = 3f, VisibleTurn = 1f, Afterwards = 1f;

    static readonly (string What, float Seconds)[] Taps =
        [("tap of 80 ms", 0.08f), ("tap of 150 ms", 0.15f), ("hold of 0.5 s", 0.5f), ("hold of 1 s", 1f)];

    public string Name => "taps";
    public string Purpose => "Tells what short and long touches of keys and stick do to a car.";
    public string Usage => "[--car CAR [--build 0..4]] [--wet]";

    public int Run(Arguments arguments)
    {
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = LogLevel.Warning;
        GameStartup.Stages.Run(() => { });
        var car = HandlingSubject.CarNamed(arguments.Get("car", "Citizen"));
        var road = new TestRoad { HalfWidth = 100f }.Straight(700f).Spawn();
        Console.WriteLine($"{"",-34}{"seen after",12}{"body swings",13}{"and back",10}{"path turns",12}{"straight after",16}");
        foreach (float kmh in (ReadOnlySpan<float>)[60f, 110f, 160f])
            foreach (bool onKeys in (ReadOnlySpan<bool>)[true, false])
                foreach (var (what, seconds) in Taps)
                {
                    var answer = Try(road, car, arguments.Get("build", 0), arguments.Has("wet"), kmh, onKeys, seconds);
                    Console.WriteLine($"{kmh,4:0} km/h, {(onKeys ? "W and D" : "stick"),-8}{what,-16}{answer.Seen * 1000f,9:0} ms{answer.Swing,12:0}°{answer.Back,9:0}°{answer.Turn,11:0.0}°{answer.Straight,14:0.00} s");
                }
        return 0;
    }

    static (float Seen, float Swing, float Back, float Turn, float Straight) Try(
        RaceTrack road, CarDefinition definition, int build, bool wet, float kmh, bool onKeys, float touch)
    {
        // Disposing it at the end of the trial releases the keys and stick and removes the car, so
        // that the next trial starts without them.
        using var seat = new Seat(definition, build, wet, road, 20f, kmh);
        CarController_V2 car = seat.Car;
        Hold(0f, 0.4f);
        float heading = Turn.Heading(car.Rigidbody.Rotation.Forward), seen = 0f, swing = 0f, back = 0f, turn = 0f, straight = 0f;
        for (float time = 0f; time < touch + Afterwards; time += 0.01f)
        {
            Hold(time < touch ? 1f : 0f, 0.01f);
            float slip = car.BodyDriftAngle;
            // 0 stands for not seen yet, so only the first crossing is kept. The added 0.01 s is
            // the step just driven: a crossing at time 0.12 prints as 130 ms.
            if (seen == 0f && DeltaAngle(heading, Turn.Heading(car.Rigidbody.Rotation.Forward)) > VisibleTurn) seen = time + 0.01f;
            (swing, back) = (MathF.Max(swing, slip), MathF.Max(back, -slip));
            turn = DeltaAngle(heading, Turn.Heading(car.Rigidbody.Velocity.Flat.Normalized()));
            // Ends as the last moment of slip beyond 3°, counted from the release: 0.60 s into a
            // tap of 0.15 s gives 0.45 s. A result near 1 s means that the trial ended before the
            // car had settled.
            if (MathF.Abs(slip) > Settled) straight = MathF.Max(time - touch, 0f);
        }
        return (seen, swing, back, turn, straight);

        void Hold(float right, float seconds)
        {
            if (onKeys)
            {
                Input.SendKey(Key.W, true);
                Input.SendKey(Key.D, right > 0f);
            }
            else
            {
                // With 0.7 on both axes the stick is pushed about as far as when it points
                // straight ahead, 0.99 against 1.
                Input.SendAxis(PadAxis.LeftX, right * 0.7f);
                Input.SendAxis(PadAxis.LeftY, right > 0f ? 0.7f : 1f);
            }
            GameLoop.AdvanceFor(seconds, 0.01f);
        }
    }
}
