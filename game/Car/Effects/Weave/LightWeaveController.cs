/*
 * Decides when a look is bound and moves its animations along with time. Apply compares the wanted
 * look with the present one and hands over to Bind or Unbind. After that, Advance turns time into
 * a tick for each end, ShowTick gives each surface its keyframe and travel, and Refresh asks the
 * light controller to redraw only if something changed. Freezing stops Advance, while a direct
 * call to ShowTime still moves the picture.
 */
namespace Vantor.Car.Effects;

[Flags]
public enum LightWeaveTargets { Rear = 1, Front = 2, Both = 3 }

/// <summary>Plays the player's animations on a car's lamps. It lives beside the car's <see cref="CarLightController"/>.</summary>
public sealed partial class LightWeaveController : Component, ILightWeave
{
    /// <summary>
    /// Lies outside the ticks that real times give, so the next ShowTime is sure to place the
    /// picture.
    /// </summary>
    const long NoTick = long.MinValue;

    readonly List<Surface> surfaces = new(8);

    CarLightController lights;
    LightWeaveLibrary library;
    Program? front, rear;
    HeadLightGlowController? headGlow;
    RearLightGlowController? rearGlow;
    float fade = 1;
    bool frozen;

    public LightWeaveCustomization Look { get; private set; }
    public int BoundCount => surfaces.Count;

    /// <summary>Answers with a line for developers that says which lenses took the animation, and why the others did not.</summary>
    public static string Apply(CarLightController car, LightWeaveCustomization customization)
    {
        if (!car.IsAlive()) return "no car";
        var controller = car.Node.Get<LightWeaveController>();
        if (customization.IsStock)
        {
            // A stock look adds no component, and an existing one is unbound only if it holds
            // another look.
            if (controller is { Look.IsStock: false }) controller.Unbind();
            return $"{car.Node.Name}: stock";
        }
        if (controller?.lights == car && controller.Look.SameAs(customization)) return $"{car.Node.Name}: unchanged";
        return $"{car.Node.Name}:{(controller ?? car.Node.Add<LightWeaveController>()).Bind(car, customization)}";
    }

    public static string Apply(CarLightController car, string animationId, string colorId, LightWeaveTargets targets)
    {
        // Starts from the present look, so an end that is not targeted keeps its animation.
        var look = car.OrNull()?.Node.Get<LightWeaveController>()?.Look ?? LightWeaveCustomization.Stock;
        var selection = new LightWeaveSelection(animationId, colorId);
        if (targets.HasFlag(LightWeaveTargets.Front)) look = look with { Front = selection };
        if (targets.HasFlag(LightWeaveTargets.Rear)) look = look with { Rear = selection };
        return Apply(car, look);
    }

    public bool Owns(CarLightIsland island) => SurfaceOf(island) != null;

    public void SetFade(float multiplier)
    {
        if (Maths.Approximately(Maths.Clamp01(multiplier), fade)) return;
        fade = Maths.Clamp01(multiplier);
        Refresh();
    }

    /// <summary>
    /// Shows the preview tick at once, whatever was shown last. Sync offsets still apply, so a
    /// cascade is frozen with its lenses apart.
    /// </summary>
    public void FreezeAtPreview()
    {
        frozen = true;
        foreach (var program in (ReadOnlySpan<Program?>)[front, rear])
        {
            if (program != null) ShowTick(program, program.Animation.PreviewTick);
        }
        Refresh();
    }

    public void Unfreeze()
    {
        frozen = false;
        // Forgets the preview tick, so the next Advance works out both ends afresh.
        front?.LastTick = NoTick;
        rear?.LastTick = NoTick;
    }

    public void Advance(double time)
    {
        if (!frozen) ShowTime(time);
    }

    public void ShowTime(double seconds)
    {
        // The single bar evaluates both sides; with a double one, a change in front would keep the
        // rear from advancing.
        if (ShowTime(front, seconds) | ShowTime(rear, seconds)) Refresh();
    }

    /// <summary>A clone of the car has the animation's lenses, but nothing that would play on them.</summary>
    public void RestoreStockOnCopy(Node copy)
    {
        foreach (var part in copy.FindAllInChildren<CarLightPart>())
        {
            // Matched by island id, since the copy has parts and renderers of its own.
            if (surfaces.Find(surface => surface.Island.id == part.IslandId) is { } bound)
                part.AssemblyRenderer?.Material = bound.StockMaterial;
        }
    }

    protected override void OnEnable()
    {
        // Does nothing on a component without lenses; Bind registers it once it has some.
        if (BoundCount > 0) LightWeaveTicker.Register(this);
    }

    protected override void OnDisable() => LightWeaveTicker.Unregister(this);

    protected override void OnDestroy() => ReleaseLenses();

    Surface? SurfaceOf(CarLightIsland island)
    {
        foreach (var surface in surfaces)
        {
            if (surface.Island == island) return surface;
        }
        return null;
    }

    bool ShowTime(Program? program, double seconds)
    {
        if (program == null) return false;
        // Rounds down, so at 10 frames a second 1.27 seconds is tick 12.
        long tick = (long)Math.Floor(program.Animation.FramesPerSecond * seconds);
        return tick != program.LastTick && ShowTick(program, tick);
    }

    /// <summary>Whether any lens has changed.</summary>
    bool ShowTick(Program program, long tick)
    {
        program.LastTick = tick;
        var animation = program.Animation;
        bool changed = false;
        foreach (var surface in surfaces)
        {
            if (surface.Program != program) continue;
            // The remainder is taken in long, so the cast to int cannot overflow. It may be
            // negative, hence the wrap: tick 1, offset 3 and length 8 give -2, which becomes 6.
            // The timeline must not be empty.
            int local = Maths.Wrap((int)((tick - surface.SyncOffset) % animation.TimelineLength), animation.TimelineLength);
            // On a mirrored lens the motion changes sign, so that both lamps slide the same way
            // for the viewer.
            int travel = LightWeaveFitter.Travel(surface.Fit, surface.FlipX ? -animation.MotionAt(local) : animation.MotionAt(local));
            changed |= surface.Keyframe != animation.KeyframeAt(local) || surface.Travel != travel;
            (surface.Keyframe, surface.Travel) = (animation.KeyframeAt(local), travel);
        }
        return changed;
    }

    void Refresh()
    {
        if (BoundCount > 0) lights.OrNull()?.RefreshLightWeave(this);
    }
}
