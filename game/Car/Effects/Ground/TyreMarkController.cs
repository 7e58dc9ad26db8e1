using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Effects;

/// <summary>Lays rubber behind a car's wheels while they slide: by the smoke's measure, or by what a mirrored car reports.</summary>
public sealed class TyreMarkController : Component
{
    const float SurfaceLift = 0.01f, MarkAlpha = 0.35f, MinSpeedForMarks = 6f;
    const float RearDriftThreshold = 0.32f, FrontScrubIntensity = 0.85f, FrontBrakeMarkIntensity = 0.35f;

    /// <summary>Full locks a second, at which steering begins to scrub the front tyres and at which it does so most.</summary>
    const float FrontScrubThreshold = 0.38f, FrontScrubFull = 2f;

    /// <summary>Cars farther from the camera mark the road with their rear wheels only, which halves the cost of a pack.</summary>
    const float FrontMarkMetres = 12f;

    /// <summary>Where a bend begins to bank, the drawn road lies up to so much above the one that is driven on.</summary>
    const float MostSunk = 0.05f;

    [Authored] public Material markMaterial;

    ITyreEffectSource source;
    CarController_V2 liveCar;
    SimpleTyreSmoke? liveSmoke;
    WheelController[] wheels = [];
    GroundFx.RoadLink roadLink;
    float prevSmoothedSteer;
    JumpWatch jump;

    /// <summary>Null before the first frame.</summary>
    public TyreMarkRenderer Marks { get; private set; }

    protected override int Order => HookOrder.AfterCameras;

    public static float SlipToIntensity(float slip, float threshold) =>
        Maths.Clamp01((slip - threshold) / MathF.Max(1f - threshold, 0.001f));

    /// <summary>Before the first frame, when the wheels are taken.</summary>
    public void SetSource(ITyreEffectSource tyreSource) => source = tyreSource ?? source;

    public void WipeMarks()
    {
        foreach (WheelMark strip in Marks?.Strips ?? []) strip.Clear();
    }

    protected override void OnFirstFrame()
    {
        (liveCar, liveSmoke) = (Node.Get<CarController_V2>()!, Node.Get<SimpleTyreSmoke>());
        wheels = source == null ? CarWheels.Of(liveCar) : CarWheels.Of(source);

        Material material = markMaterial?.Copy() ?? GroundFx.InstantiateFromResources("Materials/TyreMark", "TyreMarks_Runtime");
        material.Properties.Set("_MarkAlpha", MarkAlpha);
        material.Queue = GroundFx.TyreMarkQueue;
        Marks = new Node("TyreMarks").Add(new TyreMarkRenderer { Material = material });
    }

    protected override void OnLateFrame()
    {
        float steer = source?.SmoothedSteer ?? 0f, steerRate = MathF.Abs(steer - prevSmoothedSteer) / MathF.Max(Time.Frame, 0.0001f);
        prevSmoothedSteer = steer;
        bool jumped = jump.HasJumped(Node.Position), far = GroundFx.ViewMetres(Node.Position) > FrontMarkMetres;
        for (int i = 0; i < wheels.Length; i++)
        {
            if (!wheels[i].IsAlive()) continue;
            float intensity = source != null
                ? ReportedIntensity(i, steerRate)
                : liveSmoke.OrNull()?.GetWheelSlideIntensity(wheels[i]) ?? 0f;
            if (jumped || (far && CarWheels.IsFront(i))) intensity = 0f;
            Marks.Strips[i].DriveMark(intensity > 0f ? OnDrawnRoad(ContactPoint(i)) : default, intensity, Node, Time.Now);
        }
    }

    protected override void OnDestroy()
    {
        Marks?.Material!.Destroy();
        Marks.OrNull()?.Node.Destroy();
    }

    float ReportedIntensity(int wheel, float steerRate)
    {
        if (source.Speed < MinSpeedForMarks || source.IsScraping) return 0f;
        var character = DrivetrainCharacter.For(source.DriveLayout);
        float slip = source.GetWheelSlip01(wheels[wheel]);
        if (!CarWheels.IsFront(wheel)) return SlipToIntensity(slip, RearDriftThreshold) * character.RearMarkScale;

        float scrub = Maths.InverseLerp(FrontScrubThreshold, FrontScrubFull, steerRate) * FrontScrubIntensity;
        float slide = SlipToIntensity(slip, character.FrontMarkThreshold) * character.FrontMarkScale;
        return MathF.Max(MathF.Max(slide, scrub), source.IsDriftBraking ? FrontBrakeMarkIntensity : 0f);
    }

    Vector3 ContactPoint(int wheel)
    {
        Vector3 hub = wheels[wheel].ContactCenter;
        if (source == null && liveCar.TryGetWheelGroundContact(wheel, out Vector3 ground, out Vector3 normal) && normal.Y > 0.5f)
            return hub.WithY(ground.Y - Vector2.Dot(normal.XZ, (hub - ground).XZ) / normal.Y) + normal * SurfaceLift;
        float radius = Node.Get<CarVisuals>()?.DrawnRadius(CarWheels.IsFront(wheel), wheels[wheel].Radius) ?? wheels[wheel].Radius;
        return hub + Vector3.Down * (radius - SurfaceLift);
    }

    /// <summary>A mark that lies below the road would be cut off where it comes near the lens.</summary>
    Vector3 OnDrawnRoad(Vector3 contact)
    {
        if (!roadLink.TryGetFrame(contact, out var frame)) return contact;
        float sunk = GroundFx.SampleHeight(roadLink.Road, frame, contact) + SurfaceLift - contact.Y;
        return sunk is > 0f and < MostSunk ? contact + Vector3.Up * sunk : contact;
    }
}
