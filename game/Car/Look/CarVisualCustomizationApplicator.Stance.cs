/*
 * Moves a car's wheels, body and exhaust to match a set of stance values. ApplyStance runs the
 * steps in a fixed order: wheels are posed and scaled from their captured rest, tyres are
 * refitted, wheels are settled onto the road by measuring their art, and the resulting sinks help
 * decide how far the body drops and pitches. The body is then lifted where wheels reach too far
 * into their arches, the exhaust follows, and CarVisuals takes over the finished pose.
 * CarVisualStanceState supplies the rest poses, so a repeated call does not build on the last
 * result.
 */
using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// Poses wheels and body for a stance. Lengths are metres, and a drop or a sink is positive downwards.
public static partial class CarVisualCustomizationApplicator
{
    const float UnnoticedSink = 0.0001f, ShortestAxleSpan = 0.05f;

    public static void ApplyStance(CarController_V2 car, StanceSettings stance)
    {
        if (!car.IsAlive()) return;
        var visuals = car.Node.Get<CarVisuals>();
        // Sway is removed before the state captures anything and before any art is measured.
        visuals?.SnapToRest();
        var state = GetOrCreateStanceState(car);
        stance = StanceClearanceSolver.ClampToCar(car, stance);
        foreach (var wheel in car.Wheels)
        {
            bool front = CarWheelFitment.IsFrontWheel(car, wheel), left = wheel == car.FrontLeftWheel || wheel == car.RearLeftWheel;
            ApplyWheelPose(wheel, state, stance.OffsetFor(front), stance.CamberFor(front), left ? -1 : 1);
            ApplyWheelScale(wheel, state, stance.WheelScaleFor(front), stance.WheelWidthFor(front));
        }
        // The tyres must fit the new rims before the next step measures their lowest points.
        TireVisualApplicator.Refit(car);

        SettleWheelsOntoRoad(car, state, out float frontSink, out float rearSink);
        float frontDrop = CrownFollowingSink(car, front: true, stance.FrontWheelScale, frontSink) + Math.Abs(stance.FrontBodyDrop);
        float rearDrop = CrownFollowingSink(car, front: false, stance.RearWheelScale, rearSink) + Math.Abs(stance.RearBodyDrop);
        ApplyBodyPose(car, state, KeepNoseOffRoad(car, state, frontDrop, rearDrop), rearDrop);
        EnsureWheelsWithinArches(car, state);
        DropExhaust(car, state);
        if (visuals != null) HandOverToBodyMotion(visuals, stance, StanceClearanceSolver.Solve(car, stance));
        car.Node.FindInChildren<CarGroundShadowController>()?.RefreshWheelMetrics();
    }

    public static CarVisualStanceState GetOrCreateStanceState(CarController_V2 car)
    {
        var state = car.Node.GetOrAdd<CarVisualStanceState>();
        state.Capture(car);
        return state;
    }

    public static void ApplyWheelPose(WheelController wheel, CarVisualStanceState state, float outwardOffset, float camber, float sideSign)
    {
        if (wheel == null || state == null || !state.TryGetWheelPose(wheel, out Vector3 rest, out Quaternion turn, out _, out _)) return;
        // This replaces the anchor's pose and so wipes an earlier sink. With an offset of 0.03 the
        // left wheel moves to x - 0.03 and the right one to x + 0.03. Camber is mirrored the same
        // way, and its sign in the settings has no effect.
        wheel.Anchor.SetLocalPose(rest + Vector3.Right * (outwardOffset * sideSign), Turn.AboutForward(Math.Abs(camber) * sideSign) * turn);
    }

    /// <summary>Cars are modelled on wheels of the stock size and width, so those leave the art as it is.</summary>
    public static void ApplyWheelScale(WheelController wheel, CarVisualStanceState state, float wheelScale, float wheelWidth)
    {
        if (wheel == null || state == null || !state.TryGetWheelPose(wheel, out _, out _, out Node? visual, out Vector3 rest)) return;
        float growth = StanceTuning.ClampWheelScale(wheelScale) / StanceTuning.StockWheelScale;
        Vector3 scale = rest * growth;
        // Width multiplies on top of growth: growth 1.1 and a width ratio of 1.2 give 1.32 along
        // the axle and 1.1 across it.
        scale[ResolveWidthAxis(visual, wheel.Anchor)] *= StanceTuning.ResolveWheelWidth(wheelWidth) / StanceTuning.DefaultWheelWidth;
        visual.LocalScale = scale;
        wheel.Anchor.Find(WheelController.DistantArtName)?.LocalScale = new Vector3(growth);
    }

