/*
 * Keeps the list of live emitters and drives the work of each frame. Register, Unregister and
 * NotifyChanged only mark the selection as dirty. PublishFrame, hooked to Graphics.BeforeFrame,
 * takes the camera, runs Select when the choice is dirty or due, and then runs Publish. SetMode
 * and SnapLit run the same steps at once instead of waiting for the frame.
 */
namespace Vantor.Rendering;

/// <summary>Picks the few headlights that matter most to the camera and hands them to the shaders as beams on the world.</summary>
public static partial class VantorHeadlightManager
{
    public const int MaxWorldHeadlights = 4, MaxVehicleHeadlights = 4, Capacity = 16;
    public const string CustomKeywordName = "VANTOR_HEADLIGHT_CUSTOM";

    static readonly List<VantorHeadlightEmitter> emitters = new(Capacity);
    static VantorHeadlightMode mode;
    static bool selectionDirty = true, overflowWarned;
    static float nextSelectionTime;
    /// <summary>
    /// The value -1 matches no frame, so the next PublishFrame is not skipped as a repeat.
    /// </summary>
    static int lastPublishedFrame = -1;

    static VantorHeadlightManager()
    {
        GameLoop.Resetting += ResetStatics;
        Graphics.BeforeFrame += PublishFrame;
    }

    public static int EmitterCount => emitters.Count;
    public static VantorHeadlightMode Mode { get => mode; set => SetMode(value); }
    /// <summary>
    /// The mode alone is not enough: the keyword is on only after a publication with something lit.
    /// </summary>
    public static bool CustomActive => mode == VantorHeadlightMode.Custom && Shader.IsGlobalKeywordOn(Keyword);

    /// <summary>The camera that the beams are chosen for.</summary>
    public static bool HasReferenceCamera { get; private set; }
    public static Vector3 ReferencePosition { get; private set; }
    public static float ReferenceTanHalfFov { get; private set; } = 0.577f;
    public static float ReferencePixelHeight { get; private set; } = 960f;

    public static void Register(VantorHeadlightEmitter emitter)
    {
        if (!emitter.IsAlive() || emitters.Contains(emitter)) return;
        // A full list turns the emitter away, and the warning comes once until ResetStatics.
        if (emitters.Count == Capacity)
        {
            if (!overflowWarned)
                Log.Warning($"[Headlight] More than {Capacity} headlight emitters are live; the extras are ignored by the custom backend.");
            overflowWarned = true;
            return;
        }
        emitters.Add(emitter);
        emitter.ApplyBackend();
        NotifyChanged();
    }

    public static void Unregister(VantorHeadlightEmitter emitter)
    {
        int index = emitters.IndexOf(emitter);
        if (index < 0) return;
        // The last emitter fills the gap, which avoids shifting the list but changes its order.
        emitters[index] = emitters[^1];
        emitters.RemoveAt(emitters.Count - 1);
        // Slots refer to emitters directly, so the leaving one must be taken out here and not at
        // the next Select. A lamp waiting behind it stays and is seated by the next AdvanceFades.
        foreach (ref Slot slot in slots.AsSpan())
        {
            if (slot.Seated == emitter) (slot.Seated, slot.Fade) = (null, 0f);
            if (slot.Pending == emitter) slot.Pending = null;
        }
        NotifyChanged();
    }

    public static void NotifyChanged() => selectionDirty = true;

    /// <summary>Lights a car that has just appeared, without a fade.</summary>
    public static void SnapLit()
    {
        if (mode != VantorHeadlightMode.Custom) return;
        Select();
        // A slot with a replacement queued is left out, so that its handover still fades.
        foreach (ref Slot slot in slots.AsSpan())
            if (slot is { Seated: not null, Pending: null }) slot.Fade = 1f;
        Publish(0f);
    }

    /// <summary>
    /// The mode is stored before the emitters are told and before Publish reads it. In Off the
    /// slots are emptied first, so Publish finds no beams to pack.
    /// </summary>
    public static void SetMode(VantorHeadlightMode newMode)
    {
        (mode, selectionDirty, lastPublishedFrame) = (newMode, true, -1);
        foreach (var emitter in emitters) emitter.ApplyBackend();
        BeamCount = 0;
        if (mode == VantorHeadlightMode.Off) Array.Clear(slots);
        else Select();
        Publish(0f);
    }

    /// <summary>Runs by itself before a frame is drawn, and does its work once a frame at most.</summary>
    public static void PublishFrame()
    {
        if (mode == VantorHeadlightMode.Off || previewActive || Time.FrameCount == lastPublishedFrame) return;
        lastPublishedFrame = Time.FrameCount;
        // Falls back to the first running camera. With none at all the last reference stays in
        // use.
        if ((Camera.Main ?? (Camera.Running is [var first, ..] ? first : null)) is { } camera)
        {
            (HasReferenceCamera, ReferencePosition) = (true, camera.Node.Position);
            // Takes half the field of view in radians: 60 degrees gives the tangent of 30, about
            // 0.577.
            ReferenceTanHalfFov = MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad);
            ReferencePixelHeight = MathF.Max(1f, camera.PixelRect.Height);
        }
        // Selection runs at its own rate, while fades and lamp positions are published each frame.
        if (selectionDirty || Time.UnscaledNow >= nextSelectionTime) Select();
        Publish(Time.UnscaledFrame);
    }

    public static void ResetStatics()
    {
        emitters.Clear();
        Array.Clear(slots);
        mode = VantorHeadlightMode.Custom;
        selectionDirty = true;
        nextSelectionTime = 0f;
        lastPublishedFrame = -1;
        BeamCount = 0;
        roadFloorY = 0f;
        SetPreviewCamera(default, 0.577f, 960f);
        // Must follow SetPreviewCamera, which sets it to true.
        HasReferenceCamera = false;
        overflowWarned = false;
        previewActive = false;
        (LookIntensityScale, LookCeilingScale, ReversePacking) = (1f, 1f, false);
        Shader.SetGlobalKeyword(Keyword, false);
    }
}
