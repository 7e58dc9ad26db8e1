namespace Vantor.BodySculpt;

// One pull of a line, from taking hold of it to letting go.
public sealed partial class EditSession
{
    const int ProjectionSteps = 24, NoSource = -1;
    const float CentreStrip = .02f, WholeLineSlack = .0001f, Still = 1e-7f, WholeWay = .999999f;
    const float ClampedSquared = 1e-10f, Firmness = .95f, NeighborTolerance = .001f;

    readonly Vector4[] start = new Vector4[RigAsset.Capacity], desired = new Vector4[RigAsset.Capacity];

    /// <summary>Each control's share of the pull, and how readily it gives way to its neighbours.</summary>
    readonly float[] weights = new float[RigAsset.Capacity], mobility = new float[RigAsset.Capacity];

    /// <summary>The control whose movement this one only mirrors.</summary>
    readonly int[] mirrorSource = new int[RigAsset.Capacity];
    readonly bool[] mirrorFlip = new bool[RigAsset.Capacity], centreBound = new bool[RigAsset.Capacity];

    Control[] Controls => State.Rig.controls;

    /// <param name="pathCoordinate">Where on the line it is held: a vertex's number and the share of the way to the next.</param>
    /// <param name="pivot">The same place, in the rig's space. It says which side of the car leads.</param>
    /// <param name="radius">How far along the line the pull is felt.</param>
    public void Begin(int featureIndex, float pathCoordinate, Vector3 pivot, float radius)
    {
        if (IsDragging) throw new InvalidOperationException("End or cancel the previous gesture first.");
        ArgumentOutOfRangeException.ThrowIfNegative(featureIndex);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(featureIndex, Asset.features.Length);
        State.CopyTo(start);
        WeighControls(Asset.features[featureIndex], pathCoordinate, radius);
        Array.Fill(mirrorSource, NoSource);
        Array.Clear(mirrorFlip);
        Array.Clear(centreBound);
        if (Mirror) FindTwins(pivot);
        (IsDragging, HitLimit) = (true, false);
    }

    /// <param name="total">In the rig's space, from where the pull began.</param>
    public void Translate(Vector3 total)
    {
        if (!IsDragging || !total.IsFinite()) return;
        float allowance = Allowance(total);
        Vector3 moved = total * Maths.Clamp01(allowance);
        start.CopyTo(desired, 0);
        for (int i = 0; i < Controls.Length; i++)
        {
            if (weights[i] > 0) desired[i] += new Vector4(Response(i, moved) * weights[i], 0);
        }
        ApplyMirrorIncrements();
        AcceptDesired();
        HitLimit |= allowance < WholeWay;
    }

    /// <summary>Keeps the shape, exactly as it would be saved.</summary>
    public void End()
    {
        if (!IsDragging) return;
        IsDragging = false;
        State.SnapToWirePrecision();
        for (int i = 0; i < start.Length; i++)
        {
            if (Vector4.DistanceSquared(start[i], State.Values[i]) <= SameValueSquared) continue;
            PushHistory();
            Committed?.Invoke();
            return;
        }
    }

    public void Cancel()
    {
        if (!IsDragging) return;
        State.Replace(start);
        (IsDragging, HitLimit) = (false, false);
    }

    static float AxisAllowance(float from, float delta, float minimum, float maximum) =>
        Math.Abs(delta) <= Still ? 1 : Math.Max(((delta > 0 ? maximum : minimum) - from) / delta, 0);

    void WeighControls(Feature feature, float pathCoordinate, float radius)
    {
        Array.Clear(weights);
        radius = Math.Max(radius, feature.minimumRadius);
        float length = feature.Length, held = feature.LengthAt(pathCoordinate), heaviest = 0;
        int last = Math.Max(feature.controls.Length - 1, 1);
        foreach (var (place, control) in feature.controls.Index())
        {
            weights[control] = length - WholeLineSlack <= radius ? 1 : MathUtil.Falloff(Math.Abs(length * place / last - held), radius);
            heaviest = Math.Max(heaviest, weights[control]);
        }
        if (heaviest <= 0) return;
        for (int i = 0; i < weights.Length; i++) weights[i] /= heaviest;
    }

    /// <summary>A twin that is not pulled itself mirrors the other; of two that are, the one across the car goes the other way.</summary>
    void FindTwins(Vector3 pivot)
    {
        for (int i = 0; i < Controls.Length; i++)
        {
            if (weights[i] <= 0) continue;
            float x = Controls[i].position.X;
            int twin = Controls[i].mirror;
            if (twin < 0 || twin == i) centreBound[i] = Math.Abs(x) < CentreStrip;
            else if (weights[twin] > 0) mirrorFlip[i] = pivot.X >= 0 ? x < 0 : x > 0;
            else mirrorSource[twin] = i;
        }
    }

    Vector3 Response(int control, Vector3 displacement) =>
        mirrorFlip[control] ? MathUtil.Mirror(displacement) : centreBound[control] ? displacement.WithX(0) : displacement;

    /// <summary>The largest share of a movement that leaves every control in its box.</summary>
    float Allowance(Vector3 total)
    {
        float allowance = 1;
        for (int i = 0; i < Controls.Length; i++)
        {
            int source = mirrorSource[i];
            Vector3 motion = weights[i] > 0 ? Response(i, total) * weights[i]
                : source != NoSource ? MathUtil.Mirror(Response(source, total)) * weights[source] : Vector3.Zero;
            ref readonly Control control = ref Controls[i];
            for (int axis = 0; axis < 3; axis++)
            {
                allowance = Math.Min(
                    allowance, AxisAllowance(start[i][axis], motion[axis], -control.negativeRadius[axis], control.positiveRadius[axis]));
            }
        }
        return allowance;
    }

    void ApplyMirrorIncrements()
    {
        for (int i = 0; i < Controls.Length; i++)
        {
            int source = mirrorSource[i];
            if (source != NoSource) desired[i] = start[i] + new Vector4(MathUtil.Mirror((desired[source] - start[source]).AsVector3()), 0);
        }
    }

    /// <summary>Lets the neighbours follow. If they cannot, the shape stays as the last step left it.</summary>
    void AcceptDesired()
    {
        HitLimit = false;
        for (int i = 0; i < Controls.Length; i++)
        {
            var clamped = new Vector4(Constraints.Clamp(Controls[i], desired[i].AsVector3()), 0);
            HitLimit |= Vector4.DistanceSquared(clamped, desired[i]) > ClampedSquared;
            desired[i] = clamped;
            float weight = mirrorSource[i] == NoSource ? weights[i] : weights[mirrorSource[i]];
            mobility[i] = 1 - Firmness * Maths.Clamp01(weight);
        }
        Neighbor[] neighbors = State.Rig.neighbors;
        if (neighbors.Length > 0)
        {
            Constraints.Project(Controls, neighbors, desired, mobility, ProjectionSteps, clamp: true);
            if (!Constraints.ValidNeighbors(State.Rig, desired, NeighborTolerance))
            {
                HitLimit = true;
                return;
            }
        }
        State.Replace(desired);
    }
}
