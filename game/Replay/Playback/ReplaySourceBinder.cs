/*
 * Provides a CarController_V2 for the cars of a recording, and undoes that afterwards. Bind keeps
 * a source that is already there, claims a fitting car from the scene or spawns and dresses a new
 * one, then deactivates the live cars that nobody claimed. Release retires what was spawned and
 * wakes what was parked. The two are tied together only by the caller's lists, so both need the
 * same ones, and Release has to come before the next Bind, which empties them.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Online;
using Vantor.Places;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.Replay;

/// <summary>Finds or makes a car for each ghost of a replay that was put together from files, and parks the scene's other cars.</summary>
public static class ReplaySourceBinder
{
    public static void Bind(ReplayRecording recording, List<Node> spawned, List<Node> parked)
    {
        spawned.Clear();
        parked.Clear();
        // Taken before anything is spawned, so new cars are neither claimed for another recording
        // nor parked below.
        List<CarController_V2> live = [.. Scenes.FindAll<CarController_V2>(Search.ActiveOnly)
            .Where(car => car.Node.Get<ReplayActor>() == null && car.Node.Get<DisplayCar>() == null)];
        HashSet<CarController_V2> claimed = [];

        foreach (ReplayCarRecording car in recording.Cars)
        {
            // Only a recording without a visual snapshot may borrow a car from the scene: Claim
            // does not dress it, so a stored look needs a spawned car.
            car.Source = car.Source.OrNull() ?? (string.IsNullOrWhiteSpace(car.VisualSnapshotJson) ? Claim(live, claimed, car) : null);
            // Spawn sets Source itself, so Adopt below runs for a new car too. If it fails, Source
            // stays null and the loop goes on to the next car.
            if (car.Source != null) claimed.Add(car.Source);
            else if (Spawn(car, ResolveParent()) is { } made) spawned.Add(made.Node);

            if (car.Source != null) car.Adopt(car.Source);
            // ReplayTrack counts its distances from this value in its constructor, so a change
            // after that does not reach them.
            car.StartDistance = GameManager.Instance?.Track?.RaceStartDistance ?? car.StartDistance;
        }

        parked.AddRange(live.Except(claimed).Select(car => car.Node));
        foreach (Node car in parked) car.Active = false;
    }

    public static void Release(ReplayRecording? recording, List<Node> spawned, List<Node> parked)
    {
        foreach (ReplayCarRecording car in recording?.Cars ?? [])
        {
            // Must run while the list is still filled, as it alone tells spawned cars from
            // borrowed ones; a borrowed source is kept.
            if (spawned.Contains(car.Source?.Node!)) car.Source = null;
        }
        foreach (Node car in spawned) car.OrNull()?.Retire();
        foreach (Node car in parked) car.OrNull()?.Active = true;
        spawned.Clear();
        parked.Clear();
    }

    public static Node? ResolveParent() => MenuAreaManager.Instance?.Get<RacingArea>()?.Node;

    /// <summary>
    /// A free car of the right model; the player's for the player, and another's for the others, where there is a choice.
    /// </summary>
    public static CarController_V2? Claim(List<CarController_V2> live, HashSet<CarController_V2> claimed, ReplayCarRecording recorded)
    {
        List<CarController_V2> free = live.FindAll(car => !claimed.Contains(car) && car.AppliedDefinitionId == recorded.CarId);
        // Reads as (car is the player's) == (the recording is the player's). If the one free car
        // of the model fails that test it is taken all the same, and a later recording of that
        // model gets null here.
        return free.Find(car => car == GameManager.Instance?.PlayerCar == recorded.IsPlayer) ?? free.FirstOrDefault();
    }

    public static CarController_V2? Spawn(ReplayCarRecording recorded, Node? parent)
    {
        CarDefinition? model = ContentRegistry.GetCarById(recorded.CarId);
        if (model is not { HasTemplate: true } || model.Model?.Instantiate<CarController_V2>(parent) is not { } car)
        {
            Log.Warning($"[Replay] {recorded.Name}: the car id '{recorded.CarId}' no longer resolves to a definition "
                + "with a car template, so the car sits this replay out.");
            return null;
        }

        car.Node.Name = "ReplaySource_" + recorded.Name;
        if (recorded.GhostFrames is [var first, ..]) car.Node.SetPose(first.Position, first.Rotation.Normalized());
        car.ApplyDefinition(model);
        car.ConfigurePerformanceContext(SelectionState.SelectedTrack, VehiclePerformanceModeResolver.ResolveCurrent());
        car.SetFrozen(true);
        car.Node.FindInChildren<ProceduralEngineAudio>()?.ApplyPreset(model.engineAudio);
        Dress(car, model, recorded);
        car.Node.Get<CarVisuals>()?.SetHeadlightsOn(recorded.HeadlightsOn);
        car.Node.Get<CarVisuals>()?.SetHeadlightGlowsVisible(false);
        return recorded.Source = car;
    }

    /// <summary>
    /// The first source that fits wins: the recorded snapshot, the look of a bot whose preferred
    /// car this is, the upgrades the player has installed at present, and last the stock car.
    /// </summary>
    static void Dress(CarController_V2 car, CarDefinition model, ReplayCarRecording recorded)
    {
        GhostMetadata build = WireJson.ReadOrDefault<GhostMetadata>(recorded.VisualSnapshotJson);
        // Asked only whether the snapshot can be used; the request it builds is thrown away.
        if (GhostCar.TryBuildPreviewRequest(build, out _))
        {
            // The copy made by the with expression changes the tyres alone; the rest of the
            // snapshot is worn as recorded.
            GhostCar.Dress(car, model, build with { Tires = TireSettings.Default }, recorded.IsPlayer);
        }
        else if (ContentRegistry.GetBotDriverById(recorded.DriverId) is { } driver && driver.PreferredCar == model)
        {
            if (BotCarSetup.ResolveBuild(driver, model, null!) is { Count: > 0 } parts) car.ApplyUpgrades(parts);
            BotCarDress.ApplyAuthoredLook(car, driver, model);
        }
        else if (recorded.IsPlayer)
        {
            car.ApplyUpgrades(CarPerformanceStore.GetInstalled(model));
            BotCarDress.ApplyPlayersLook(car, model);
        }
        else
        {
            DisplayCarDresser.Dress(car, CarPreviewRequest.ForStockCar(model));
        }
    }
}
