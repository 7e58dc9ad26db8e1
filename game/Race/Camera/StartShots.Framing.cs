using Vantor.Vehicle;

namespace Vantor.Race;

// An upright picture is narrow. The shots of a start draw back until the car is whole in it, and the gate's word if it can be had.
public sealed partial class StartShots
{
    const float FrameShare = 0.93f, FrameStep = 0.25f, MostFrameRoom = 6f, GateFrameRoom = 12f, NeighbourDistance = 4f, FarthestGate = 30f;
    const int CornersOfACar = 4;

    /// <summary>Of an arrival's way to its slot, at which cars must not be cut off by the picture's edge.</summary>
    const int ArrivalLooks = 4;

    readonly List<Vector3> framed = [];
    readonly List<Node> cutOff = [];

    bool IsUpright => cam.Aspect < 1f;

    /// <summary>Takes in the car, its neighbours on the grid and the gate, or as much of that as there is room for.</summary>
    float FrameStart(Func<float, Vector3> place, float fov)
    {
        framed.Clear();
        FrameCar(Car);
        FrameGate();
        int withoutNeighbours = framed.Count;
        foreach (Entrant entrant in RaceSession.Instance?.Entrants ?? [])
            if (entrant.Car != Car && entrant.Car.IsAlive() && Vector3.Distance(entrant.Car.Node.Position, Target.Position) < NeighbourDistance)
                FrameCar(entrant.Car);
        foreach (var (count, most) in ((int, float)[])[(framed.Count, GateFrameRoom), (withoutNeighbours, GateFrameRoom), (CornersOfACar, MostFrameRoom)])
        {
            framed.RemoveRange(count, framed.Count - count);
            float room = RoomToFrame(place, fov, most);
            if (room < most) return room;
        }
        return MostFrameRoom;
    }

    void FrameCar(CarController_V2? other)
    {
        if (!other.IsAlive()) return;
        Vector3 half = new(other.BodyHalfWidth, 0f, other.BodyHalfLength);
        FrameBox(other.Node, -half, half);
    }

    void FrameBox(Node car, Vector3 min, Vector3 max)
    {
        foreach (float along in (ReadOnlySpan<float>)[min.Z, max.Z])
            foreach (float across in (ReadOnlySpan<float>)[min.X, max.X])
                framed.Add(car.PointToWorld(new Vector3(across, 0f, along)));
    }

    void FrameGate()
    {
        if (RaceGateDirector.Instance?.StartGate.OrNull() is not { } gate) return;
        if (Vector3.Dot(gate.Node.Position - Target.Position, ChaseCameraController.Facing(Target)) is < -NeighbourDistance or > FarthestGate) return;
        Vector3 end = gate.Node.Right * (gate.BannerWidth / 2f);
        framed.AddRange([gate.Node.Position - end, gate.Node.Position + end]);
    }

    /// <summary>An arrival in an upright picture leaves out the cars of which it would show only a part.</summary>
    public bool LeavesOut(Node car) => arrivalActive && cutOff.Contains(car);

    /// <param name="slot">Where the focus will be at the end of the shot.</param>
    /// <param name="fovAt">The view's height in degrees when the focus is so many metres away.</param>
    void FindCutOffCars(Node focus, Vector3 slot, Vector3 lens, Func<float, float> fovAt)
    {
        cutOff.Clear();
        if (!IsUpright || RaceSession.Instance is not { } session) return;
        foreach (CarController_V2 car in session.Entrants.Select(static entrant => entrant.Car))
        {
            if (!car.IsAlive() || car.Node == focus) continue;
            framed.Clear();
            FrameCar(car);
            for (int look = 0; look <= ArrivalLooks; look++)
            {
                Vector3 ahead = Vector3.Lerp(focus.Position, slot, (float)look / ArrivalLooks) + focus.Forward * ArrivalLookAhead - lens;
                float edge = HalfWidthOfView(fovAt(ahead.Length()));
                int inside = framed.Count(point => MathF.Abs(ahead.Flat.SignedAngle((point - lens).Flat, Vector3.Up)) < edge);
                if (inside == 0 || inside == framed.Count) continue;
                cutOff.Add(car.Node);
                break;
            }
            if (IsHalfHidden(focus, slot, lens)) cutOff.Add(car.Node);
        }
    }

    /// <summary>Whether the framed car would peek out from behind the one that has come to its place.</summary>
    bool IsHalfHidden(Node focus, Vector3 slot, Vector3 lens)
    {
        if (focus.Get<CarController_V2>() is not { } front) return false;
        Vector3 ahead = (slot - lens).Flat;
        if (framed.Min(point => (point - lens).Flat.Length()) < ahead.Length()) return false;
        Vector3[] corners = [.. from across in (float[])[-1f, 1f] from along in (float[])[-1f, 1f]
            select slot + focus.Rotation * new Vector3(across * front.BodyHalfWidth, 0f, along * front.BodyHalfLength)];
        var (near, far) = (corners.Select(Degrees), framed.Select(Degrees));
        return near.Min() < far.Max() && far.Min() < near.Max();

        float Degrees(Vector3 point) => ahead.SignedAngle((point - lens).Flat, Vector3.Up);
    }

    float HalfWidthOfView(float fov) => Maths.Rad2Deg * MathF.Atan(MathF.Tan(fov / 2f * Maths.Deg2Rad) * cam.Aspect);

    /// <returns>Metres by which a shot has to draw back, or the most that it may.</returns>
    float RoomToFrame(Func<float, Vector3> place, float fov, float most = MostFrameRoom)
    {
        float room = 0f;
        while (IsUpright && room < most && !IsFramed(place(room), fov)) room += FrameStep;
        return room;
    }

    bool IsFramed(Vector3 position, float fov)
    {
        (float left, float right) = Spread(position);
        return right - left < 2f * FrameShare * HalfWidthOfView(fov);
    }

    /// <summary>Degrees to either side of the car's middle, as seen from there.</summary>
    (float Left, float Right) Spread(Vector3 position)
    {
        (float left, float right) = (0f, 0f);
        Vector3 ahead = (framed[0] + framed[3]) / 2f - position;
        foreach (Vector3 point in framed)
        {
            float degrees = ahead.Flat.SignedAngle((point - position).Flat, Vector3.Up);
            (left, right) = (MathF.Min(left, degrees), MathF.Max(right, degrees));
        }
        return (left, right);
    }

    /// <summary>Turns the shot to the middle of what it is to show, and down by some degrees, or up to leave the count room over the gate.</summary>
    void CentreFrame(float dip) => TurnFrame(MiddleOfFrame(), dip);

    void TurnFrame(float aside, float dip)
    {
        if (IsUpright && framed.Count > 0) Node.Rotation = Turn.AboutUp(aside) * Node.Rotation * Turn.AboutRight(dip);
    }

    float MiddleOfFrame()
    {
        if (framed.Count == 0) return 0f;
        (float left, float right) = Spread(Node.Position);
        return (left + right) / 2f;
    }
}
