/*
 * Makes a replay actor out of a cloned car in two stages. Configure works on the inactive clone:
 * it strips the effect nodes that were copied along, switches off what drives the car, points the
 * effects at the actor as their source and reads the look of the real car. Activate runs once the
 * clone is active and applies what Configure could only note, such as underglow and light weave.
 * The car's parts are looked up once in ConnectEffects and kept in fields.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Replay;

// Turns the copy of a car into a puppet whose lamps, smoke and voices listen to the actor.
public sealed partial class ReplayActor
{
    /// <summary>
    /// These names must match in full, the prefixes below only at the start: "TyreMark_7" is
    /// caught, but "NitroTrail2" is not.
    /// </summary>
    static readonly string[] EffectNames = ["WindLines", "Brake Squeal Audio", "NitroAura", "NitroTrail", "SimpleTyreSmoke", "RainSpray",
        "WallSparks", "WallEmbers", "WallSparkFlash"];

    static readonly string[] EffectPrefixes =
    [
        "WheelspinSmoke_", "LateralSmoke_", "WallSmoke_", "CarSparks_", "WallContact_", "CarContact_", "TyreMark_",
        "ExhaustSmoke_", "ExhaustFlame_", "ExhaustGlow_", "Impact_", "BodyWindLine_", "PositionLightTrail_",
    ];

    CarController_V2 car;
    CarVisuals carVisuals;
    ProceduralEngineAudio? engineAudio;
    ProceduralTyreAudio? tyreAudio;
    RearLightGlowController? rearGlow;
    ExhaustController exhaust;
    CarImpactFeedback impactFeedback;
    BodyWindLinesController bodyLines;
    PositionLightTrailController lightTrails;
    /// <summary>
    /// Noted by TakeOverFrom and applied in Activate. Null means that the source had no underglow
    /// to take over, and the copy's own is then left alone.
    /// </summary>
    UnderglowCustomization? underglowState;
    LightWeaveCustomization lightWeaveState = LightWeaveCustomization.Stock;

    /// <summary>What must stand still while the replay does.</summary>
    Component[] movingEffects = [];

    /// <param name="clone">Still inactive.</param>
    public static ReplayActor Configure(Node clone, ReplayCarRecording recording)
    {
        // Goes first, so that ConnectEffects does not find a copied effect node and the clone does
        // not carry it beside a new one.
        RemoveClonedRuntimeEffects(clone);
        ReplayActor actor =
            clone.Add(new ReplayActor { data = recording, track = new ReplayTrack(recording, GameManager.Instance?.Track) });
        actor.SwitchOffDriving();
        actor.ConnectEffects();
        if (recording.Source.IsAlive()) actor.TakeOverFrom(recording.Source.Node);
        return actor;
    }

    /// <summary>Call it once the clone is active.</summary>
    public void Activate()
    {
        // The second sweep also catches driving parts that were added or switched on since the one
        // in Configure.
        SwitchOffDriving();
        if (data.Source.IsAlive()) BodySculptApplicator.ApplyToCopy(Node, data.Source.Node);
        Nitro.Configure(car.NitroTuning, data.NitroStage);
        engineAudio?.BeginReplayControl();
        engineAudio?.Node.Get<AudioSource>()!.Spatial = false;
        tyreAudio?.BeginReplayControl();
        if (underglowState is { } underglow) CarVisualCustomizationApplicator.ApplyUnderglow(car, underglow);
        CarVisualCustomizationApplicator.ApplyLightWeave(car, lightWeaveState);
        carVisuals?.SetHeadlightsOn(data.HeadlightsOn);
        RefreshRuntimeVoices();
    }

    /// <summary>Whether a node of this name is one that a car's effects make for themselves, and a copy would make again.</summary>
    public static bool IsRuntimeEffectName(string name) =>
        EffectNames.Contains(name) || EffectPrefixes.Any(prefix => name.StartsWith(prefix, StringComparison.Ordinal));

    public static void RemoveClonedRuntimeEffects(Node root)
    {
        // Skip(1) spares the car itself, whatever its name. Reverse reads the whole list before
        // the first node is destroyed, so the tree does not change while it is walked, and nodes
        // found last go first.
        foreach (Node node in root.Tree().Skip(1).Where(node => IsRuntimeEffectName(node.Name)).Reverse()) node.DestroyNow();
    }

    // The actor chooses the car's version itself: a long lens shows a far car large.
    void SwitchOffDriving()
    {
        Puppet.Freeze(Node);
        foreach (Component part in Node.FindAllInChildren<Component>())
        {
            // The actor is exempt from the test, or it could switch itself off.
            if (part is RivalDetail || (part != this && Puppet.Drives(part))) part.Enabled = false;
        }
    }

    void ConnectEffects()
    {
        (car, carVisuals, rearGlow) =
            (Node.Get<CarController_V2>()!, Node.Get<CarVisuals>()!, Node.FindInChildren<RearLightGlowController>());
        (engineAudio, tyreAudio) = (Node.FindInChildren<ProceduralEngineAudio>(), Node.FindInChildren<ProceduralTyreAudio>());
        // Comes before the lookups below, which take the smoke, exhaust, impact, spark and line
        // effects for granted. The audio parts and the rear glow may be missing.
        CarEffects.Ensure(car);
        SimpleTyreSmoke smoke = Node.FindInChildren<SimpleTyreSmoke>()!;
        smoke.SetSource(this);
        tyreAudio?.SetSource(this);
        carVisuals?.BeginReplayControl(this);
        Node.Get<CarUnderglowController>()?.BeginReplayControl();
        engineAudio?.Enabled = true;

        exhaust = Node.FindInChildren<ExhaustController>()!;
        impactFeedback = Node.Get<CarImpactFeedback>()!;
        var windLines = Node.Get<CarWindLinesController>()!;
        (bodyLines, lightTrails) = (Node.Get<BodyWindLinesController>()!, Node.Get<PositionLightTrailController>()!);
        exhaust.SetSource(this);
        impactFeedback.SetSource(this);
        Node.Get<WallSparksController_V2>()!.SetSource(this);
        windLines.SetSource(this);
        bodyLines.SetSource(this);
        lightTrails.SetSource(this);
        Component?[] effects =
        [
            smoke, Node.Get<TyreMarkController>(), tyreAudio, rearGlow, carVisuals, exhaust, impactFeedback, windLines, bodyLines, lightTrails,
        ];
        // OfType leaves out the nulls of parts that this car lacks, so whoever walks the array
        // needs no test. The engine's voice is not among them.
        movingEffects = [.. effects.OfType<Component>()];
    }

    void TakeOverFrom(Node source)
    {
        // The sound setup is copied only when both cars have an engine voice.
        if (source.FindInChildren<ProceduralEngineAudio>() is { } voice) engineAudio?.CopySoundCoreSetup(voice);
        source.Get<CarVisuals>()?.StampRestPoseOnto(carVisuals);
        underglowState = source.Get<CarUnderglowController>()?.Customization;
        // Without a light weave on the source the stock look stays, and Activate applies that.
        // Anything added below this line is skipped for such cars.
        if (source.FindInChildren<LightWeaveController>() is not { } weave) return;
        // The clone was copied with the weave's changes on it, so it is set back to stock here,
        // and the look itself follows in Activate.
        weave.RestoreStockOnCopy(Node);
        lightWeaveState = weave.Look;
    }
}
