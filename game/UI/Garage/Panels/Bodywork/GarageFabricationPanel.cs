/*
 * Lets the player place, select, move and undo fabricated parts on the car. Tick turns the pointer
 * into taps and drags: a tap places the armed part or selects the one under the finger, and a drag
 * moves the selected one. Edits go into State and then through Changed, which rebuilds the
 * runtime, marks a commit as pending and refreshes the docks. CommitIfPending later stores the
 * encoded build and keeps the one before it for Undo. The selection is an index into State, so it
 * must be checked again whenever parts are removed or the build is replaced.
 */
using Vantor.Audio;
using Vantor.Car;

namespace Vantor.UI.Garage;

/// <summary>
/// Puts home-made parts on the car in the booth: pick one in the library, tap the car, and then drag, shape, paint and mirror it. Parts
/// cost nothing, but together they must keep within a budget. What is changed is stored when the finger lets go.
/// </summary>
public sealed partial class GarageFabricationPanel : GaragePanel
{
    const int UndoDepth = 32, None = -1;
    const float SelectPixels = 70;

    [Authored] UiRect moveGizmo;
    [Authored] Node libraryDock, editDock;
    [Authored] Text budgetLabel, hintLabel;
    [Authored] Button undoButton, doneButton;

    /// <summary>
    /// Whole encoded builds, oldest first, each being what was stored before a commit. Past
    /// UndoDepth the oldest is dropped.
    /// </summary>
    readonly List<string> undo = new(UndoDepth);

    CarHandleDrag handle;
    FabricationPartDefinition? armed;
    /// <summary>
    /// closeTo is the selection the camera was last moved for, which lets BringCamera skip repeated
    /// calls.
    /// </summary>
    int selected = None, closeTo = None;
    /// <summary>
    /// committed is the build as last stored; a hint takes the place of the usual help line until
    /// it is cleared.
    /// </summary>
    string? committed = "", hint;
    bool pendingCommit;

    /// <summary>
    /// Can still be null despite the mark, for a car that takes no parts, so the entry points test
    /// it first.
    /// </summary>
    CarFabricationRuntime Runtime => Stage.FabricationRuntime!;
    FabricationState State => Runtime?.State!;
    /// <summary>
    /// Valid only while selected is not None.
    /// </summary>
    FabricationObject Selected => State[selected];

    FabricationPartDefinition? SelectedPart => FabricationCatalog.Instance?.Get(Selected.Part);

    public override UiRect Grip => moveGizmo;

    public override void Tick(float deltaTime)
    {
        switch (handle.UpdatePointer(Garage, Stage.AreaCamera, out Ray ray))
        {
            case CarHandleEvent.Tapped: Tap(ray, handle.Pointer); break;
            case CarHandleEvent.Move when selected != None: MoveTo(ray); break;
        }
        // The gizmo follows the part's place in the runtime, and is hidden when nothing is
        // selected or the runtime does not show the part.
        if (selected != None && Runtime is { } runtime && runtime.TryGetObject(selected, out Vector3 place, out _, out _))
            handle.Track(Stage.AreaCamera, place, deltaTime);
        else handle.Hide();
        // Waiting for the release makes a whole drag one undo step instead of one for each frame.
        if (pendingCommit && !Input.IsPointerHeld) CommitIfPending();
    }

    /// <summary>
    /// Takes one step back at a time: first the armed part, then the selection. Only when neither
    /// is left does it store what is pending and return false to let the panel close.
    /// </summary>
    public override bool OnBackRequested()
    {
        if (armed == null && selected == None)
        {
            CommitIfPending();
            return false;
        }
        if (armed == null) Deselect();
        else Disarm();
        return true;
    }

    protected override void OnBind()
    {
        handle = new CarHandleDrag(moveGizmo);
        Wire(undoButton, Undo);
        Wire(doneButton, Deselect);
        BindLibrary();
        BindEditing();
    }

    protected override void OnEnter()
    {
        handle.Reset();
        armed = null;
        selected = None;
        pendingCommit = false;
        hint = null;
        undo.Clear();
        // The baseline that the first commit is compared with and that the first undo returns to.
        committed = State?.Encode() ?? "";
        BuildLibrary();
        Sync();
    }

