using Vantor.Car.Look;
using Vantor.Race;

namespace Vantor.Replay;

// A camera by the road gives way once another car hides the watched one. For the camera behind the car, whoever comes in between dissolves.
public sealed partial class ReplayCameraController
{
    /// <summary>Of the watched car: whoever hides more of it hides it from a camera by the road.</summary>
    const float MostHidden = 0.5f;

    /// <summary>Metres beside the way from the lens to the watched car: nearer to it another is gone, farther it is whole.</summary>
    const float GoneWithin = 1f, WholeBeyond = 1.8f;

    readonly Dictionary<ReplayActor, CarDissolve> dissolved = [];

    void ClearSight(ReplayActor watched)
    {
        for (int i = 0; i < manager.Actors.Count; i++)
        {
            ReplayActor actor = manager.Actors[i];
            actor.ShowDetail(cameraComponent, isWatched: actor == watched);
            // Runs from files also drive through each other, and all begin in one place.
            bool open = actor == watched || (CurrentShot != ReplayCameraShot.Chase && !manager.Recording!.FromFile);
            float fade = open ? 0f : Share(actor.Node, watched.Node);
            fade = MathF.Max(fade, actor.Leaving01);
            if (!dissolved.TryGetValue(actor, out CarDissolve? look))
            {
                if (fade <= 0f) continue;
                dissolved[actor] = look = new CarDissolve(actor.Node);
            }
            look.Show(fade);
        }
    }

    bool IsHidden(ReplayActor watched, Vector3 eye)
    {
        if (manager.Recording!.FromFile) return false;
        for (int i = 0; i < manager.Actors.Count; i++)
        {
            ReplayActor actor = manager.Actors[i];
            if (actor != watched && actor.IsThere && Sightlines.HiddenShare(eye, watched.Node, actor.Node) > MostHidden) return true;
        }
        return false;
    }

    float Share(Node car, Node watched)
    {
        Vector3 place = car.Position.Flat, onWay = Spheres.ClosestOnSegment(place, Node.Position.Flat, watched.Position.Flat);
        float between = 1f - Maths.SmoothRamp(GoneWithin, WholeBeyond, Vector3.Distance(place, onWay));
        return CarMounted ? MathF.Max(between, NearCarFade.Share(Node.Position, car)) : between;
    }
}
