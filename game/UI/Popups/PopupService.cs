/*
 * Keeps the open popups in a stack and takes each from opening to removal. Show picks a content
 * template, fills a new body and plays it in; Close marks the entry as closing and plays it out,
 * after which FinishClose removes it and tells the listeners. Callers hold ids and not entries, so
 * a handle to a popup that is gone finds nothing. FindTop and FindOpen pass over closing entries,
 * while IsMoving looks at the whole stack, so a fading popup takes no more commands but still
 * counts as moving.
 */
using Vantor.Audio;

namespace Vantor.UI.Popups;

/// <summary>The stack of open popups: a newer one covers the older ones.</summary>
public sealed partial class PopupService : Component
{
    [Authored(Optional = true)] UiRect stackRoot;
    [Authored(Optional = true)] Template bodyPrefab;
    [Authored(Optional = true)] Template noticeContentPrefab, choiceContentPrefab, inputContentPrefab, contextContentPrefab;
    [Authored(Optional = true)] Template detailContentPrefab, purchaseContentPrefab;

    readonly List<Entry> stack = [];
    /// <summary>
    /// Real ids start at 1. The id 0 belongs to rehearsed popups and to the handle of a menu that
    /// was not reopened, and no lookup finds it.
    /// </summary>
    int nextId = 1;

    public event Action<PopupHandle, PopupRequest> Opened;
    public event Action<PopupHandle, PopupRequest, PopupCloseReason> Closed;

    public static PopupService Instance { get; private set; }

    public Template DetailContentPrefab => detailContentPrefab;
    public Template PurchaseContentPrefab => purchaseContentPrefab;
    public bool IsOpen => FindTop() != null;
    public int OpenCount => stack.Count(entry => !entry.Closing);

    /// <summary>The popup that the player can use, if there is one.</summary>
    public PopupBodyView? Top => FindTop()?.View;

    /// <summary>The small menu beside a control, if one is open.</summary>
    public Node? OpenMenu => FindTop() is { Request.Anchor: not null } menu ? menu.View.Node : null;

    /// <summary>True while any popup fades in or out.</summary>
    public bool IsMoving => stack.Exists(static entry => entry.View.IsMoving || entry.View.Content.Grows);

    public PopupHandle Show(PopupRequest request)
    {
        ArgumentNullException.ThrowIfNull(request);
        // Runs before the new entry is on the stack, so this frame's press can only dismiss a menu
        // that was open already.
        NoticePresses();
        // Throws for a bad request or a missing template before anything has been built.
        Template content = ContentFor(request);
        var entry = new Entry(nextId++, request, Instantiate(bodyPrefab, stackRoot.Node).Get<PopupBodyView>()!);
        // Must be read before the new entry is added, or it would be that entry itself.
        Entry? below = FindTop();
        // On the stack before it is filled, so calls by id that its content makes while binding
        // already find it. The popup below is covered only after the filling succeeded, so a
        // failure leaves it as it was.
        stack.Add(entry);
        try
        {
            Fill(entry, content);
        }
        catch
        {
            // A half-built popup would swallow every tap.
            stack.Remove(entry);
            entry.View.Node.DestroyNow();
            throw;
        }
        below?.View.SetCovered(true);
        entry.View.SetCovered(false);
        entry.View.PlayIn();
        UIAudio.PlayFallback(OpeningCue(request), priority: 1);
        var handle = new PopupHandle(this, entry.Id);
        Opened.Raise(handle, request);
        return handle;
    }

    /// <summary>Builds such a popup once, with its sound, before anybody sees one.</summary>
    public void Rehearse(PopupRequest request)
    {
        Template content = ContentFor(request);
        // Never put on the stack, so its callbacks, which carry the id 0, reach no popup. The body
        // is destroyed even when filling it throws.
        var entry = new Entry(0, request, Instantiate(bodyPrefab, stackRoot.Node).Get<PopupBodyView>()!);
        try
        {
            Fill(entry, content);
            Canvases.UpdateNow();
            UIAudio.Prepare(OpeningCue(request), OpeningCue(request));
        }
        finally
        {
            entry.View.Node.DestroyNow();
        }
    }

    /// <summary>
    /// Works on a busy popup too. A second call finds no open entry and returns, so the fade and
    /// the closing callbacks are not started twice.
    /// </summary>
    public void Close(int id, PopupCloseReason reason = PopupCloseReason.Code)
    {
        NoticePresses();
        if (FindOpen(id) is not { } entry) return;
        (entry.Busy, entry.Closing) = (false, true);
        if (reason is PopupCloseReason.Backdrop or PopupCloseReason.BackButton) UIAudio.Play(UICue.PopupDismiss);
        entry.View.SetClosing();
        // The entry is already marked as closing, so FindTop gives the popup that will be on top
        // next and not this one.
        if (FindTop() is { } next) entry.View.KeepShadeFor(next.View);
        entry.View.PlayOut(() => FinishClose(entry, reason));
    }

    public bool CloseTop()
    {
        if (FindTop() is not { } top) return false;
        Close(top.Id);
        return true;
    }

    /// <summary>For a change of page: the small menu beside a control goes with its own.</summary>
    public void CloseMenu()
    {
        // A popup opened above the menu makes OpenMenu null, and then nothing is closed.
        if (OpenMenu != null) CloseTop();
    }

    public void CloseAll()
    {
        // Goes through a copy, because closing takes entries out of the stack.
        foreach (Entry entry in OpenNewestFirst()) Close(entry.Id);
    }