    protected override void OnExit()
    {
        // Has to come while the edited State is still at hand, or the last change would not be
        // stored.
        CommitIfPending();
        handle.Reset();
        handle.Hide();
        (armed, selected) = (null, None);
        BringCamera();
    }

    static string Text(string key, string english) => LocalizationService.Get(key, english);

    void Tap(Ray ray, Vector2 pixel)
    {
        if (Runtime == null) return;
        if (armed != null)
        {
            Place(ray);
            return;
        }
        hint = null;
        Select(PartAt(pixel));
        Sync();
    }

    /// <summary>
    /// A shape opens on its width, while an authored part, or one the catalogue does not know,
    /// opens on its turn.
    /// </summary>
    void Select(int index)
    {
        (selected, paintLens) = (index, false);
        handle.Snap();
        if (index != None) field = SelectedPart is { IsAuthored: false } ? FabricationField.Width : FabricationField.Turn;
    }

    void Deselect()
    {
        (armed, selected, hint) = (null, None, null);
        CommitIfPending();
        Sync();
    }

    /// <summary>The nearest part that reaches the finger. Small ones are as easy to hit as a fingertip is wide.</summary>
    int PartAt(Vector2 pixel)
    {
        Camera camera = Stage.AreaCamera;
        var (best, nearest) = (None, float.MaxValue);
        for (int i = 0; i < State.Count; i++)
        {
            if (!Runtime.TryGetObject(i, out Vector3 place, out _, out float radius)) continue;
            Vector3 seen = camera.WorldToScreen(place);
            // The radius is measured in pixels by projecting a second point that far to the
            // camera's right. A part that reaches 25 pixels is still hit within SelectPixels, 70;
            // one that reaches 120 is hit within 120.
            float reach = Vector2.Distance(seen.XY, camera.WorldToScreen(place + camera.Node.Right * radius).XY);
            float distance = Vector2.Distance(seen.XY, pixel);
            // A depth of zero or less lies behind the camera, where the projected point means
            // nothing.
            if (seen.Z > 0 && distance <= Math.Max(reach, SelectPixels) && distance < nearest) (best, nearest) = (i, distance);
        }
        return best;
    }

    void Place(Ray ray)
    {
        if (Stage.DecalRenderer is not { } skin) return;
        // Room is checked before the ray, so a full build says so even when the tap misses the
        // car. In each failing case the part stays armed for another try.
        if (!FabricationEditing.HasRoom(State, FabricationCatalog.Instance, armed, out bool isFull))
        {
            if (isFull) Say(Text(LocKey.UiGarageFabricationHintFull, "NO ROOM FOR MORE PARTS"));
            else SayBudget();
        }
        else if (!skin.SphereCastAny(ray, FabricationEditing.PickRadius, Runtime.AnchorSurfaces, out int surface, out var hit))
            Say(Text(LocKey.UiGarageFabricationHintMiss, "TAP ON THE CAR"));
        else if (TryAdd(FabricationEditing.NewObject(armed!, surface, hit)))
        {
            (armed, hint) = (null, null);
            // TryAdd appends, so the new part is the last one.
            Select(State.Count - 1);
            UIAudio.Play(UICue.Place);
            Changed();
        }
    }

    /// <summary>Takes a part only if the car shows it: one that is left out for its triangles could not even be picked to delete it.</summary>
    bool TryAdd(in FabricationObject made)
    {
        if (State.TryAdd(made))
        {
            // The runtime can only tell whether the part is shown after a rebuild. If it is not,
            // the part is taken out again and a second rebuild brings the car back in line with
            // State.
            Runtime.Rebuild();
            if (Runtime.TryGetObject(State.Count - 1, out _, out _, out _)) return true;
            State.RemoveAt(State.Count - 1);
            Runtime.Rebuild();
        }
        SayBudget();
        return false;
    }

    void MoveTo(Ray ray)
    {
        if (Runtime == null || Stage.DecalRenderer is not { } skin) return;
        // A drag that leaves the car keeps the part at its last place on it.
        if (!skin.SphereCastAny(ray, FabricationEditing.PickRadius, Runtime.AnchorSurfaces, out int surface, out var hit)) return;
        FabricationObject moved = Selected;
        FabricationEditing.SetAnchor(ref moved, surface, hit);
        Replace(moved, moves: true);
    }