    /// <summary>Which of a rim node's own axes runs along the axle.</summary>
    public static int ResolveWidthAxis(Node visual, Node anchor)
    {
        if (visual == null || anchor == null) return 0;
        Vector3 axle = Vector3.Abs(visual.DirectionToLocal(anchor.Right));
        // The axis with the largest share of the axle wins. X wins a tie for the largest, and Y
        // wins one with Z, so (0, 0.7, 0.7) gives 1.
        return axle.Y > axle.X && axle.Y >= axle.Z ? 1 : axle.Z > axle.Y && axle.Z > axle.X ? 2 : 0;
    }

    public static void SettleWheelsOntoRoad(CarController_V2 car, CarVisualStanceState state, out float frontSink, out float rearSink)
    {
        // Starting below any real value lets a raised axle keep its negative sink: -0.02 and -0.03
        // give -0.02, where a start at 0 would give 0. An axle without a measured wheel ends up at
        // 0.
        frontSink = rearSink = float.NegativeInfinity;
        if (car != null && state != null)
        {
            foreach (var wheel in car.Wheels)
                ApplyWheelGroundContact(car, state, wheel, ref CarWheelFitment.IsFrontWheel(car, wheel) ? ref frontSink : ref rearSink);
        }
        (frontSink, rearSink) = (frontSink.OrIfNotFinite(0), rearSink.OrIfNotFinite(0));
    }

    public static void ApplyWheelGroundContact(CarController_V2 car, CarVisualStanceState state, WheelController wheel, ref float axleSink)
    {
        if (wheel == null || !state.TryGetWheelPose(wheel, out Vector3 rest, out _, out _, out _)) return;
        Node anchor = wheel.Anchor;
        Vector3 up = car.Node.Up;
        float bottom = state.MeasureWheelArtNeutral(wheel, up, visibleOnly: true, highest: false);
        if (float.IsNegativeInfinity(bottom)) return;

        // The road is where the modelled wheel touched it at rest, whatever offset or camber have
        // done to the anchor since. A tyre whose bottom ends 0.02 above that sinks by 0.02; one
        // that reaches 0.02 below it gets -0.02 and rises.
        float road = Vector3.Dot(up, anchor.Parent?.PointToWorld(rest) ?? rest) - CarWheelFitment.ModelledRadius(car, wheel);
        float sink = Math.Abs(bottom - road) > UnnoticedSink ? bottom - road : 0;
        // LocalUnitsPerMetre returns metres per unit, hence the division: under a parent scaled by
        // 2, a sink of 0.04 m moves the anchor by 0.02 units.
        anchor.LocalPosition += Vector3.Down * (sink / LocalUnitsPerMetre(car.Node, anchor.Parent));
        axleSink = Math.Max(axleSink, sink);
    }

    /// <summary>How far the body comes down so that its arches stay as close to the tops of the tyres as they were.</summary>
    public static float CrownFollowingSink(CarController_V2 car, bool front, float wheelScale, float centreSink)
    {
        if (!StanceClearanceSolver.TryGetSizingSink(car, front, wheelScale, out _, out float heldBack)) return Math.Max(centreSink, 0);
        // The top of a tyre moves by the hub's shift plus the change in radius. A hub raised by
        // 0.02 with a growth of 0.015 gives -0.02 - 0.02 = -0.04 before heldBack is taken off, so
        // the body rises by 4 cm.
        float growth = StanceClearanceSolver.AxleRadius(car, front) * (StanceTuning.ClampWheelScale(wheelScale) - StanceTuning.StockWheelScale);

        // A tall tyre raises its hub by more than the size of the wheel accounts for.
        return centreSink - Math.Max(growth, -centreSink) - heldBack;
    }

    /// <summary>Before a low front axle and a high rear one the nose lies lower still. It comes down no further than to the road.</summary>
    static float KeepNoseOffRoad(CarController_V2 car, CarVisualStanceState state, float frontDrop, float rearDrop)
    {
        Vector3 ahead = car.Node.Forward;
        if (frontDrop <= rearDrop || !TryAxleForward(car.FrontLeftWheel, car.FrontRightWheel, ahead, out float front)) return frontDrop;
        if (!TryAxleForward(car.RearLeftWheel, car.RearRightWheel, ahead, out float rear) || front - rear <= ShortestAxleSpan) return frontDrop;
        float overhang = state.NoseLength / (front - rear);
        return Math.Clamp((state.NoseClearance + rearDrop * overhang) / (1 + overhang), rearDrop, frontDrop);
    }

