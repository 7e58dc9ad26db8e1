using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.Places;
using Vantor.UI.Hud;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// A car that comes in is shown off: the garage lies dark until its lamps come on over it. One that was just bought is alone there with its name.
public sealed partial class GarageScreenView
{
    const float InterfaceBackSeconds = 0.3f;

    [Authored] OpacityGroup interfaceGroup;
    [Authored] CalledTitle arrivalTitle;
    [Authored] Button skipArrivalButton;

    float? sinceArrival;
    bool arrivesNew;

    /// <summary>Lets the car answer to work that was done on it, or to being chosen.</summary>
    public void ShowWorkDone(bool onEngine = false) => WorkFlourish.Play(PreviewCar, revs: onEngine);

    public void ShowWorkPaid(bool onEngine = false)
    {
        UIAudio.Play(UICue.Purchase);
        ShowWorkDone(onEngine);
    }

    void BeginArrival(bool isNew)
    {
        (sinceArrival, arrivesNew) = (0f, isNew);
        LampsComingOn.Show(0f);
        if (isNew) ShowInterface(0f);
    }

    void TickArrival(float dt)
    {
        if (sinceArrival is not { } before || IsTransitionCovered) return;
        float now = before + dt;
        sinceArrival = now;
        LampsComingOn.Show(now);
        if (before < LampsComingOn.CarLitAt && now >= LampsComingOn.CarLitAt)
        {
            if (arrivesNew) arrivalTitle.Call("IT'S YOURS", SelectionState.SelectedCar.DisplayName, CornerNoteSettings.ReducedMotion);
            else UIAudio.Play(UICue.RewardReveal);
            ShowWorkDone(onEngine: true);
        }
        if (Input.WasPressed(Key.Enter) || Input.WasPressed(Key.Space) || Input.WasPressed(PadButton.South)) arrivalTitle.Skip();
        arrivalTitle.Tick(dt);
        if (arrivesNew && now > LampsComingOn.CarLitAt) ShowInterface(1f - arrivalTitle.SecondsLeft / InterfaceBackSeconds);
        if (now > LampsComingOn.Seconds && arrivalTitle.SecondsLeft <= 0f) EndArrival();
    }

    void EndArrival()
    {
        if (sinceArrival == null) return;
        LampsComingOn.Finish();
        arrivalTitle.Hide();
        ShowInterface(1f);
        sinceArrival = null;
    }

    void ShowInterface(float alpha)
    {
        interfaceGroup.Alpha = alpha;
        interfaceGroup.BlocksRaycasts = alpha >= 1f;
        skipArrivalButton.Node.Active = alpha < 1f;
    }
}
