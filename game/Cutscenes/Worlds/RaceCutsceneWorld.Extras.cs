/*
 * Spawns, lights and removes the cars that a cutscene adds to a race. SpawnExtras goes through the
 * scene's list, and Spawn finds each car and its pose, stages it and stores it in extras under its
 * actor's number. The placing code looks there to find the car and its drive. An extra without a
 * car or a pose is logged and left out, and the scene goes on.
 */
using Vantor.AI;
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Cutscenes;

// The cars that a scene brings with it.
public sealed partial class RaceCutsceneWorld
{
    /// <summary>
    /// From this many listed extras on, each one spawned is marked as part of a crowd.
    /// </summary>
    const int SmallestCrowd = 4;

    readonly record struct Extra(CarController_V2 Car, ScriptedDisplayDrive? Drive);

    /// <summary>
    /// Indexed by actor. The places of the player and the rivals stay empty, which is how the other
    /// methods tell a race car from a staged one.
    /// </summary>
    readonly Extra[] extras = new Extra[ActorCount];
    bool lightsWarned;

    public void SetActorLights(CutsceneActor actor, bool on)
    {
        if (extras[(int)actor].Car.OrNull() is { } car)
        {
            PreviewCarStaging.InitializePhotoLights(car, on, 1f);
            return;
        }
        if (!lightsWarned)
            Log.Info($"[Cutscene] Lights step on {actor} does nothing: race cars keep the track look's lamps (only staged cars switch).");
        lightsWarned = true;
    }

    /// <summary>
    /// playerGrid must be final by now, since extras without a site are placed from it. A null
    /// scene spawns none, which lets the constructor run before the mark is moved.
    /// </summary>
    void SpawnExtras(CutsceneDefinition? scene)
    {
        if (scene == null || Road == null) return;
        // The first entry for an actor wins; a later one finds the place taken and is passed over.
        foreach (var extra in scene.Extras)
            if (extra is { actor: >= CutsceneActor.Extra1 } && extras[(int)extra.actor].Car == null)
                Spawn(extra, scene.ExtraEngineRuns(extra), isInCrowd: scene.Extras.Count >= SmallestCrowd);
    }

    void Spawn(CutsceneExtra extra, bool engineRuns, bool isInCrowd)
    {
        if (CarOf(extra, out var driver) is not { Model: not null } definition)
        {
            Log.Warning($"[Cutscene] Staged car '{extra.label}' ({extra.actor}) has no car "
                + $"(character '{extra.character}'); it is left out.");
            return;
        }
        // Without a site the pose counts from the mark, as a spot with lateral as X and along as
        // Y: 2 to the right and 10 ahead becomes (2, 10).
        var (site, spot, heading) = string.IsNullOrEmpty(extra.site)
            ? (MarkSite, new Vector2(extra.lateral, extra.along), 0f)
            : (extra.site, extra.siteSpot, extra.siteHeading);
        if (!TrySitePose(site, spot, heading, out Vector3 point, out Vector3 forward))
        {
            Log.Warning($"[Cutscene] Staged car '{extra.label}' has no start pose here; it is left out.");
            return;
        }
        var car = CutsceneCarSource.Stage(definition, driver, point, forward, player.OrNull()?.Node.Parent);
        // Stored before the lights and the first Drive, as both look the car up in extras.
        extras[(int)extra.actor] = new Extra(car, ScriptedDisplayDrive.Attach(car, engineRuns));
        if (car.Node.FindInChildren<SimpleTyreSmoke>() == null) car.Node.Add<SimpleTyreSmoke>();
        car.Node.GetOrAdd<RivalDetail>().IsInCrowd = isInCrowd;
        SetActorLights(extra.actor, extra.lightsOn);
        // This standing pose is recorded too, so Tick holds the car from the next frame on, even
        // if no step ever places it.
        Drive(extra.actor, point, forward, 0f, 0f, float.NaN);
    }

    static CarDefinition? CarOf(CutsceneExtra extra, out BotDriverDefinition driver)
    {
        // With no active story race, or an index outside its opponents, the extra falls back to
        // its own character and car.
        if (!extra.useChaseRival || StoryRaceContext.Active?.Opponents.ElementAtOrDefault(extra.chaseRivalIndex) is not { } rival)
            return CutsceneCarSource.Resolve(CutsceneCarSource.Character(extra.character), extra.car, out driver!);
        driver = rival.Driver;
        return rival.Car;
    }

    void DestroyExtras()
    {
        foreach (var extra in extras) extra.Car.OrNull()?.Node.DestroyNow();
        // Cleared places make later placements and lights find no car.
        Array.Clear(extras);
    }
}