    /// <summary>Changes the selected part, and its twin with it.</summary>
    void Replace(in FabricationObject changed, bool moves = false)
    {
        State.Replace(selected, changed);
        if (FabricationEditing.Partner(State, selected) is >= 0 and var partner) FollowPartner(partner, moves);
        Changed();
    }

    void FollowPartner(int partner, bool moves)
    {
        FabricationObject twin = State[partner];
        if (moves)
        {
            // The mirrored anchor is worked out from the runtime, which must first hold the
            // selected part at its new place. If no place is found across the car, the twin is
            // left as it was.
            Runtime.Rebuild();
            if (!FabricationEditing.TryMirrorAnchor(Runtime, Stage.DecalRenderer, selected, out FabricationObject across)) return;
            (twin.Surface, twin.Triangle, twin.Bary) = (across.Surface, across.Triangle, across.Bary);
        }
        FabricationEditing.CopyToTwin(Selected, ref twin);
        State.Replace(partner, twin);
    }

    void Changed()
    {
        Runtime.Rebuild();
        pendingCommit = true;
        Sync();
    }

    public void CommitIfPending()
    {
        if (!pendingCommit) return;
        pendingCommit = false;
        // A change that ends where it began, such as a part dragged back, encodes the same and
        // adds no undo step.
        if (State?.Encode() is not { } encoded || encoded == committed) return;
        if (undo.Count >= UndoDepth) undo.RemoveAt(0);
        undo.Add(committed!);
        Store(encoded);
        SyncHeader();
    }

    void Store(string encoded)
    {
        committed = encoded;
        Garage.PersistFabrication(encoded);
    }

    void Undo()
    {
        // Turns an unfinished change into a step of its own, so that it is the one undone here.
        CommitIfPending();
        if (Runtime == null || undo.Count == 0) return;
        string earlier = undo[^1];
        undo.RemoveAt(undo.Count - 1);
        State.TryDecode(earlier);
        State.Signature = Runtime.Signature;
        Runtime.Rebuild();
        // Goes around the undo list, so an undo is stored but cannot itself be undone.
        Store(earlier);
        // The index may mean another part, or none, in the earlier build.
        selected = None;
        Sync();
    }

    void Say(string message)
    {
        hint = message;
        SyncHeader();
    }

    void SayBudget() => Say(Text(LocKey.UiGarageFabricationHintBudget, "BUILD IS FULL - DELETE SOMETHING FIRST"));

    void Sync()
    {
        // The selected part may be gone, and without State the count is zero, which clears any
        // selection.
        if (selected >= (State?.Count ?? 0)) selected = None;
        BringCamera();
        bool editing = selected != None;
        SetShown(editDock.Rect(), editing);
        SetShown(doneButton, editing);
        SetShown(libraryDock.Rect(), !editing);
        SyncHeader();
        if (editing) SyncDock();
        else SyncLibrary();
    }

    // Close to the part that is worked on, since most are small.
    void BringCamera()
    {
        // Acts only when the selection changes, so the camera does not chase a part while it is
        // dragged.
        if (closeTo == selected) return;
        closeTo = selected;
        if (selected != None && Runtime.TryGetObject(selected, out Vector3 place, out _, out _)) Stage.OrbitCamera?.FocusOn(place);
        else Stage.OrbitCamera?.ReleaseFocus();
    }

    void SyncHeader()
    {
        budgetLabel.Value = LocalizationService.Format(
            LocKey.UiGarageFabricationBudget, "BUILD {used}/{max}",
            new { used = State?.Complexity(FabricationCatalog.Instance) ?? 0, max = FabricationState.MaxComplexity });
        // A pending change counts too, since Undo commits it before stepping back.
        SetUsable(undoButton, undo.Count > 0 || pendingCommit);
        // The first that applies wins: a hint, a car without a runtime, an armed part, the
        // selected part's name, then the general help.
        hintLabel.Value = hint ?? (Runtime == null ? Text(LocKey.UiGarageFabricationHintNoCar, "THIS CAR CANNOT TAKE PARTS")
            : armed != null ? Text(LocKey.UiGarageFabricationHintPlace, "TAP THE CAR TO PLACE IT")
            : selected != None ? NameOf(SelectedPart) : Text(LocKey.UiGarageFabricationHintPick, "PICK A PART, OR TAP ONE ON THE CAR"));
    }
}
