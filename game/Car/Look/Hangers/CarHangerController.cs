/*
 * Keeps one hanger instance per bumper in line with the player's choice. Apply remembers the
 * choice, has the mounts measured if a hanger is worn, and lets ApplySlot spawn, replace or retire
 * each instance and then place, turn and colour it. OnLateFrame watches the sculpt version and
 * applies the remembered choice again once the shape has settled. During reshaping the instances
 * are inactive and that watch rests; the end of it applies at once.
 */
namespace Vantor.Car.Look;

/// <summary>Hangs the player's ornaments from a car's bumpers, and keeps them on the surface when the body is reshaped.</summary>
public sealed class CarHangerController : Component
{
    public const float SculptSettleTime = 0.12f, CarScale = 1.15f;

    // A clone of the car brings its hangers along.
    sealed class MountedHanger
    {
        public HangerDefinition? Definition;
        public Node? Instance;
    }

    [Authored] MountedHanger front = new(), rear = new();

    CarHangerCustomization? applied;
    bool reshaping;
    uint seenSculptVersion;
    float sculptSettledAt;

    public CarHangerMounts Mounts => field ??= Node.Get<CarHangerMounts>()!;
    public Node? FrontInstance => front.Instance;
    public Node? RearInstance => rear.Instance;

    protected override int Order => HookOrder.Presentation + 1;

    public void Apply(CarHangerCustomization hangers)
    {
        // Kept so that a change of shape can place the same choice again without the caller.
        applied = hangers;

        // Most cars wear none, and are spared the scan.
        if (hangers.Front.Enabled || hangers.Rear.Enabled) Mounts?.EnsureDerived();
        ApplySlot(front, HangerMountPosition.Front, hangers.Front);
        ApplySlot(rear, HangerMountPosition.Rear, hangers.Rear);
        ShowUnlessReshaping();
    }

    /// <summary>The hangers are hidden while the player drags the body.</summary>
    public void SetReshaping(bool value)
    {
        if (value == reshaping) return;
        reshaping = value;
        if (!reshaping && applied is { } hangers && Mounts != null)
        {
            // Taken before applying, so that OnLateFrame does not mistake the finished drag for a
            // new change and start its wait.
            seenSculptVersion = Mounts.SculptVersion;
            Apply(hangers);
        }
        ShowUnlessReshaping();
    }

    protected override void OnLateFrame()
    {
        if (reshaping || applied is not { } hangers || Mounts == null || (FrontInstance ?? RearInstance) == null) return;
        // Every new version pushes the deadline back, so the costly measuring waits for a pause.
        // Changes at 0.00 s and 0.05 s lead to one update at about 0.17 s.
        if (Mounts.SculptVersion != seenSculptVersion)
            (seenSculptVersion, sculptSettledAt) = (Mounts.SculptVersion, Time.UnscaledNow + SculptSettleTime);
        else if (Time.UnscaledNow >= sculptSettledAt && Mounts.SculptChanged) Apply(hangers);
    }

    void ShowUnlessReshaping()
    {
        FrontInstance?.Active = !reshaping;
        RearInstance?.Active = !reshaping;
    }

    void ApplySlot(MountedHanger hanger, HangerMountPosition position, HangerSlotCustomization slot)
    {
        // A slot that is off, or a car without both hooks, counts as no definition, which retires
        // what hangs there.
        var definition = slot.Enabled && Mounts is { IsComplete: true } ? slot.Definition : null;
        // With the same definition the instance stays and is only moved and recoloured, so its
        // swing carries on.
        if (definition != hanger.Definition)
        {
            hanger.Instance?.Retire();
            (hanger.Definition, hanger.Instance) = (definition, definition == null ? null : Spawn(definition, position));
        }
        if (hanger.Instance is not { } instance) return;

        instance.LocalPosition = definition!.LocalPositionOffset + Mounts.ToSocketSpace(position, slot.LocalOffset);
        instance.Get<ProceduralHangerSwing>()!
            .SetRestRotation(Turn.AboutUp(Mounts.YawFor(position, slot.LocalOffset)) * definition.LocalRotationOffset);
        instance.Get<HangerVisual>()!.ApplyColors(slot.RingColor.Color, slot.StrapColor.Color);
    }

    Node Spawn(HangerDefinition definition, HangerMountPosition position)
    {
        Node instance = definition.Template!.Instantiate(Mounts.For(position));
        (instance.Name, instance.LocalScale) = ($"Hanger_{position}_{definition.Id}", definition.LocalScale * CarScale);
        instance.SetLayerOfTree(Node.Layer);
        if (instance.FindInChildren<MeshRenderer>() is { } model) Node.Get<CarDetail>()?.Add(model, [.. PartModel.VersionsOf(model), null]);
        // This reads the template's rotation as the rest pose; ApplySlot then replaces it with one
        // turned to the bumper's surface.
        instance.GetOrAdd<ProceduralHangerSwing>().Initialize();
        // Searches by material name only if both lists are empty, so lists authored on the
        // template are kept.
        if (instance.GetOrAdd<HangerVisual>() is { RingRenderers: [], StrapRenderers: [] } visual) visual.CaptureRenderers();
        return instance;
    }
}
