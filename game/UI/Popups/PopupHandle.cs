namespace Vantor.UI.Popups;

/// <summary>The caller's hold on a popup. Once the popup is gone it does nothing.</summary>
public sealed class PopupHandle(PopupService owner, int id)
{
    public bool IsOpen => owner.IsAlive() && owner.Contains(id);

    public void Close() => owner.OrNull()?.Close(id);

    public void SetMessage(string message) => owner.OrNull()?.SetMessage(id, message);

    public void SetButton(int index, string label, bool enabled) => owner.OrNull()?.SetButton(id, index, label, enabled);
}

/// <summary>What a button's action is given. Work that outlives the press keeps it, and ends with ready, an error or a close.</summary>
public sealed class PopupActionContext(PopupService owner, int id, string inputValue)
{
    /// <summary>The trimmed text of the field at the moment of the press.</summary>
    public string InputValue { get; } = inputValue ?? "";

    public bool IsOpen => owner.IsAlive() && owner.Contains(id);

    public void Close() => owner.OrNull()?.Close(id);

    public void SetBusy(string message = "PLEASE WAIT...") => owner.OrNull()?.SetBusy(id, true, message);

    public void SetReady() => owner.OrNull()?.SetBusy(id, false, "");

    public void SetError(string message) => owner.OrNull()?.SetError(id, message);
}
