/*
 * Sends snapshots of a car at 30 m/s along the road to a RemoteCarPredictor, a quarter of a second
 * late. The snapshots come every second frame, while the predictor renders in each one. Once a
 * second has passed, the drawn car must move evenly, also where Progress stops at the line.
 */
using Vantor.Multiplayer;

namespace Vantor.Tests.Online;

/// <summary>How the other player's car moves on a real road.</summary>
public sealed class FriendsCarTests : RaceTest
{
    [Fact]
    public void ThroughASlowLinkTheCarRunsEvenlyUpToTheFinishAndOnBehindIt()
    {
        const float Speed = 30f, Delay = 0.25f, Frame = 1 / 60f;
        var predictor = new RemoteCarPredictor();
        predictor.Bind(Road);
        VehicleSnapshot At(float time)
        {
            // The line is crossed at 3 s: at 2 s the car is 60 m before it, at 4 s 60 m behind.
            Road.GetPointAtDistance(Road.RaceEndDistance + Speed * (time - 3f), out Vector3 point, out Vector3 tangent, out _);
            // The distance of a run grows with each physics step, and no further than the line.
            float progress = Road.RaceLength + MathF.Min(0f, Speed * (MathF.Floor(time / Time.Step) * Time.Step - 3f));
            return new()
            {
                Timestamp = time, Position = point, Rotation = Turn.Look(tangent), LinearVelocity = tangent * Speed, Progress = progress,
            };
        }

        Vector3? last = null;
        for (int frame = 0; frame < 300; frame++)
        {
            float now = frame * Frame;
            if (frame % 2 == 0) predictor.Accept(At(now) with { Sequence = (ushort)(frame / 2 + 1) }, now + Delay);
            predictor.Render(now + Delay, Frame);
            // Even motion is 30 / 60 = 0.5 m a frame; 0.4 to 0.6 m passes.
            if (frame > 60) Assert.InRange(Vector3.Distance(last.Value, predictor.Position), 0.8f * Speed * Frame, 1.2f * Speed * Frame);
            last = predictor.Position;
        }
    }
}
