namespace Vantor.Cutscenes;

// Where the lens stands for a shot, and what it looks at.
public sealed partial class CutsceneCamera
{
    const float DialogueBoxTop = 544f, DialogueReferenceWidth = 1080f, DialogueFreeCentreFallback = 0.252f;
    const float ShortestViewSquared = 1e-4f, OpenLookHeight = 0.9f;

    /// <summary>Width to height of the narrowest picture that the shots are composed for.</summary>
    const float NarrowestAspect = 0.5f;

    readonly record struct View(Vector3 Position, Vector3 Look, Quaternion Rotation, float Fov, float Pitch);

    /// <param name="Spread">Half the distance between two subjects.</param>
    readonly record struct Focus(Vector3 Point, Vector3 Heading, float Spread = 0f);

    /// <summary>The middle of what the dialogue box leaves free, from -1 at the screen's foot to 1 at its top.</summary>
    static float DialogueFreeCentre => Screen.Width < 1 || Screen.Height < 1
        ? DialogueFreeCentreFallback
        : Math.Min(Screen.Width * DialogueBoxTop / (Screen.Height * DialogueReferenceWidth), 0.6f);

    /// <summary>A shot by itself, without blend or shake.</summary>
    public static bool TryPose(CutsceneStep shot, ICutsceneWorld world, float shotAge, out Vector3 position, out Quaternion rotation,
        out float fov) =>
        Unpack(Frame(shot, world, shotAge, null), out position, out rotation, out fov);

    static bool Unpack(View? view, out Vector3 position, out Quaternion rotation, out float fov)
    {
        (position, rotation, fov) = view is { } found ? (found.Position, found.Rotation, found.Fov) : (default, Quaternion.Identity, 60f);
        return view != null;
    }

    /// <param name="talk">At 0 nobody speaks any more, and a shot that left room for the speakers has the picture to itself.</param>
    static View? Frame(CutsceneStep? shot, ICutsceneWorld world, float age, Vector3? orbitBasis, float talk = 1f)
    {
        if (shot == null || FindFocus(shot, world) is not { } focus) return null;
        if (!shot.frameAboveDialogue) talk = 1f;
        float lookHeight = Maths.Lerp(Math.Max(shot.lookHeight, OpenLookHeight), shot.lookHeight, talk);
        Vector3 look = focus.Point + Vector3.Up * lookHeight;
        Vector3? pad = Pad(shot, world);
        Vector3 orbit = Turn.AboutUp(shot.angle + shot.orbitSpeed * age) * (orbitBasis ?? focus.Heading) * (shot.Radius + focus.Spread);
        Vector3 position = (pad ?? focus.Point + orbit) + Vector3.Up * shot.height;
        if (pad == null || LensClearance.LensInsideGeometry(world.Road, position))
            position = LensClearance.PullIn(world.Road, look, position);

        if (shot.aimAtActor && world.ActorTransform(shot.aimActor) is { } aimed) look = aimed.Position + Vector3.Up * lookHeight;
        if (Vector3.DistanceSquared(look, position) < ShortestViewSquared) return null;
        look += Vector3.Cross(Vector3.Up, (look - position).Normalized()) * shot.lookShift;
        float halfHeight = HalfHeightOfView(shot.fov);
        float pitch = shot.frameAboveDialogue ? talk * MathF.Atan(DialogueFreeCentre * halfHeight) * Maths.Rad2Deg : 0f;
        return new View(position, look, Aim(look - position, pitch), 2f * MathF.Atan(halfHeight) * Maths.Rad2Deg, pitch);
    }

    /// <summary>One metre before the lens. In a narrower picture it sees more above and below, and not less at the sides, where cars stand.</summary>
    static float HalfHeightOfView(float fov) =>
        MathF.Tan(fov / 2f * Maths.Deg2Rad) * Math.Max(1f, NarrowestAspect * Screen.Height / Math.Max(Screen.Width, 1));

    static Quaternion Aim(Vector3 view, float pitchDown) => Turn.Look(view) * Turn.AboutRight(pitchDown);

    /// <summary>The ground under a camera that stands still. An orbit has none, and stands in for a missing place.</summary>
    static Vector3? Pad(CutsceneStep shot, ICutsceneWorld world)
    {
        if (shot.shot == CutsceneShotKind.Orbit) return null;
        if (shot.shot == CutsceneShotKind.SitePlanted)
            return world.TrySitePose(shot.fromSite, new(shot.padAlong, shot.padOffset), 0f, out Vector3 spot, out _) ? spot : null;
        if (!world.TryRoadFrame(shot.padAlong, out Vector3 centre, out _, out Vector3 right, out float halfWidth)) return null;
        float usable = Math.Max(halfWidth - CutscenePoseRules.EdgeMargin, 0.5f);
        return centre + right * (shot.shot == CutsceneShotKind.RoadPad ? shot.PadSide * usable : shot.padOffset);
    }

    static Focus? FindFocus(CutsceneStep shot, ICutsceneWorld world)
    {
        if (world == null) return null;
        if (shot.focus == CutsceneFocus.Site) return PlaceFocus(shot, world);
        var (first, second) = shot.focus switch
        {
            CutsceneFocus.NamedPair => (shot.pairA, shot.pairB),
            CutsceneFocus.Pair => (CutsceneActor.Player, CutsceneActor.Rival1),
            CutsceneFocus.Rival1 => (CutsceneActor.Rival1, CutsceneActor.Rival1),
            >= CutsceneFocus.Extra1 and <= CutsceneFocus.Extra6 => ((CutsceneActor)(shot.focus - 1), (CutsceneActor)(shot.focus - 1)),
            _ => (CutsceneActor.Player, CutsceneActor.Player),
        };
        Node? other = world.ActorTransform(second);
        Node? main = world.ActorTransform(first) ?? other ?? world.ActorTransform(CutsceneActor.Player)
            ?? world.ActorTransform(CutsceneActor.Rival1);
        if (main == null) return null;
        other ??= main;
        return new Focus((main.Position + other.Position) / 2f, CutscenePoseRules.Flat(main.Forward),
            Vector3.Distance(main.Position, other.Position) / 2f);
    }

    static Focus? PlaceFocus(CutsceneStep shot, ICutsceneWorld world)
    {
        if (shot.shot == CutsceneShotKind.SitePlanted)
        {
            bool found = world.TrySitePose(shot.fromSite, new(shot.aimAlong, shot.aimOffset), 0f, out Vector3 spot, out Vector3 facing);
            return found ? new Focus(spot, facing) : null;
        }
        return world.TryRoadFrame(shot.aimAlong, out Vector3 centre, out Vector3 tangent, out Vector3 right, out _)
            ? new Focus(centre + right * shot.aimOffset, CutscenePoseRules.Flat(tangent))
            : null;
    }
}