    /// <summary>
    /// False from the moment closing begins, not only once the fade has ended.
    /// </summary>
    public bool Contains(int id) => FindOpen(id) != null;

    public void SetMessage(int id, string message)
    {
        if (FindOpen(id)?.View.Content is not { } content) return;
        // Stored in the request, because ClearStatus restores the message from there after a busy
        // or error text.
        content.Request.Message = message;
        content.ClearStatus();
    }

    public void SetButton(int id, int index, string label, bool enabled) => FindOpen(id)?.View.SetButton(index, label, enabled);

    public void SetBusy(int id, bool value, string message)
    {
        if (FindOpen(id) is not { } entry) return;
        // While this is set, FindUsable refuses the popup's buttons and backdrop, and back does
        // not close it. Close by id still does.
        entry.Busy = value;
        entry.View.SetBusy(value, message);
    }

    public void SetError(int id, string message)
    {
        if (FindOpen(id) is not { } entry) return;
        // Ends the busy state, so that the player can press a button again.
        entry.Busy = false;
        UIAudio.Play(UICue.PopupError);
        entry.View.SetError(message);
    }

    protected override void OnCreate()
    {
        // A second host leaves before it takes over Instance or the save notice, so the first goes
        // on working.
        if (Instance.IsAlive())
        {
            Log.Error("[PopupService] More than one popup host is active.");
            Node.Destroy();
            return;
        }
        Instance = this;
        stackRoot ??= Node.Rect();
        SaveRuntime.PresentNotice = ShowSaveNotice;
    }

    protected override void OnDestroy()
    {
        // Only the host that holds Instance clears these; a rejected second one must not
        // disconnect the first.
        if (Instance == this) (Instance, SaveRuntime.PresentNotice) = (null!, null!);
        Entry[] open = OpenNewestFirst();
        // Emptied before the callbacks run, so a callback that asks its handle finds the popup
        // closed. There is no fade here, and the service's own Closed event is not raised.
        stack.Clear();
        foreach (Entry entry in open) entry.Request.Closed.Raise(PopupCloseReason.ServiceDestroyed);
    }

    static UICue OpeningCue(PopupRequest request) =>
        request.Anchor != null ? UICue.PopupContext : request is { Buttons.Count: 0, Input: null } ? UICue.PopupNotice : UICue.PopupInfo;

    static Node Instantiate(Template template, Node parent)
    {
        Node node = template.Instantiate(parent);
        node.Name = template.Name;
        return node;
    }

    Template ContentFor(PopupRequest request)
    {
        // The request's own template comes first, then input, then buttons. A request with both
        // input and buttons therefore gets the input template.
        Template content = request.ContentPrefab
            ?? (request.Input != null ? inputContentPrefab : request.Buttons.Count > 0 ? choiceContentPrefab : noticeContentPrefab);
        if (bodyPrefab == null) throw new InvalidOperationException("No popup body template is assigned.");
        if (content == null) throw new InvalidOperationException("No content template is assigned for this kind of popup.");
        if (bodyPrefab.Root.Get<PopupBodyView>()?.ContentSlot == null)
            throw new InvalidOperationException("The body template needs a PopupBodyView with an authored content slot.");
        if (content.Root.Get<PopupContentView>() is not { } view)
            throw new ArgumentException($"{content.Name} needs a PopupContentView on its root.", nameof(request));
        if (request.Input != null && !view.SupportsInput)
            throw new ArgumentException($"{content.Name} has no authored input slot.", nameof(request));
        return content;
    }

    void Fill(Entry entry, Template content)
    {
        (PopupBodyView body, UiRect? anchor, int id) = (entry.View, entry.Request.Anchor, entry.Id);
        body.AttachContent(Instantiate(content, body.ContentSlot.Node).Get<PopupContentView>()!);
        body.SetNonModal(anchor != null);
        // The callbacks carry the id and look the entry up when they run, so a press on a closing
        // popup is ignored.
        body.Bind(entry.Request, index => InvokeButton(id, index), () => TryDismissFromBackdrop(id), () => OnInputChanged(id));

        // Only now is the panel's size known.
        if (anchor == null) return;
        // Opens at the pointer when that is over the anchor, and otherwise beside the anchor.
        if (ContainsScreenPoint(anchor, PointerPosition)) body.PlaceAt(PointerPosition, stackRoot);
        else body.PlaceNear(anchor, stackRoot);
    }

    void FinishClose(Entry entry, PopupCloseReason reason)
    {
        // Removed before the callbacks, so that one which shows another popup finds this one gone.
        // The top is looked up last for the same reason: it may be a popup that a callback has
        // just opened.
        stack.Remove(entry);
        entry.Request.Closed.Raise(reason);
        Closed.Raise(new PopupHandle(this, entry.Id), entry.Request, reason);
        entry.View.OrNull()?.Node.Destroy();
        FindTop()?.View.SetCovered(false);
    }

    /// <summary>
    /// With 3, 4 and 5 on the stack and 5 closing, this gives 4.
    /// </summary>
    Entry? FindTop() => stack.FindLast(static entry => !entry.Closing);

    Entry[] OpenNewestFirst() => [.. stack.Where(entry => !entry.Closing).Reverse()];

    // Callers ask every frame whether their popup is still open, so no closure is made here.
    Entry? FindOpen(int id)
    {
        foreach (Entry entry in stack)
        {
            if (entry.Id == id && !entry.Closing) return entry;
        }
        return null;
    }

    sealed record Entry(int Id, PopupRequest Request, PopupBodyView View)
    {
        public bool Busy { get; set; }
        public bool Closing { get; set; }
    }
}