    public static void ApplyBodyPose(CarController_V2 car, CarVisualStanceState state, float frontDrop, float rearDrop)
    {
        if (car == null || state == null || !state.TryGetBodyPose(out Node? body, out Vector3 rest, out Quaternion restTurn)) return;
        float units = LocalUnitsPerMetre(car.Node, body.Parent);
        if (Maths.Approximately(frontDrop, rearDrop) || !TryMeasureAxleSpan(car, body, rest, out float toFront, out float toRear))
        {
            // Without a usable span there is nothing to work a pitch out from, so the body stays
            // level and takes the larger drop.
            body.SetLocalPose(rest + Vector3.Down * (Math.Max(frontDrop, rearDrop) / units), restTurn);
            return;
        }

        // Slope is drop per metre forwards. Front 0.06 and rear 0.03, with the axles 1.5 ahead of
        // and behind the origin, give 0.01, so the origin itself drops by 0.06 - 1.5 * 0.01 =
        // 0.045.
        float slope = (frontDrop - rearDrop) / (toFront - toRear);
        Vector3 axis = body.Parent?.DirectionToLocal(car.Node.Right) ?? Vector3.Right;
        Quaternion pitch = Turn.About(axis, MathF.Atan(slope) * Maths.Rad2Deg);
        body.SetLocalPose(rest + Vector3.Down * ((frontDrop - toFront * slope) / units), pitch * restTurn);
    }

    public static bool TryMeasureAxleSpan(
        CarController_V2 car, Node body, Vector3 restLocalPosition, out float forwardToFront, out float forwardToRear)
    {
        forwardToFront = forwardToRear = 0;
        Vector3 forward = car.Node.Forward;
        if (!TryAxleForward(car.FrontLeftWheel, car.FrontRightWheel, forward, out float front)) return false;
        if (!TryAxleForward(car.RearLeftWheel, car.RearRightWheel, forward, out float rear)) return false;

        // Measured from the body's rest origin, as its present position may still hold an earlier
        // stance.
        float origin = Vector3.Dot(forward, body.Parent?.PointToWorld(restLocalPosition) ?? restLocalPosition);
        (forwardToFront, forwardToRear) = (front - origin, rear - origin);
        return Math.Abs(front - rear) > ShortestAxleSpan;
    }

    public static bool TryAxleForward(WheelController left, WheelController right, Vector3 forward, out float position)
    {
        (left, right) = (left ?? right, right ?? left);
        // A lone wheel has been paired with itself, so the mean is its own position.
        position = left == null ? 0 : Vector3.Dot(forward, left.Anchor.Position + right.Anchor.Position) / 2;
        return left != null;
    }

    /// <summary>Lifts the body again where a wheel would poke through its arch.</summary>
    public static void EnsureWheelsWithinArches(CarController_V2 car, CarVisualStanceState state)
    {
        if (!car.Node.TryGet(out CarWheelFitment? fitment) || state == null || !state.TryGetBodyPose(out Node? body, out _, out _)) return;
        Vector3 up = car.Node.Up;
        float scale = Math.Max(Vector3.Dot(up, car.Node.VectorToWorld(Vector3.Up)), 0.0001f), lift = 0;
        foreach (var wheel in car.Wheels)
        {
            float arch = Vector3.Dot(up, car.Node.PointToWorld(fitment.GetArchReferenceRootLocal(car, wheel)));
            float tuck = fitment.GetTuckAllowance(CarWheelFitment.IsFrontWheel(car, wheel)) + StanceTuning.AggressiveTuckExtra;
            // A wheel top at 0.70 under an arch at 0.66 with 0.03 of tuck asks for a lift of 0.01.
            // The worst wheel decides, and since lift starts at 0 the body is not lowered here.
            lift = Math.Max(lift, state.MeasureWheelArtNeutral(wheel, up, visibleOnly: true, highest: true) - (arch + tuck * scale));
        }
        // Adds to the pose that ApplyBodyPose sets, so it has to run after it.
        if (lift > 0.00001f) body.LocalPosition += Vector3.Up * (lift / LocalUnitsPerMetre(car.Node, body.Parent));
    }

    /// <summary>The metres along the car's up that one unit of a parent's own up is long.</summary>
    public static float LocalUnitsPerMetre(Node root, Node? parent) =>
        root != null && parent != null && Vector3.Dot(root.Up, parent.VectorToWorld(Vector3.Up)) is not 0 and var length ? length : 1;

    static void DropExhaust(CarController_V2 car, CarVisualStanceState state)
    {
        if (!state.TryGetBodyPose(out Node? body, out Vector3 rest, out _)) return;
        float drop = (rest.Y - body.LocalPosition.Y) * LocalUnitsPerMetre(car.Node, body.Parent);
        car.Node.FindInChildren<ExhaustMount>()?.SetVisualDrop(drop, body);
    }

    static void HandOverToBodyMotion(CarVisuals visuals, StanceSettings stance, StanceLimits limits)
    {
        // The order counts: ConfigureWheelArchTravel needs the ground clearance and the rest pose
        // that the calls before it have set.
        visuals.SetStanceRideHeight(stance.BodyDrop, Math.Max(limits.FrontSafeBodyDrop, limits.RearSafeBodyDrop));
        visuals.SetStanceGroundClearance(limits.GroundClearance, limits.Measured);
        visuals.RefreshRestPose();
        visuals.ConfigureWheelArchTravel();
    }
}
