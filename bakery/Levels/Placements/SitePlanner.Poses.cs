using Site = Vantor.Bakery.Levels.PlacementSites.Site;

namespace Vantor.Bakery.Levels;

// Where the foot of an object stands, and which way the object looks.
public sealed partial class SitePlanner
{
    const float SightLength = 26f;      // how far along the road the driver is whom a mirror serves

    void Stand(ref Site site, PlacementKind kind, in Candidate candidate, in PlacementRule rule)
    {
        var s = StationAt(site.along);
        var (foot, facing) = candidate.Pose ?? default;
        site.onGround = candidate.OnGround;
        if (candidate.Pose == null)
        {
            var edge = EdgeAt(site.along, site.side);
            float setBack = rule.setBackRail > 0 && EdgeSpans.IsRail((int)edge) ? rule.setBackRail : rule.setBack;
            if (candidate.SetBack > 0) setBack = candidate.SetBack;
            foot = Foot(kind.mount, s, site.side, edge, setBack > 0 ? setBack : kind.setBack, out site.onGround);
            facing = Facing(kind, s, site.side, foot);
        }
        site.position = foot + Vector3.Down * kind.sink;
        site.rotation = Turn.Look(facing) * kind.Basis;
        site.mirrored = kind.mirrorOnLeft && site.side < 0;
        site.scale = kind.Scale;
    }

    Vector3 Foot(PlacementMount mount, in EdgeMesher.Station s, int side, EdgeKind edge, float setBack, out bool onGround)
    {
        onGround = false;
        var edges = data.edgeStyle;
        Vector3 roadEdge = s.Edge(side), outward = s.Out(side), beside = roadEdge + outward * setBack;
        bool pastPaving = EdgeSpans.IsRail((int)edge) && setBack > edges?.railPad;
        if (edges == null || mount == PlacementMount.Strip && !pastPaving) return beside;
        if (mount == PlacementMount.RailTop) return beside + Vector3.Up * edges.BeamTop;

        // What hangs on a wall does so at the height of a rail's top, so that the two make one line.
        if (mount == PlacementMount.WallFace) return roadEdge + outward * edges.wallFootSetback + WallSlope(outward) * edges.BeamTop;

        onGround = ground.PointAt(s.along, side, s.Width(side) + setBack, out var onTerrain);
        if (onGround) return onTerrain;
        if (edge != EdgeKind.Wall || setBack <= edges.wallFootSetback) return beside;

        // The foot would be inside the masonry, so it stands on the wall's cap, which comes down to the ground at the wall's ends.
        float height = Math.Clamp(onTerrain.Y - roadEdge.Y, 0f, edges.WallHeightOr(s.Wall(side)));
        return roadEdge + outward * (edges.wallFootSetback + edges.wallCap / 2) + WallSlope(outward) * height;
    }

    Vector3 WallSlope(Vector3 outward) => Vector3.Up + outward * data.edgeStyle.wallBatter;

    Vector3 Facing(PlacementKind kind, in EdgeMesher.Station s, int side, Vector3 foot)
    {
        // Traffic keeps left, so the left side serves the course's direction and the right side the other.
        int travel = kind.courseOnly || side < 0 ? 1 : -1;
        float along = s.along;
        return kind.aim switch
        {
            PlacementAim.FaceRoad => -s.Out(side),
            PlacementAim.FaceTraffic => -s.forward * travel,
            PlacementAim.Bisector => TowardsLane(-SightLength) + TowardsLane(SightLength) * kind.aimAhead,
            PlacementAim.AlongRoad => s.forward,
            _ => Vector3.Forward,
        };

        Vector3 TowardsLane(float ahead)
        {
            var there = StationAt(along + ahead * travel);
            return ((there.center + there.Edge(-travel)) / 2 - foot).Flat.Normalized();
        }
    }
}
