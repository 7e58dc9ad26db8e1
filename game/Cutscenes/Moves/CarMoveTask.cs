namespace Vantor.Cutscenes;

/// <summary>Drives one car: along the road, out of a site, or on a free path. What cannot be laid out falls back to the road.</summary>
sealed class CarMoveTask(CutsceneStep step) : StepTask
{
    CarMove? move;
    float age;
    bool arrived;

    public override bool IsAside => arrived;
    public override bool CoastsUnderWipe => true;

    public override void Settle(CutsceneHost host)
    {
        host.SetScreech(0f);
        move?.Settle();
    }

    protected override void Begin(CutsceneHost host)
    {
        if (host.World is not { } world)
        {
            Log.Warning($"[Cutscene] '{host.Definition.Id}' has a CarMove step but no 3D world; ignored.");
            return;
        }
        if (step.pathPoints.Count > 0) move = FreePathMove.BuildFreePath(host, step) ?? Missing(host, "for a site path");
        else if (!string.IsNullOrEmpty(step.fromSite)) move = SiteMove.BuildSitePath(world, step) ?? Missing(host, "in this world");
        move ??= step.steerToPath ? new SteeredRoadMove(world, step) : new RoadMove(world, step);
    }

    protected override bool Tick(CutsceneHost host, float dt)
    {
        arrived = move?.Tick(age += dt, dt) ?? true;
        return arrived && move is not { DrivesOn: true };
    }

    CarMove? Missing(CutsceneHost host, string where)
    {
        Log.Warning($"[Cutscene] '{host.Definition.Id}': no site '{step.fromSite}' {where}; moving on the road instead.");
        return null;
    }
}
