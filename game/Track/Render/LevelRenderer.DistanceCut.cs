using Vantor.App;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Track;

// Culling by distance: small things go at the detail distance, rails and wires at the rail distance, and far parts grow coarse.
public sealed partial class LevelRenderer
{
    /// <summary>How far the eye moves before distances are measured again.</summary>
    const float DistanceStep = 5f;

    /// <summary>Detail goes this much beyond its distance and comes back within it.</summary>
    const float DistanceHysteresis = 10f;

    /// <summary>Nearer than this a gallery's roof can show although its road does not.</summary>
    const float RoofDistance = 200f;

    readonly record struct DistancePass(Vector3? Eye, float Detail, float Rail, float Far);

    Cut[] groupCut = [];
    DistancePass? lastDistancePass;

    /// <summary>What distance cuts from a group, seen from a place, without hysteresis.</summary>
    public Cut ExactCut(int group, Vector3 eye) => group >= 0 && group < GroupCount ? CutOf(group, PassFrom(eye), Cut.None, 0f) : Cut.None;

    DistancePass PassFrom(Vector3? eye)
    {
        var detail = GraphicsProfileController.Current.World;
        float near = detail.DetailDistanceScale;
        return new DistancePass(eye, level.detailDistance * near, level.railDistance * detail.RailDistanceScale, level.farDistance * near);
    }

    /// <summary>False when nothing can have changed since the last pass.</summary>
    bool UpdateDistanceCuts(Vector3? eye, bool cellChanged)
    {
        var pass = PassFrom(eye);
        bool follows = lastDistancePass is { } last && last.Detail == pass.Detail && last.Rail == pass.Rail;
        bool hysteresis = follows && EditorEye == null;
        if (follows && !cellChanged && !Moved(lastDistancePass!.Value.Eye, eye, hysteresis ? DistanceStep : 0f)) return false;

        for (int group = 0; group < GroupCount; group++)
            groupCut[group] = CutOf(group, pass, groupCut[group], hysteresis ? DistanceHysteresis : 0f);
        ChooseMeshes(pass, hysteresis ? DistanceHysteresis : 0f);
        lastDistancePass = pass;
        return true;
    }

    void ChooseMeshes(DistancePass pass, float hysteresis)
    {
        for (int i = 0; i < level.farMeshes.Length; i++)
        {
            if (level.farMeshes[i] is not { } far) continue;
            float limit = pass.Far + (groupRenderers[i].Mesh == far ? 0f : hysteresis);
            groupRenderers[i].Mesh = pass.Eye is { } eye && far.Bounds.SqrDistance(eye) > limit * limit ? far : level.groupMeshes[i];
        }
    }

    static bool Moved(Vector3? from, Vector3? to, float metres) =>
        from is { } before && to is { } now ? Vector3.Distance(before, now) > metres : from.HasValue != to.HasValue;

    Cut CutOf(int group, DistancePass pass, Cut before, float hysteresis)
    {
        if (pass.Eye is not { } eye) return Cut.None;
        float edges = DistanceTo(Part.Structures, Part.Fences, Part.Retaining);
        return Beyond(Cut.Rails, edges, pass.Rail) | Beyond(Cut.Trim, edges, pass.Detail)
            | Beyond(Cut.Near, DistanceTo(Part.PlacementsNear), pass.Detail)
            | Beyond(Cut.Mid, DistanceTo(Part.Placements, Part.Wires), pass.Rail)
            | Beyond(Cut.Roofs, DistanceTo(Part.Props, Part.Glow), RoofDistance);

        Cut Beyond(Cut kind, float distance, float limit) => distance > limit + ((before & kind) != 0 ? 0f : hysteresis) ? kind : Cut.None;

        float DistanceTo(params ReadOnlySpan<Part> parts)
        {
            float nearest = float.MaxValue;
            foreach (var part in parts)
                if (GroupRenderer(group, part).Mesh is { VertexCount: > 0 } mesh) nearest = Math.Min(nearest, mesh.Bounds.SqrDistance(eye));
            return MathF.Sqrt(nearest);
        }
    }
}
