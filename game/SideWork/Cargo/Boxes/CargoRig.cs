/*
 * Shows the boxes and binds them to the proxy bodies that stand for them in the physics. OnBind
 * pairs visuals, rig.Bodies, boxes and links by index, and the rest relies on that shared index.
 * An attempt begins reset and hidden, OnLoaded resets again and shows the load, OnDrawn follows
 * the pictures to place the signs, and OnHideAfterDelivery shrinks the load away.
 * CheckCompletedStep and TruckWallHit change the Box records, from which the bars and labels are
 * read.
 */
namespace Vantor.Story;

/// <summary>Boxes of parts, loose on the truck's bed. The load is lost when the last of them has broken or fallen off.</summary>
public sealed partial class CargoRig : WorkshopPayload
{
    public const string CueShifting = "LOAD SHIFTING", CueLost = "BOX LOST", CueBroken = "BOX BROKEN";
    public const string GoneBroken = "BROKEN", GoneLost = "LOST";

    const float UnloadSeconds = 0.3f;

    [Authored] Node[] visuals = [];
    [Authored] Material brokenMaterial;
    [Authored] float discardBelowMetres = 0.8f;
    [Authored] Vector2 barOffset;
    [Authored] float barScale = 0.5f;

    Box[] boxes = [];
    Routine? unloading;

    public override WorkshopJobKind Kind => WorkshopJobKind.PartsCollection;
    public int Count => visuals?.Length ?? 0;
    public int Retained => Loaded ? Count - gone : 0;
    public override int BarCount => Count;
    public override float BarScale => barScale;

    /// <summary>
    /// A fallen box may have health left, so Out is tested first and gives 0.
    /// </summary>
    public float Health(int index) => At(index) is { Out: false } box ? box.Health : 0f;

    public bool BoxOut(int index) => At(index) is { Out: true };

    public bool TryBoxState(int index, out Vector3 center, out float speed, out float tiltDegrees)
    {
        (center, speed, tiltDegrees) = (Vector3.Zero, 0f, 0f);
        if (At(index) == null || !BodyPose(index, out Vector3 position, out Quaternion rotation)) return false;
        (center, speed, tiltDegrees) = (position, links[index].Proxy.Velocity.Length(), rotation.Up.Angle(Vector3.Up));
        return true;
    }

    public override CargoBarState BarState(int index) => new(Health(index), BoxOut(index), Straining: false);

    public override Vector3 BarAnchorWorld(int index) => Node.PointToWorld(boxes[index].BarAnchorLocal);

    public override Vector2 BarOffset(int index) => barOffset;

    /// <summary>
    /// Broken wins: a box that broke and then fell is still called broken, and so is an unknown
    /// index.
    /// </summary>
    public override string GoneLabel(int index) => At(index) is { Fell: true, Broken: false } ? GoneLost : GoneBroken;

    protected override bool OnBind()
    {
        if (visuals?.Length != rig.Bodies.Length) return Refuse("One visible box per proxy body.");
        (boxes, links) = (new Box[Count], new CargoProxyLink[Count]);
        return Enumerable.Range(0, Count).All(BindBox);
    }

    protected override void OnResetForAttempt()
    {
        ResetBoxes();
        ShowVisuals(false);
    }

    protected override void OnLoaded()
    {
        ResetBoxes();
        ShowVisuals(true);
    }

    protected override void OnHideAfterDelivery() => unloading = StartRoutine(Unload());

    /// <summary>
    /// Breaking alone does not make a box gone; it must have fallen.
    /// </summary>
    protected override bool IsGone(int index) => At(index)?.Fell ?? base.IsGone(index);

    protected override void OnDrawn()
    {
        for (int i = 0; i < boxes.Length; i++)
        {
            Vector3 place = visuals[i].LocalPosition;
            // The sign's anchor keeps its last place over the deck. A fallen box is drawn until it
            // is 0.8 m below the cargo frame, and then its picture goes.
            if (!boxes[i].Fell && IsOverDeck(place)) boxes[i].BarAnchorLocal = place;
            else if (boxes[i].Fell && place.Y < -discardBelowMetres) visuals[i].Active = false;
        }
    }

    // Of a box that goes over the side the sign stays on the truck, or it would hang beside it for the rest of the way.
    bool IsOverDeck(Vector3 place)
    {
        Vector3 aside = Vector3.Abs(place - rig.DeckCenter);
        return aside.X <= rig.DeckHalf.X && aside.Z <= rig.DeckHalf.Y;
    }

    /// <summary>
    /// The cast turns -1 into a huge number, so one test catches both ends.
    /// </summary>
    Box? At(int index) => (uint)index < boxes.Length ? boxes[index] : null;

    bool BindBox(int index)
    {
        (Node visual, Body body) = (visuals[index], rig.Bodies[index]);
        // OnDrawn reads LocalPosition as a place in the cargo frame, which holds only for a direct
        // child. Physics belongs to the proxy, so the picture may carry no collider or body.
        if (visual?.Parent != Node || visual.FindInChildren<Collider>() != null || visual.FindInChildren<Body>() != null)
            return Refuse($"Visible box {index} must be a renderer-only child of the cargo frame.");
        // The limit is a squared length: the centre may be off by 0.01 at most.
        if (body.Node.Get<BoxCollider>() is not { } shape || shape.Center.LengthSquared() > 1e-4f)
            return Refuse($"Proxy box {index} needs a centred box collider.");

        var renderer = visual.FindInChildren<MeshRenderer>();
        // The material is kept so that ResetBoxes can put it back after a break.
        boxes[index] = new Box(shape.Size * body.Node.Scale / 2f, renderer, renderer?.Material);
        links[index] = new CargoProxyLink { Proxy = body, Visible = visual };
        return links[index].Bind(rig.Node, Node) || Refuse($"Proxy box {index} could not bind.");
    }

    // The picture stays on the truck while the results open, so the load does not vanish in one frame.
    IEnumerator Unload()
    {
        // Unscaled time keeps the shrinking at about 0.3 s even if game time is slowed or stopped.
        for (float left = 1f; left > 0f; left -= Time.UnscaledFrame / UnloadSeconds)
        {
            Node.LocalScale = new Vector3(left);
            yield return null;
        }
        ShowVisuals(false);
    }

    void ShowVisuals(bool shown)
    {
        // An unload still under way would go on shrinking the next load, so it is stopped before
        // the scale is set back.
        StopRoutine(unloading);
        Node.LocalScale = Vector3.One;
        foreach (Node visual in visuals) visual.Active = shown;
    }

    sealed record Box(Vector3 HalfSize, MeshRenderer? Renderer, Material? IntactMaterial)
    {
        public CargoLossGate Gate;
        public float Health;
        public bool Fell, Broken;
        public Vector3 LastVelocity, BarAnchorLocal;

        public bool Out => Fell || Broken;
    }
}
