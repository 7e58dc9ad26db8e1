/*
 * Runs an editing session on one tyre source. Begin saves the tyre's state and enables the
 * component, the setters change pending copies, and OnLateFrame flushes them to the tyre. Commit
 * flushes, ends the session and raises Committed, while Cancel puts the saved state back.
 * Disabling the component cancels an open session.
 */
namespace Vantor.Car.Look;

/// <summary>Tries sizes and designs on a tyre, at most one build a frame, until they are committed or cancelled.</summary>
public sealed class TireGarageSession : Component
{
    [Authored(Optional = true)] TireMeshSource target;
    [Authored] RimFitProfile fitProfile;

    TireSpec savedSpec, pendingSpec;
    TireAppearance savedAppearance, pendingAppearance;
    TireShape savedShape;
    TireQuality savedQuality;
    /// <summary>
    /// Set by edits and cleared by Flush, so several edits in one frame cost one configure call.
    /// </summary>
    bool dirty;

    public event Action<TireSpec, TireAppearance> Committed;

    public bool IsActive { get; private set; }
    public string? LastError { get; private set; }

    public void SetTarget(TireMeshSource value)
    {
        // Comes before the switch, so that the saved state goes back to the tyre it was taken
        // from.
        Cancel();
        target = value;
    }

    public void SetFitProfile(RimFitProfile profile)
    {
        Cancel();
        fitProfile = profile;
    }

    public bool Begin()
    {
        if (IsActive || !target.IsAlive()) return false;
        savedSpec = target.Spec;
        savedShape = target.Shape;
        savedAppearance = target.Appearance;
        savedQuality = target.Quality;
        (pendingSpec, pendingAppearance) = (savedSpec, savedAppearance);
        (LastError, dirty) = (null, false);
        return Enabled = IsActive = true;
    }

    public void SetSectionWidthMm(float value) => Edit(ref pendingSpec.SectionWidthMm, value);

    public void SetAspectRatioPercent(float value) => Edit(ref pendingSpec.AspectRatioPercent, value);

    public void SetRimDiameterInches(float value) => Edit(ref pendingSpec.RimDiameterInches, value);

    public void SetRimWidthInches(float value) => Edit(ref pendingSpec.RimWidthInches, value);

    public void SetDesign(int value) => Edit(ref pendingAppearance.Design, (TireDesign)value);

    public void SetTreadRepeats(int value) => Edit(ref pendingAppearance.TreadRepeats, value);

    /// <summary>Whether the tyre now is as it was edited.</summary>
    public bool Flush()
    {
        if (!IsActive || !target.IsAlive()) return false;
        if (dirty) LastError = ApplyEdits();
        // Cleared after a failure too: a bad edit is tried once, and LastError keeps Flush
        // returning false until another edit is tried.
        dirty = false;
        return LastError == null;
    }

    /// <summary>A session whose edits are not valid goes on.</summary>
    public bool Commit()
    {
        if (!Flush()) return false;
        End();
        // Raised after End, so a listener finds the session closed and may begin another. The spec
        // is the tyre's own, not the pending one, and so can carry the rim's calibration.
        Committed.Raise(target.Spec, target.Appearance);
        return true;
    }

    public void Cancel()
    {
        if (IsActive) target.OrNull()?.TryConfigure(savedSpec, savedShape, savedAppearance, savedQuality, out _);
        End();
    }

    protected override void OnCreate() => Enabled = IsActive;

    protected override void OnLateFrame() => Flush();

    protected override void OnDisable() => Cancel();

    string? ApplyEdits()
    {
        // No profile at all is allowed, and the pending spec is then used uncalibrated; an invalid
        // profile stops the edit.
        if (fitProfile is { IsValid: false }) return "Invalid rim calibration.";
        var spec = fitProfile?.Calibrate(pendingSpec) ?? pendingSpec;
        target.TryConfigure(spec, savedShape, pendingAppearance, savedQuality, out string? error);
        return error;
    }

    void Edit<T>(ref T pending, T value)
    {
        // Outside a session the value is dropped.
        if (IsActive) (pending, dirty) = (value, true);
    }

    /// <summary>
    /// The flags are cleared before the component is disabled, because OnDisable calls Cancel,
    /// which would undo a commit if IsActive were still true.
    /// </summary>
    void End()
    {
        (IsActive, dirty, LastError) = (false, false, null);
        Enabled = false;
    }
}
