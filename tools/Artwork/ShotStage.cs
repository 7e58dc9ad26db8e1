using Vantor.Car.Look;
using Vantor.Data;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Takes a shot: its cars drive up to the place, so that they lean, slide and smoke as they do in a race.</summary>
public static class ShotStage
{
    const float RunUp = 90f, RunUpSpeed = 24f, LongestRun = 20f;

    /// <summary>The last stretch is drawn, for what appears only while it is seen.</summary>
    const float SeenMetres = 3f;

    /// <summary>Far enough for the flame to have grown.</summary>
    const float BoostMetres = 14f;

    public static Texture Take(Shot shot)
    {
        GameLoop.Reset();
        LightingGlobals.Install();
        Screen.Size = new Int2(2 * shot.Size.X, 2 * shot.Size.Y);
        var view = new RoadView(shot.Level);
        view.Show(shot.Conditions);
        view.SwitchOffHeadlight();
        float place = shot.Place;
        CarController_V2[] cars = [.. shot.Cars.Select((car, slot) => Spawn(car, slot, shot, view.Track, place))];

        Frame(view, shot, place);
        if (cars.Length > 0 && !shot.Parked) DriveUp(cars[0], view, shot, place);
        else GameLoop.AdvanceFor(1f);
        Pictures.DrawFrame();
        Texture picture = Pictures.Capture();
        if (shot.SnowFrom is { } roadFrom) Winter.Cover(picture, roadFrom);
        return Halved(picture);
    }

    static CarController_V2 Spawn(PlayerEntry entry, int slot, Shot shot, RaceTrack road, float place)
    {
        var track = Array.Find(ContentRegistry.Tracks, track => track.LevelKey == shot.Level);
        CarController_V2 car = entry.Spawn(track, road, null);
        car.Node.Get<CarVisuals>().SetHeadlightsOn(shot.Conditions.LightsOn);
        car.Node.Get<CarDetail>().Level = CarDetailLevel.Show;
        float lane = slot % 2 == 0 ? shot.Lane : -shot.Lane, start = place + slot * shot.Gap - (shot.Parked ? 0f : RunUp);
        car.TeleportToDistance(road.AdvanceRaceDistance(0f, start), shot.Parked ? 0f : RunUpSpeed, lane);
        if (shot.Parked) return car;
        car.Node.Add(new SimpleDriver { cornerBias = shot.Drifts ? 1f : 0f, lane = lane });
        car.SetFrozen(false);
        return car;
    }

    static void DriveUp(CarController_V2 car, RoadView view, Shot shot, float place)
    {
        float Left() => view.Track.SignedDistanceDelta(car.RoadDistance, place);
        for (float seconds = 0f; seconds < LongestRun && Left() > 0f; seconds += Time.Step)
        {
            if (shot.Boosts && Left() < BoostMetres && !car.Nitro.Active) Boost(car);
            Frame(view, shot, car.RoadDistance + car.ActualSpeed * 2f * Time.Step, car.LateralOffset);
            if (Left() < SeenMetres) Pictures.DrawFrame();
            else GameLoop.Advance(Time.Step);
        }
    }

    static void Boost(CarController_V2 car)
    {
        car.BeginNitroRace();
        car.Nitro.SetBankCharge(car.Nitro.ShotCost);
        if (!car.TryActivateNitro()) throw new UsageException($"{car.Node.Name} has no nitro");
    }

    static void Frame(RoadView view, Shot shot, float place, float lane = 0f)
    {
        Vector3 At(Vector3 spot) => Vector3.Up * spot.Y
            + RacingLineAnalyzer.SampleWorldPoint(view.Track, view.Track.AdvanceRaceDistance(0f, place + spot.Z), 0f)
            + Rightward(view.Track, place + spot.Z) * (lane + spot.X);
        view.Camera.fieldOfView = shot.Lens;
        view.Camera.Node.Position = At(shot.Eye);
        view.Camera.Node.Rotation = Turn.Look(At(shot.Aim) - At(shot.Eye)) * Turn.Euler(0f, 0f, shot.Roll);
    }

    static Vector3 Rightward(RaceTrack road, float distance)
    {
        road.GetPointAtDistance(road.AdvanceRaceDistance(0f, distance), out _, out Vector3 tangent, out _);
        return Vector3.Normalize(Vector3.Cross(Vector3.Up, tangent));
    }

    static Texture Halved(Texture large)
    {
        var small = new Texture(large.Width / 2, large.Height / 2);
        ReadOnlySpan<byte> from = large.Pixels<byte>();
        Span<byte> to = small.Edit<byte>();
        int row = large.Width * 4;
        for (int i = 0; i < to.Length; i++)
        {
            int corner = i / 4 / small.Width * 2 * row + i / 4 % small.Width * 8 + i % 4;
            to[i] = (byte)((from[corner] + from[corner + 4] + from[corner + row] + from[corner + row + 4] + 2) / 4);
        }
        return small;
    }
}
