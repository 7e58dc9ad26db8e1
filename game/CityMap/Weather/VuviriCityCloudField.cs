/*
 * Draws cloud banks as instanced cards on a ring round the map's open bounds and tells the shaders
 * which area to leave clear. OnLateFrame drives it: it builds the card layers once, lets Follow
 * ease the shared centre and half extent towards the presenter's bounds, emits each bank's lobes,
 * shows the layers and then publishes the clear area. Without a focused track the frame does
 * nothing.
 */
namespace Vantor.CityMap;

/// <summary>A ring of cloud banks that slowly circles the open part of the map, and parts while a road is revealed.</summary>
public sealed partial class VuviriCityCloudField : Component
{
    static readonly ShaderId KeepClearId = "_VuviriKeepClear", GarageId = "_VuviriKeepClearGarage", PlaneId = "_VuviriKeepClearPlane";
    static readonly ShaderId AtlasId = "_Atlas";

    [Authored] VuviriCityMapPresenter presenter;
    [Authored] Mesh[] meshes = [];
    [Authored] Material material;
    [Authored(Optional = true)] Material hazeMaterial;
    [Authored] float clearMargin = 160f, clearFade = 420f, garageClearScale = 0.5f, garageClearFade = 150f;
    [Authored] float altitude = 260f, sway = 140f, splitDistance = 1.5f, followSeconds = 1.6f;

    InstancedCards[] cards;
    /// <summary>
    /// Relative to the presenter's node; OnLateFrame adds the node's position.
    /// </summary>
    Vector3 centre, centreVelocity;
    Vector2 halfExtent, extentVelocity;
    float clock;
    bool placed;

    /// <summary>
    /// Clearing placed makes Follow snap to the bounds, so the clouds do not glide in from where
    /// they last were.
    /// </summary>
    protected override void OnEnable()
    {
        (placed, clock) = (false, 0f);
        SpareLevels(Graphics.SparedLevels);
    }

    // Over a road they fill the sky.
    protected override void OnDisable() => SpareLevels(0);

    protected override void OnDestroy() => Array.ForEach(cards ?? [], layer => layer.Destroy());

    protected override void OnLateFrame()
    {
        if ((cards == null && !Build()) || presenter is not { IsBuilt: true, FocusedTrack: >= 0 }) return;
        // Unscaled, so slow motion leaves the clouds alone; the cap turns a 0.3 s hitch into a
        // 0.05 s step.
        float dt = MathF.Min(Time.UnscaledFrame, 0.05f);
        clock += dt;
        Follow(presenter.AccessibleBounds, dt);
        Vector3 middle = presenter.Node.Position + centre;
        foreach (Bank bank in state)
        {
            Advance(bank, dt);
            Emit(bank, middle);
        }
        foreach (InstancedCards layer in cards!) layer.Show();
        KeepClear(middle);
    }

    // All of them would hold up the frame in which the map comes into sight.
    void SpareLevels(int count) => material?.Properties.GetTexture(AtlasId)?.UnseenLevels = count;

    bool Build()
    {
        if (presenter == null || material == null || meshes.Length == 0 || meshes.Contains(null)) return false;
        DrawBanks();
        Material[] materials = hazeMaterial == null ? [material] : [material, hazeMaterial];
        // Layers lie material by material, with the meshes in order: of 3 meshes, mesh 1 is layer
        // 1 for clouds and 4 for haze. Emit relies on this.
        cards = [.. materials.SelectMany(_ => meshes, (look, mesh) => new InstancedCards(Node, mesh, look, banks * MaxLobes))];
        return true;
    }

    void Follow(Bounds open, float dt)
    {
        if (!placed)
        {
            centre = open.Center;
            halfExtent = open.Extents.XZ;
            centreVelocity = default;
            extentVelocity = default;
            placed = true;
        }
        centre = Smooth.Damp(centre, open.Center, ref centreVelocity, followSeconds, dt);
        halfExtent = Smooth.Damp(halfExtent, open.Extents.XZ, ref extentVelocity, followSeconds, dt);
    }

    void Emit(Bank bank, Vector3 middle)
    {
        float split = SplitOf(bank);
        // The sine is 0 at progress 0, 1 at 0.5 and 0 at 1, so the clouds part and close again. A
        // bank split further keeps its own value.
        if (presenter.IsRevealing) split = MathF.Max(split, MathF.Sin(presenter.RevealProgress * Maths.Pi));
        Vector2 swayed = Vector2.Sin(clock * bank.SwayRate + bank.SwayPhase) * sway;
        // The half diagonal carries the ring past the corners: half extents 300 and 400 give
        // radius 500 before offset and sway.
        Vector2 place = middle.XZ + Direction(bank.Angle) * (halfExtent.Length() + bank.RadiusOffset) + swayed;
        float rise = altitude + bank.Height + 12f * MathF.Sin(clock * 0.11f + bank.SwayPhase.X);

        // Drawn towards the eye, a cloud stays over the same land however the camera moves.
        Vector3 eye = presenter.CameraRig.Camera.Node.Position;
        // The share of the sight line at which it reaches the cloud's height: rise 260 under an
        // eye at 1040 gives 0.25. An eye no more than 1 above the plane gets no pull, which also
        // avoids a division by zero.
        float eyeRise = eye.Y - middle.Y, pull = eyeRise > 1f ? Maths.Clamp(rise / eyeRise, 0f, 0.8f) : 0f;
        foreach (Lobe lobe in bank.Lobes)
        {
            Vector2 ground = place + bank.Away * (lobe.Offset + lobe.Scale * split * lobe.AwayShare * splitDistance);
            float size = lobe.Scale * (1f - split * 0.18f * MathF.Abs(lobe.AwayShare));
            cards[lobe.Mesh + (bank.Haze ? meshes.Length : 0)].Add(
                Vector2.Lerp(ground, eye.XZ, pull).AtHeight(middle.Y + rise), size, lobe.Yaw);
        }
    }

    void KeepClear(Vector3 middle)
    {
        Shader.Globals.Set(KeepClearId, new Vector4(middle.XZ, halfExtent.X + clearMargin, halfExtent.Y + clearMargin));
        Shader.Globals.Set(PlaneId, new Vector4(middle.Y, clearFade, garageClearFade, 0f));
        // The last component is 1 when the garage is found; otherwise the whole vector is zero.
        Shader.Globals.Set(GarageId, presenter.TryLocation(VuviriCityMapPresenter.GarageLocationId, out var garage)
            ? new Vector4((presenter.Node.Position + garage.anchor).XZ, garage.focusSize * garageClearScale, 1f)
            : Vector4.Zero);
    }

    static Vector2 Direction(float radians) => Vector2.FromAngle(radians * Maths.Rad2Deg);
}
