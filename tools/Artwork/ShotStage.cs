/*
 * Turns a Shot into a finished picture. Take resets the engine, builds studio, road and cars, and
 * either lets parked cars settle or drives the first car up to the place with the camera
 * following. It then captures a picture of twice the wanted size and halves it. The engine's state
 * is static, so the steps depend on their order, beginning with the reset.
 */
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Takes a shot: its cars drive up to the place, so that they lean, slide and smoke as they do in a race.</summary>
public static class ShotStage
{
    /// <summary>
    /// At 24 metres a second the 90 metres take just under 4 seconds. LongestRun, in seconds of
    /// game time, ends the drive of a car that never arrives.
    /// </summary>
    const float RunUp = 90f, RunUpSpeed = 24f, LongestRun = 20f;

    /// <summary>The last stretch is drawn, for what appears only while it is seen.</summary>
    const float SeenMetres = 3f;

    /// <summary>Far enough for the flame to have grown.</summary>
    const float BoostMetres = 14f;

    public static Texture Take(Shot shot)
    {
        GameLoop.Reset();
        LightingGlobals.Install();
        PreviewStudioRig studio = shot.SetUpStudio();
        // Twice the size each way, so that Halved can average four pixels into one and smooth the
        // edges.
        Screen.Size = new Int2(2 * studio.width, 2 * studio.height);
        var view = new RoadView(shot.Level);
        studio.captureCamera = view.Camera;
        studio.SetStagedTrack(view.Track.Node);
        view.Show(shot.Conditions);
        view.SwitchOffHeadlight();
        float place = shot.Place;
        // The list is filled at once; a lazy query would spawn the cars again whenever it was
        // read.
        List<Node> cars = [.. studio.cars.Select((slot, row) => Stage(slot, row, studio, shot, place).Node)];
        // Compares a car only with those after it, which covers each pair once.
        for (int row = 0; row < cars.Count; row++) LicensePlateView.GiveOwnNumber(cars[row], cars.Skip(row + 1));
        studio.SetStagedCars(cars);

        if (shot.Chain != 0f) HangChain(RoadOf(studio), place + shot.Chain);
        Frame(studio, shot, place);
        // The first car is the one the camera follows. Parked cars, or a scene without any, get
        // one second to settle instead.
        if (studio.StagedCars is [var hero, ..] && !shot.Parked) DriveUp(hero.Get<CarController_V2>(), studio, shot, place);
        else GameLoop.AdvanceFor(1f);
        Pictures.DrawFrame();
        Texture picture = Pictures.Capture();
        if (shot.SnowFrom is { } roadFrom) Winter.Cover(picture, roadFrom);
        return Halved(picture);
    }

    static RaceTrack RoadOf(PreviewStudioRig studio) => studio.StagedTrack.Get<RaceTrack>();

    static CarController_V2 Stage(PreviewCarSlot slot, int row, PreviewStudioRig studio, Shot shot, float place)
    {
        RaceTrack road = RoadOf(studio);
        CarController_V2 car = shot.CarNamed(slot.label).Spawn(studio.backgroundTrack, road, null);
        car.Node.Get<CarVisuals>().SetHeadlightsOn(slot.headlights);
        car.Node.Get<CarDetail>().Level = CarDetailLevel.Show;
        // Cars alternate between the lane and its mirror image, each one gap further on. With
        // place 500, gap 7 and a run-up, the second car starts at 500 + 7 - 90 = 417.
        float lane = row % 2 == 0 ? shot.Lane : -shot.Lane, start = place + row * shot.Gap - (shot.Parked ? 0f : RunUp);
        car.TeleportToDistance(road.AdvanceRaceDistance(0f, start), shot.Parked ? 0f : RunUpSpeed, lane);
        if (shot.Parked) return car;
        car.Node.Add(new SimpleDriver { cornerBias = slot.driftSmoke ? 1f : 0f, lane = lane });
        car.SetFrozen(false);
        return car;
    }

    static void HangChain(RaceTrack road, float place)
    {
        road.GetPointAtDistance(road.AdvanceRaceDistance(0f, place), out Vector3 point, out Vector3 tangent, out _);
        Assets.Load<Template>("Artwork/RoadChain")!.Instantiate(point, Turn.Look(tangent));
    }

    static void DriveUp(CarController_V2 car, PreviewStudioRig studio, Shot shot, float place)
    {
        // Positive before the place, zero or less once the car has reached it, which ends the
        // loop.
        float Left() => RoadOf(studio).SignedDistanceDelta(car.RoadDistance, place);
        for (float seconds = 0f; seconds < LongestRun && Left() > 0f; seconds += Time.Step)
        {
            if (shot.Boosts && Left() < BoostMetres && !car.Nitro.Active) Boost(car);
            // Aims two steps ahead of the car: at 24 metres a second and a step of 0.02 seconds,
            // that is 0.96 metres.
            Frame(studio, shot, car.RoadDistance + car.ActualSpeed * 2f * Time.Step, car.LateralOffset);
            if (Left() < SeenMetres) Pictures.DrawFrame();
            else GameLoop.Advance(Time.Step);
        }
    }

    static void Boost(CarController_V2 car)
    {
        car.BeginNitroRace();
        // Charges the bank with just the cost of one shot, so the nitro can fire without having
        // been earned.
        car.Nitro.SetBankCharge(car.Nitro.ShotCost);
        if (!car.TryActivateNitro()) throw new UsageException($"{car.Node.Name} has no nitro");
    }

    static void Frame(PreviewStudioRig studio, Shot shot, float place, float lane = 0f)
    {
        (RaceTrack road, Camera camera) = (RoadOf(studio), studio.captureCamera);
        // Z runs along the road and follows its bends, X goes to the right of it and Y straight
        // up. An eye of 0,2,-8 at place 500 stands over metre 492, 2 metres high.
        Vector3 At(Vector3 spot) => Vector3.Up * spot.Y
            + RacingLineAnalyzer.SampleWorldPoint(road, road.AdvanceRaceDistance(0f, place + spot.Z), 0f)
            + Rightward(road, place + spot.Z) * (lane + spot.X);
        camera.fieldOfView = shot.Lens;
        camera.Node.Position = At(shot.Eye);
        // The roll is multiplied last, so it turns the camera about its own line of sight.
        camera.Node.Rotation = Turn.Look(At(shot.Aim) - At(shot.Eye)) * Turn.Euler(0f, 0f, shot.Roll);
    }

    static Vector3 Rightward(RaceTrack road, float distance)
    {
        road.GetPointAtDistance(road.AdvanceRaceDistance(0f, distance), out _, out Vector3 tangent, out _);
        // For a road along +Z this gives +X. On a slope the product is shorter than 1, hence the
        // normalising.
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
            // Finds the top left of the four source pixels, in the same channel. With a small
            // width of 684, byte 2741 is channel 1 of pixel (1, 1), so the corner is 2 * 5472 + 8
            // + 1 = 10953, in pixel (2, 2).
            int corner = i / 4 / small.Width * 2 * row + i / 4 % small.Width * 8 + i % 4;
            // Adding 2 rounds to the nearest value: a sum of 6 gives 2, not 1. Four times 255
            // still gives 255, so the cast can't overflow.
            to[i] = (byte)((from[corner] + from[corner + 4] + from[corner + row] + from[corner + row + 4] + 2) / 4);
        }
        return small;
    }
}
