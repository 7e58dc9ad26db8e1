using Vantor.Car.Look;
using Vantor.Race;

namespace Vantor.Replay;

// Whoever comes between the lens and the watched car dissolves for as long.
public sealed partial class ReplayCameraController
{
    /// <summary>From another car's middle line to the line of sight: nearer it is gone, farther it is whole.</summary>
    const float GoneWithin = 0.7f, WholeBeyond = 1.5f;

    /// <summary>From a car's middle to the places that are tried.</summary>
    static readonly float[] AlongCar = [-1.8f, -0.6f, 0.6f, 1.8f];

    readonly Dictionary<ReplayActor, CarDissolve> dissolved = [];

    void ClearSight(ReplayActor watched)
    {
        for (int i = 0; i < manager.Actors.Count; i++)
        {
            ReplayActor actor = manager.Actors[i];
            actor.ShowDetail(cameraComponent, isWatched: actor == watched);
            // From the bonnet nobody can come in between, but runs from files also drive through each other.
            bool open = actor == watched || (CurrentShot == ReplayCameraShot.Bonnet && !manager.Recording!.FromFile);
            float fade = open ? 0f : HiddenBy(actor, AimPoint(watched));
            fade = MathF.Max(fade, actor.Leaving01);
            if (!dissolved.TryGetValue(actor, out CarDissolve? look))
            {
                if (fade <= 0f) continue;
                dissolved[actor] = look = new CarDissolve(actor.Node);
            }
            look.Show(fade);
        }
    }

    float HiddenBy(ReplayActor actor, Vector3 target)
    {
        (Vector3 lens, Vector3 middle) = (Node.Position, AimPoint(actor));
        float nearest = float.MaxValue;
        foreach (float along in AlongCar)
        {
            Vector3 place = middle + actor.Node.Forward * along;
            nearest = MathF.Min(nearest, Vector3.Distance(place, Spheres.ClosestOnSegment(place, lens, target)));
        }
        bool isBefore = Vector3.DistanceSquared(lens, middle) < Vector3.DistanceSquared(lens, target);
        float between = isBefore ? 1f - Maths.SmoothRamp(GoneWithin, WholeBeyond, nearest) : 0f;
        return CarMounted ? MathF.Max(between, NearCarFade.Share(lens, actor.Node)) : between;
    }
}
