using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// The one-thumb control of a race. Across the bar steers; low on it asks for grip, high above it for a slide.
/// The mouse, the keys and a gamepad's stick move the same thumb.
/// </summary>
public sealed partial class UISteeringJoystick : IPressHandler, IDragHandler
{
    /// <summary>A value on its way to a target: first limited in speed, then smoothed.</summary>
    struct Channel
    {
        public float Raw, Smoothed;
    }

    [Authored(Optional = true)] UiRect dragAreaRect;
    [Authored] UiRect barRect;

    // Rates per second.
    [Authored] float maxInputRate = DefaultInputRate, inputSmoothing = DefaultInputSmoothing, velocitySmoothing = 30f;

    /// <summary>In the bar's units: from the middle to full lock, and from the bar up to a full slide.</summary>
    [Authored] float steerTravel = 325f, verticalBiasRange = 325f;
    [Authored] float verticalNeutralFraction = 0.35f;
    [Authored] bool acceptExternalInput = true;
    [Authored] float externalDeadzone = 0.1f;

    /// <summary>A stick that has moved no further for so many seconds lies still.</summary>
    const float StickTremble = 0.03f, StickRestSeconds = 1f;

    float targetSteerValue, targetHeightValue;
    Channel steer, height, slideCommit;
    bool pointerDown, externalActive;
    int heldKey = NoPointer;
    Vector2 stickPlace;
    float stickRests;
    bool verticalInputEnabled = true, verticalUpLocked;

    public float Value => CurrentValue;

    // A second thumb takes over from the first.
    public bool TakesSeveral => true;

    static Vector2 StickNow => new(Input.Axis(PadAxis.LeftX), Input.Axis(PadAxis.LeftY));

    float Neutral => Clamp(verticalNeutralFraction, 0.05f, 0.95f);
    float HalfTravel => steerTravel > 0f ? MathF.Min(steerTravel, barRect.Width / 2f) : barRect.Width / 2f;

    public float HeightToBias(float height01) => height01 < Neutral ? height01 / Neutral - 1f : InverseLerp(Neutral, 1f, height01);

    public float BiasToHeight(float bias) => bias < 0f ? Lerp(Neutral, 0f, -bias) : Lerp(Neutral, 1f, bias);

    public float EffectiveHeightTarget() => verticalUpLocked ? MathF.Min(targetHeightValue, Neutral) : targetHeightValue;

    /// <summary>The pixel at which a thumb asks for this steering and bias.</summary>
    public Vector2 PixelFor(float steering, float bias) =>
        barRect.LocalToScreen(barRect.Local.Center + new Vector2(steering * HalfTravel, BiasToHeight(bias) * verticalBiasRange));

    public void SetVerticalInputEnabled(bool enabled)
    {
        verticalInputEnabled = enabled;
        if (!enabled) CentreVerticalAxis();
    }

    /// <summary>While locked, the thumb can ask for grip but not for a slide.</summary>
    public void SetVerticalUpLocked(bool locked) => verticalUpLocked = locked;

    public void OnPointerDown(PointerEvent pointer)
    {
        (strandedKey, strandedHasSteered) = (heldKey, true);
        BeginPress(pointer.Id, pointer.Position);
    }

    // The smallest move of the thumb must steer.
    public void OnPotentialDrag(PointerEvent pointer) => pointer.DragThreshold = 0f;

    public void OnDrag(PointerEvent pointer)
    {
        if (pointer.Id == heldKey) ApplyPointer(pointer.Position);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        // A finger that another has taken over from lets go of nothing.
        if (pointer.Id == heldKey) EndPress();
    }

    protected override void OnCreate()
    {
        IsPressed = false;
        CentreVerticalAxis();
        PrepareVisuals();
    }

    protected override void OnEnable()
    {
        if (Input.FindFinger(strandedKey) == null) (strandedKey, strandedHasSteered) = (Input.FirstFinger?.Id ?? NoPointer, false);
        (stickPlace, stickRests) = (StickNow, StickRestSeconds);
        ApplySelectedVisual();
    }

    protected override void OnDisable()
    {
        if (pointerDown) (strandedKey, strandedHasSteered) = (heldKey, true);
        EndPress();
        StopDemo();
        // Whoever locked a part of it for a lesson may be gone before it comes back.
        externalActive = verticalUpLocked = false;
        verticalInputEnabled = true;
        steer = default;
        CentreVerticalAxis();
        ClearReadouts();
        PlaceThumb(0f, 0f);
    }

