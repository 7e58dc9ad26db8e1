using Vantor.Audio;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>A panel whose choice shows on the car before it is paid. Meanwhile CANCEL and the price stand where BACK was.</summary>
public abstract class TryOnPanel : GaragePanel
{
    [Authored] protected Node previewTag;
    [Authored] protected PayButton payButton;
    [Authored] Button cartButton, cancelButton;

    /// <summary>True while the car wears a look that is not saved.</summary>
    protected bool previewing;

    bool atCheckout;

    public override bool OnBackRequested()
    {
        if (!atCheckout) return false;
        Cancel();
        return true;
    }

    protected abstract void Pay();

    protected abstract void Cancel();

    protected override void OnBind()
    {
        Wire(cartButton, Pay);
        Wire(cancelButton, Cancel);
    }

    protected override void OnExit()
    {
        EndPreview();
        ShowCheckout(tagged: false, bill: null);
    }

    protected void EndPreview()
    {
        if (previewing) Stage.RestoreSavedLook();
        previewing = false;
    }

    /// <summary>Whoever skips a level is not asked before, so only this tells that the Gold is short.</summary>
    protected void AnswerPayment(bool paid)
    {
        if (paid) Garage.ShowWorkPaid();
        else UIAudio.Play(UICue.Denied);
    }

    /// <param name="bill">None while there is nothing to pay.</param>
    protected void ShowCheckout(bool tagged, GarageBill? bill)
    {
        atCheckout = bill != null;
        SetShown(previewTag.Rect(), tagged);
        SetShown(cartButton, atCheckout);
        SetShown(cancelButton, atCheckout);
        Garage.SetBackShown(!atCheckout);
        bill?.ShowOn(payButton);
    }
}
