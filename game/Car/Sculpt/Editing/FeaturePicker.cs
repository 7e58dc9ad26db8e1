namespace Vantor.BodySculpt;

/// <summary>A place on one of a body's lines, in the rig's space.</summary>
public struct FeatureHit
{
    public int Feature;

    /// <summary>A vertex of the line and the share of the way to the next.</summary>
    public float PathCoordinate;
    public Vector3 Position, Tangent, Normal;
}

/// <summary>Finds the line nearest to a finger, passing over those behind the body.</summary>
public sealed class FeaturePicker(EditSession session)
{
    const float OcclusionReach = .015f, OcclusionSlack = .012f, LeastDepth = 1e-6f;

    public bool Pick(Camera camera, Node rigRoot, Vector2 screenPoint, float radius, out FeatureHit hit)
    {
        hit = new FeatureHit { Feature = -1 };
        Vector3 eye = rigRoot.PointToLocal(camera.Node.Position);
        float best = radius * radius;
        for (int feature = 0; feature < session.Asset.features.Length; feature++)
        {
            int[] path = session.Asset.features[feature].vertices;
            for (int segment = 0; segment < path.Length - 1; segment++)
            {
                ref readonly SurfaceVertex from = ref session.Asset.vertices[path[segment]], to = ref session.Asset.vertices[path[segment + 1]];
                Vector3 a = from.Evaluate(session.State.Values), b = to.Evaluate(session.State.Values);
                Vector3 seenA = camera.WorldToScreen(rigRoot.PointToWorld(a)), seenB = camera.WorldToScreen(rigRoot.PointToWorld(b));
                if (Math.Min(seenA.Z, seenB.Z) <= camera.near) continue;
                float distance = MathUtil.SegmentDistanceSquared(screenPoint, seenA.XY, seenB.XY, out float share);
                if (distance >= best) continue;

                // Half way on the screen is not half way along a line that runs away from the viewer.
                if (!camera.orthographic) share = seenA.Z * share / Math.Max(seenA.Z * share + seenB.Z * (1 - share), LeastDepth);
                Vector3 place = Vector3.Lerp(a, b, share);
                if (IsHidden(eye, place)) continue;
                best = distance;
                hit = new FeatureHit
                {
                    Feature = feature,
                    PathCoordinate = segment + share,
                    Position = place,
                    Tangent = (b - a).NormalizedOr(Vector3.Forward),
                    Normal = Vector3.Lerp(from.normal, to.normal, share).NormalizedOr(Vector3.Up),
                };
            }
        }
        return hit.Feature >= 0;
    }

    bool IsHidden(Vector3 eye, Vector3 place)
    {
        float distance = Vector3.Distance(eye, place);
        return session.Surface.Raycast(new Ray(eye, place - eye), session.State, out SurfaceHit hit, distance + OcclusionReach)
            && hit.Distance < distance - OcclusionSlack;
    }
}
