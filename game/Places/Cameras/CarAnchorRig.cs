/*
 * Finds the wheel, exhaust, engine end and middle of a car and puts the authored anchors there.
 * Resolve measures in the car's own space and then applies the rest pose, so a car that is still
 * moving gives the same result. Camera points that hang on those anchors follow by themselves.
 */
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Vehicle;

namespace Vantor.Places;

public enum CarAnchorKind { FrontRightWheel = 1, Exhaust = 4, Engine = 5, Centre = 9 }

/// <summary>Moves anchors to the features of the car on show, so that shots composed round one car frame all others too.</summary>
public sealed class CarAnchorRig : Component
{
    public sealed class Anchor
    {
        public CarAnchorKind Kind = CarAnchorKind.FrontRightWheel;
        public Node Target;

        /// <summary>From the feature, in the car's own directions.</summary>
        public Vector3 Offset;
    }

    [Authored] public List<Anchor> anchors = [];

    /// <summary>
    /// Occurrence counts from zero, in list order, among living targets of that kind; past the last
    /// one the answer is null.
    /// </summary>
    public Node? GetAnchor(CarAnchorKind kind, int occurrence = 0) =>
        anchors.Where(anchor => anchor.Kind == kind && anchor.Target.IsAlive()).ElementAtOrDefault(occurrence)?.Target;

    /// <summary>Places the anchors as if the car stood at its rest pose, wherever it is just now.</summary>
    public void Resolve(CarController_V2 car, Vector3 restPosition, Quaternion restRotation, Vector3 restScale)
    {
        if (!car.IsAlive() || anchors.Count == 0) return;
        // Must come before the anchors move: a point captured afterwards would take the moved
        // anchor as its composed relation.
        Node.FindAllInChildren<CameraPoint>().ForEach(point => point.EnsureCaptured());
        Bounds? body = PreviewBoundsUtility.VisibleBounds(car.Node, car.Node.WorldToLocal);
        foreach (var anchor in anchors.Where(anchor => anchor.Target.IsAlive()))
        {
            // Scale applies to feature and offset together, before the turn: 2 plus an offset of 1
            // along Z, at scale 2, lands 6 from restPosition.
            if (FeatureOf(car, anchor.Kind, body) is { } feature)
                anchor.Target.Position = restPosition + restRotation * ((feature + anchor.Offset) * restScale);
            else if (Application.IsDevelopmentBuild)
                Log.Warning($"[CarAnchorRig] {car.Node.Name} has no {anchor.Kind} to anchor to; that anchor stays where it was authored.");
        }
    }

    /// <summary>
    /// Without a pipe node or headlights, the rear (least Z) or front (greatest Z) of the visible
    /// body serves. Null means nothing was found, and Resolve leaves that anchor alone.
    /// </summary>
    static Vector3? FeatureOf(CarController_V2 car, CarAnchorKind kind, Bounds? body) => kind switch
    {
        CarAnchorKind.FrontRightWheel => car.FrontRightWheel?.Anchor is { } wheel
            ? PreviewBoundsUtility.VisibleBounds(wheel, car.Node.WorldToLocal)?.Center ?? car.Node.PointToLocal(wheel.Position)
            : null,
        CarAnchorKind.Exhaust => car.Node.FindDescendant(ExhaustMount.AnchorName) is { } pipes
            ? car.Node.PointToLocal(pipes.Position)
            : body?.Center.WithZ(body.Value.Min.Z),
        CarAnchorKind.Engine => car.Node.FindInChildren<CarVisuals>() is { } visuals && visuals.TryGetHeadlightMidpoint(out var nose)
            ? car.Node.PointToLocal(nose)
            : body?.Center.WithZ(body.Value.Max.Z),
        _ => body?.Center,
    };
}
