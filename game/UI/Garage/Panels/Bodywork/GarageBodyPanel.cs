using Vantor.Audio;
using Vantor.BodySculpt;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>
/// Shapes the body of the car in the booth: a tap picks one of its lines, and arrows pull it. A player's own car is paid for by how far
/// it has gone from its factory shape; any other look is stored after every pull.
/// </summary>
public sealed partial class GarageBodyPanel : GaragePanel, ICameraBridge
{
    const int UndoCapacity = 32;
    const float CentreStrip = 0.02f, ViewPitch = 12f;

    [Authored] Button undoButton, redoButton, resetFeatureButton, resetAllButton, deselectButton, cancelButton;
    [Authored] PayButton payButton;
    [Authored] Toggle mirrorToggle;
    [Authored] Slider selectionStrengthSlider;
    [Authored] BodyStockCompareButton stockButton;
    [Authored] Node editControls, costTag;
    [Authored] Text hintLabel, costLabel;

    Resident resident;
    EditAsset editAsset;
    EditSession session;
    Interaction input;
    BoothVisuals? visuals;
    bool entered, comparing, cameraFocused, dragging, lastRenderedStock;
    uint? lastRenderedVersion;

    /// <summary>The unpaid shape from which the player left for a store.</summary>
    (RigAsset Rig, Vector4[] Values)? interrupted;

    /// <summary>Store the shape that the body has now.</summary>
    public event Action<Resident> SaveRequested;

    /// <summary>A pull has ended: what lies on the body needs to be laid out anew.</summary>
    public event Action<Resident> ShapeCommitted;

    /// <summary>The body is drawn in another shape; true means the factory's, to compare.</summary>
    public event Action<Resident, bool> PreviewRendered;
    public event Action<bool> DraggingChanged;

    public bool HasGesture => input is { ActiveHandle: not SculptHandle.None };
    public bool HasSelection => input is { SelectedFeature: >= 0 };
    public bool IsReady => resident.OrNull()?.IsWarm == true && editAsset != null;

    /// <summary>Takes on the car in the booth. While the panel is open this begins its session.</summary>
    /// <exception cref="ArgumentException">The body is not warm, or the asset belongs to another.</exception>
    public void Prepare(Resident warmResident, EditAsset editingData)
    {
        if (warmResident.OrNull()?.IsWarm != true || editingData == null || editingData.rig != warmResident.Rig)
            throw new ArgumentException("Prepare requires the warmed preview car and its matching editing asset.");
        if (session != null && (resident, editAsset) == (warmResident, editingData)) return;
        StopSession();
        (resident, editAsset) = (warmResident, editingData);
        if (entered) StartSession();
    }

    /// <summary>For a player who comes another way than back from a store.</summary>
    public void ForgetInterrupted() => interrupted = null;

    public void AttachVisuals(BoothVisuals? boothVisuals)
    {
        if (boothVisuals == visuals) return;
        visuals?.Hide();
        visuals = boothVisuals;
        BindVisuals();
    }

    /// <summary>The car is being replaced, or cannot be shaped.</summary>
    public void Detach()
    {
        if (Billed && IsDirty) interrupted = (resident.Rig, [.. resident.State.Values]);
        StopSession();
        (resident, editAsset) = (null!, null!);
    }

    public override void Tick(float deltaTime)
    {
        if (input == null || !IsReady) return;
        if (!Application.IsFocused || PopupService.Instance is { IsOpen: true }) input.Cancel();
        else if (comparing) return;
        else ReadPointers();
        ShowShape();
        visuals?.Tick();
        Sync();
    }

    /// <summary>What is nearest to the player's hand goes first: the comparison, the pull, the line, and then the whole shape.</summary>
    public override bool OnBackRequested()
    {
        if (comparing) SetComparison(false);
        else if (HasGesture) CancelGesture();
        else if (HasSelection) input.ClearSelection();
        else if (Billed && IsDirty) AskToDiscard();
        else return false;
        return true;
    }

