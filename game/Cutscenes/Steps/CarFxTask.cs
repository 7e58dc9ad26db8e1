/*
 * Plays one effect on an actor's car, chosen by step.carFx. Revs and pops are timed from the age
 * that Tick adds up, while an engine switch is done in a single tick. Without a world the step
 * ends at once.
 */
using Vantor.Audio;
using Vantor.Car.Effects;

namespace Vantor.Cutscenes;

/// <summary>Revs a car, pops its exhaust, or switches its engine.</summary>
sealed class CarFxTask(CutsceneStep step) : StepTask
{
    const float MinGap = 0.08f, RevBlip = 0.16f, RevTail = 0.25f;
    const int PopParticles = 6;

    float age;
    int fired;

    /// <summary>
    /// The floor also keeps Rev from dividing by zero.
    /// </summary>
    float Gap => Math.Max(step.FxGap, MinGap);
    bool SwitchesEngine => step.carFx is CutsceneCarFx.EngineOn or CutsceneCarFx.EngineOff;

    public override void Settle(CutsceneHost host)
    {
        // Cut short, an engine switch is still carried out; the others only have the throttle
        // released.
        if (SwitchesEngine) SwitchEngine(host.World?.ActorTransform(step.actor));
        else host.World?.SetActorThrottle(step.actor, 0f);
    }

    protected override bool Tick(CutsceneHost host, float dt)
    {
        if (host.World is not { } world) return true;
        age += dt;
        if (step.carFx == CutsceneCarFx.Rev) return Rev(world);
        if (step.carFx == CutsceneCarFx.Pop) return Pop(world.ActorTransform(step.actor));
        SwitchEngine(world.ActorTransform(step.actor));
        return true;
    }

    bool Rev(ICutsceneWorld world)
    {
        // Time since the latest blip, which never counts past the last one. With 3 blips 0.5 s
        // apart, 0.6 s is 0.1 into the second, so the throttle is on; the step ends at 1.41 s.
        float sinceBlip = age - Gap * Math.Min(Maths.FloorToInt(age / Gap), step.FxCount - 1);
        world.SetActorThrottle(step.actor, sinceBlip < RevBlip ? 1f : 0f);
        return age >= Gap * (step.FxCount - 1) + RevBlip + RevTail;
    }

    bool Pop(Node? car)
    {
        // A long frame fires all the pops that are due. Pops count even without a car, so the step
        // still ends.
        for (; fired < step.FxCount && age >= Gap * fired; fired++)
        {
            if (car == null) continue;
            foreach (ExhaustFlameVfx flame in car.FindAllInChildren<ExhaustFlameVfx>(Search.ActiveOnly)) flame.Burst(PopParticles);
            CutsceneHost.PlayPopClip();
        }
        return fired >= step.FxCount;
    }

    void SwitchEngine(Node? car)
    {
        foreach (var engine in car?.FindAllInChildren<ProceduralEngineAudio>() ?? [])
        {
            if (step.carFx == CutsceneCarFx.EngineOn) engine.BeginScriptedDisplay();
            else engine.Enabled = false;
        }
    }
}
