/*
 * Builds, dresses and removes the car that stands for a recorded run. BuildGhostObject needs run
 * to be loaded, since the metadata picks the model and parts and the frames become the motion
 * track. It takes a car of the recorded model or else a copy of the source, stops what drives or
 * sounds, adds the ghost's own components and leaves the node inactive. DestroyGhostObject retires
 * that node and clears the playback state.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Replay;

// The car that is seen: the recorded one in its build, silent, with no beam of its own and nothing to drive it.
public sealed partial class GhostCar
{
    Node ghostGO;
    CarController_V2 ghostSurfacePlacer;
    CarVisuals? ghostVisuals;
    GhostWheelVisuals? ghostWheels;
    RearLightGlowController? ghostRearGlow;
    GhostTyreEffectSource ghostEffects;

    /// <summary>How the recorded car moved, and so when it braked.</summary>
    ReplayTrack motion;
    GhostLook look;

    /// <summary>Gives a car of the definition's model the recorded parts and look.</summary>
    public static void Dress(CarController_V2 car, CarDefinition definition, in GhostMetadata build, bool isOwn = false)
    {
        WheelVisualApplicator.ApplyToCar(car, ResolveWheel(build, definition), refreshTires: true);
        ExhaustVisualApplicator.ApplyToCar(car, ResolveExhaust(build, definition));
        // Wheel and exhaust come through resolvers with a fallback; the spoiler is looked up by
        // its id alone.
        SpoilerVisualApplicator.ApplyToCar(car, ContentRegistry.GetSpoilerById(build.SpoilerId));
        CarVisualCustomizationApplicator.ApplyAll(car, ResolveLook(build, isOwn));
        BodySculptApplicator.Apply(car.Node, build.BodyState);
        CarDecalApplicator.Apply(car.Node, GarageCustomizationStore.DeserializeDecals(build.DecalsJson));
    }

    void BuildGhostObject(CarController_V2 source)
    {
        // The fallback copy is not dressed from the recording: it keeps the source's parts, while
        // its motion is still the recorded one.
        ghostSurfacePlacer = TryInstantiateRecordedCar(source.Node.Parent) ?? CopyOf(source)!;
        ghostGO = ghostSurfacePlacer.Node;
        ghostGO.Name = "GhostCar";
        ghostVisuals = ghostGO.Get<CarVisuals>();
        Puppet.Freeze(ghostGO);
        // Must come before the components below are added, because it disables what it finds on
        // the car at this moment and would reach them too.
        Silence();

        ghostEffects = ghostGO.Add<GhostTyreEffectSource>();
        CarEffects.EnsureForGhost(ghostSurfacePlacer);
        ghostRearGlow = ghostGO.FindInChildren<RearLightGlowController>();
        // After EnsureForGhost, so that smoke which that call adds is also fed from the ghost's
        // source.
        foreach (SimpleTyreSmoke smoke in ghostGO.FindAllInChildren<SimpleTyreSmoke>()) smoke.SetSource(ghostEffects);
        ghostGO.GetOrAdd<RivalDetail>();
        SetLamps();

        look = ghostGO.Add<GhostLook>();
        ghostFade = 1f;
        look.Apply(ghostFade, coverage: 1f, groundOpacity: 0f);
        ghostWheels = GhostWheelVisuals.From(ghostGO);
        var recording = new ReplayCarRecording { FrameInterval = run.FrameInterval };
        recording.GhostFrames.AddRange(run.Frames);
        motion = new ReplayTrack(recording, road: null);
        // It has no place in the world until the run starts or a stage calls for it.
        ghostGO.Active = false;
    }

    CarController_V2? TryInstantiateRecordedCar(Node? parent)
    {
        if (ContentRegistry.GetCarById(run.Metadata.CarId) is not { HasTemplate: true } definition) return null;
        if (definition.Model?.Instantiate<CarController_V2>(parent) is not { } car) return null;
        car.ApplyDefinition(definition);
        Dress(car, definition, run.Metadata, IsOwn);
        return car;
    }

    static CarController_V2? CopyOf(CarController_V2 source)
    {
        // Cloned effects and the light weave are dealt with before the copy joins the source's
        // parent; the body's shape is then taken from the source node.
        Node copy = source.Node.CloneDormant();
        ReplayActor.RemoveClonedRuntimeEffects(copy);
        source.Node.FindInChildren<LightWeaveController>()?.RestoreStockOnCopy(copy);
        copy.SetParent(source.Node.Parent);
        BodySculptApplicator.ApplyToCopy(copy, source.Node);
        return copy.Get<CarController_V2>();
    }

    void Silence()
    {
        foreach (Component part in ghostGO.FindAllInChildren<Component>())
        {
            (part as AudioSource)?.Stop();
            // CarVisuals is disabled here, yet SetLamps still calls it directly through
            // ghostVisuals.
            if (Puppet.Drives(part) || part is CarVisuals or ProceduralEngineAudio or ProceduralTyreAudio or AudioSource or ParticleSystem)
                part.Enabled = false;
        }
    }

    void SetLamps()
    {
        // Without a selected track the lamps count as lit. The steps below then put out glows,
        // lights and beams, so they must follow this call.
        ghostVisuals?.SetHeadlightsOn(SelectionState.SelectedTrack is not { } track || StoryRaceContext.ConditionsFor(track).LightsOn);
        ghostVisuals?.SetHeadlightGlowsVisible(false);
        foreach (Light light in ghostGO.FindAllInChildren<Light>()) light.Enabled = false;
        foreach (VantorHeadlightEmitter beam in ghostGO.FindAllInChildren<VantorHeadlightEmitter>()) beam.SetSuppressed(true);
        foreach (GlowSprite glow in ghostGO.FindAllInChildren<GlowSprite>()) glow.Renderer?.Enabled = false;
    }

    void DestroyGhostObject()
    {
        // May be called with no ghost built: nothing is retired, and the state is reset all the
        // same.
        ghostGO.OrNull()?.Retire();
        ghostGO = null!;
        ghostVisuals = null;
        playing = false;
        vanishing = false;
        stagedLook = StagedLook.None;
    }
}