    protected override void OnBind()
    {
        Wire(undoButton, () => Edit(static session => session.Undo()));
        Wire(redoButton, () => Edit(static session => session.Redo()));
        Wire(resetFeatureButton, () => Edit(session => session.ResetFeature(input.SelectedFeature)));
        Wire(resetAllButton, () => Edit(static session => session.ResetAll()));
        Wire(deselectButton, () => Edit(_ => input.ClearSelection()));
        Wire(payButton.Button, Pay);
        Wire(cancelButton, AskToDiscard);
        Wire(selectionStrengthSlider, 0f, 1f, SetSelectionStrength);
        UIAudio.AddToggleSound(mirrorToggle);
        mirrorToggle.Changed += SetMirror;
        stockButton.HeldChanged += SetComparison;
    }

    protected override void OnUnbind()
    {
        StopSession();
        base.OnUnbind();
    }

    protected override void OnEnter()
    {
        entered = true;
        StartSession();
        // From a front corner all three arrows can be seen and dragged.
        if (resident.OrNull()?.Node is { } car) Stage.BoothCamera?.AimFrom(car.Right + car.Forward, ViewPitch);
    }

    protected override void OnExit()
    {
        bool unpaid = Billed && IsDirty;
        StopSession();
        if (unpaid) Stage.DiscardBodyEdits();
        entered = false;
        Garage.SetBodyBackVisible(true);
    }

    void StartSession()
    {
        if (IsReady && Stage.AreaCamera is { } camera)
        {
            lastRenderedVersion = null;
            resident.State.CopyTo(savedValues);
            SyncLedger();
            if (interrupted is var (rig, values) && rig == resident.Rig)
            {
                resident.State.Replace(values);
                ShapeCommitted?.Invoke(resident);
            }
            interrupted = null;
            session = new EditSession(editAsset, resident.State, UndoCapacity);
            input = new Interaction(session, camera, resident.Node, this, screenDpi: 0);
            session.Committed += Persist;
            input.SelectionChanged += OnSelection;
            input.LimitReached += OnLimit;
            mirrorToggle.SetWithoutNotice(true);
            BindVisuals();
        }
        else if (resident != null) Log.Error("[Body Sculpt] Garage must Prepare its warmed preview car before opening BODY.");
        ShowHint();
        Sync();
    }

    void StopSession()
    {
        if (session == null) return;
        input.Cancel();
        comparing = false;
        if (IsReady) resident.Binding.SetStockPreview(false);
        ShowShape();
        session.Committed -= Persist;
        input.SelectionChanged -= OnSelection;
        input.LimitReached -= OnLimit;
        visuals.OrNull()?.Hide();
        (session, input) = (null!, null!);
        ReleaseCamera();
    }

    void BindVisuals()
    {
        if (session != null && !comparing) visuals?.Bind(session, input, Stage.AreaCamera, resident.Node);
    }

    /// <summary>Buttons rest while a pull runs and while the factory shape shows.</summary>
    void Edit(Action<EditSession> change)
    {
        if (session == null || HasGesture || comparing) return;
        change(session);
        ShowShape();
        Sync();
    }

    void CancelGesture()
    {
        input.Cancel();
        ShowShape();
    }

    /// <summary>Draws the body as it is now and says so to what follows it.</summary>
    void ShowShape()
    {
        if (IsReady)
        {
            resident.Binding.Flush();
            if (resident.State.ChangeVersion != lastRenderedVersion || comparing != lastRenderedStock)
            {
                (lastRenderedVersion, lastRenderedStock) = (resident.State.ChangeVersion, comparing);
                PreviewRendered?.Invoke(resident, comparing);
            }
        }
        if (session.IsDragging == dragging) return;
        dragging = session.IsDragging;
        DraggingChanged?.Invoke(dragging);
    }

    void SetComparison(bool value)
    {
        if (input == null || HasGesture || !IsReady || comparing == value) return;
        comparing = value;
        resident.Binding.SetStockPreview(value);
        ShowShape();
        if (comparing) visuals?.Hide();
        else BindVisuals();
        Sync();
    }

    void ShowHint() => hintLabel.Value = session == null ? "THIS BODY CANNOT BE RESHAPED"
        : HasSelection ? $"{editAsset.features[input.SelectedFeature].name} · DRAG AN ARROW".ToUpperInvariant() : "TAP A LINE OF THE BODY";
}