    protected override void OnFrame()
    {
        float dt = Time.UnscaledFrame;
        (BotPadRate, BotPadSmoothing) = (maxInputRate, inputSmoothing);
        RescueStrandedPress();
        ReadExternalInput();
        UpdateSteering(dt);
        if (verticalInputEnabled) UpdateVerticalAxis(dt);
        UpdateVisuals(dt);
    }

    void BeginPress(int key, Vector2 screenPosition)
    {
        pointerDown = true;
        heldKey = key;
        externalActive = false;
        (IsPressed, CurrentSource, LastSource) = (true, SteerInputSource.Touch, SteerInputSource.Touch);
        ApplyPointer(screenPosition);
    }

    void EndPress()
    {
        (pointerDown, heldKey) = (false, NoPointer);
        ReleaseToNeutral();
    }

    void ApplyPointer(Vector2 screenPosition)
    {
        if (HalfTravel <= 0f) return;
        Vector2 local = barRect.ScreenToLocal(screenPosition) - barRect.Local.Center;
        targetSteerValue = ClampSigned(local.X / HalfTravel);
        if (verticalInputEnabled) targetHeightValue = Clamp01(local.Y / verticalBiasRange);
    }

    /// <summary>The smoothed values are left to settle by themselves.</summary>
    void ReleaseToNeutral()
    {
        (IsPressed, CurrentSource) = (false, SteerInputSource.None);
        targetSteerValue = steer.Raw = CurrentRawValue = CurrentRawVelocity = 0f;
        targetHeightValue = height.Raw = Neutral;
    }

    void ReadExternalInput()
    {
        if (pointerDown) return;
        var (axis, source) = acceptExternalInput ? ReadAxis() : default;
        bool wasActive = externalActive;
        externalActive = MathF.Max(MathF.Abs(axis.X), MathF.Abs(axis.Y)) > externalDeadzone;
        if (wasActive && !externalActive) ReleaseToNeutral();
        if (!externalActive) return;
        if (!wasActive) LastSource = source;

        (IsPressed, CurrentSource) = (true, source);
        targetSteerValue = ClampSigned(axis.X);
        if (verticalInputEnabled) targetHeightValue = BiasToHeight(axis.Y);
    }

    (Vector2 Axis, SteerInputSource Source) ReadAxis()
    {
        var keys = new Vector2(Held(Key.D, Key.Right) - Held(Key.A, Key.Left), Held(Key.W, Key.Up));
        Vector2 stick = ReadStick();
        return stick.LengthSquared() > keys.LengthSquared() ? (stick, SteerInputSource.Gamepad) : (keys, SteerInputSource.Keyboard);

        static float Held(Key letter, Key arrow) => IsHeld(letter) || IsHeld(arrow) ? 1f : 0f;

        // On a slow computer a short tap may be over within a frame.
        static bool IsHeld(Key key) => Input.IsDown(key) || Input.WasPressed(key);
    }

    // A worn stick rests as far from the middle as a player pushes it in a gentle bend, but no thumb lies as still. While something else
    // steers it may tremble, too.
    Vector2 ReadStick()
    {
        Vector2 stick = StickNow;
        if (Vector2.Distance(stick, stickPlace) > StickTremble) (stickPlace, stickRests) = (stick, 0f);
        else stickRests += Time.UnscaledFrame;
        return stickRests < StickRestSeconds && LastSource == SteerInputSource.Gamepad ? stick : Input.LeftStick;
    }

    void UpdateSteering(float dt)
    {
        float before = steer.Raw;
        CurrentValue = Follow(ref steer, targetSteerValue, dt);
        CurrentRawValue = steer.Raw;
        if (dt > 0f) CurrentRawVelocity = Smooth.Towards(CurrentRawVelocity, (steer.Raw - before) / dt, velocitySmoothing, dt);
    }

    void UpdateVerticalAxis(float dt)
    {
        CurrentGripBias = HeightToBias(Follow(ref height, EffectiveHeightTarget(), dt));
        CurrentSlideCommit = Follow(ref slideCommit, IsPressed ? EffectiveHeightTarget() : 0f, dt);
    }

    float Follow(ref Channel channel, float target, float dt)
    {
        channel.Raw = MoveTowards(channel.Raw, target, maxInputRate * dt);
        return channel.Smoothed = Smooth.Towards(channel.Smoothed, channel.Raw, inputSmoothing, dt);
    }

    void CentreVerticalAxis()
    {
        targetHeightValue = height.Raw = height.Smoothed = Neutral;
        slideCommit = default;
        visualHeightValue = CurrentGripBias = CurrentSlideCommit = 0f;
    }
}
